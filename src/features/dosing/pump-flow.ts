// A pump can run slower than its motor's step lets it, in 1024 steps.

const STEPS = 1024;

export const flowAt = (slowdown: number, fullFlow: number): number =>
  Math.round((10 * fullFlow * (STEPS - slowdown)) / STEPS) / 10;

/** The step that comes nearest to the wanted flow. */
export function slowdownFor(flow: number, fullFlow: number): number {
  if (!fullFlow) return 0;
  return Math.min(STEPS - 1, Math.max(0, Math.round(STEPS * (1 - flow / fullFlow))));
}

/** How slow the pump may run without stalling: the slowest motor's step has force enough for nearly a standstill. */
export const slowestFlow = (maxSpeed: number, fullFlow: number): number =>
  flowAt(STEPS - (maxSpeed === 0 ? 16 : 331), fullFlow);
