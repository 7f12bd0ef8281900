import type { Resource } from '@app/feature/bound-rows';

export type Choice = 'on' | 'auto' | 'off';

/**
 * What is switched by hand in a bank of channels, a bit for each: which of them, and which are on. Null while that isn't known.
 * A bank has the index of its first channel.
 */
export interface ByHand extends Resource {
  readonly mask: number | null;
  readonly states: number | null;
}

const bitOf = (index: number, { resourceIndex }: ByHand): number => 1 << (index - resourceIndex);

export function choiceIn(bank: ByHand, index: number): Choice | undefined {
  const { mask, states } = bank;
  if (mask === null || states === null) return undefined;
  const bit = bitOf(index, bank);
  return !(mask & bit) ? 'auto' : states & bit ? 'on' : 'off';
}

export function withChoice(bank: ByHand, index: number, choice: Choice): ByHand {
  const [mask, states, bit] = [bank.mask ?? 0, bank.states ?? 0, bitOf(index, bank)];
  if (choice === 'auto') return { ...bank, mask: mask & ~bit };
  return { ...bank, mask: mask | bit, states: choice === 'on' ? states | bit : states & ~bit };
}
