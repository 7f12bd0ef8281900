import { hold, type HeldCommand } from '@app/feature/held-command';
import type { Faults, SimulatedDevice } from '@simulator/device-types';
import type { MemoryLinks } from '@simulator/memory-links';

interface Connected {
  simulated: SimulatedDevice;
  links: MemoryLinks;
  wait(milliseconds: number): Promise<unknown>;
}

const NO_TROUBLE: Partial<Faults> = {
  silent: false,
  dropRequests: 0,
  dropReplies: 0,
  refuseConnections: false,
  delay: undefined,
};

const TROUBLES: Partial<Faults>[] = [
  { dropRequests: 1 },
  { dropRequests: 3 },
  { dropReplies: 1 },
  { dropReplies: 3 },
  { silent: true },
  { delay: 700 },
  { delay: 1800 },
  { refuseConnections: true },
];

/**
 * Presses a button 200 times over a bad link, and tells how often the device still ran two seconds after the link had
 * recovered. Each trouble comes at a time of its own: with all at once, no stop would ever be lost between two good answers.
 */
export async function holdOften(
  { simulated, links, wait }: Connected,
  command: HeldCommand,
  runs: () => boolean,
): Promise<number> {
  let [seed, stillRunning] = [1, 0];
  const random = () => (seed = (seed * 48271) % 2147483647) / 2147483647;
  const trouble = () => {
    Object.assign(simulated.faults, NO_TROUBLE, TROUBLES[Math.floor(TROUBLES.length * random())]);
    if (random() < 0.3) links.cut();
  };

  for (let press = 0; press < 200; press++) {
    const pressed = hold(command).subscribe({ error: () => undefined });
    const events = [trouble, trouble, trouble, () => pressed.unsubscribe()].map((act) => ({
      act,
      at: 3000 * random(),
    }));
    let now = 0;
    for (const { act, at } of events.sort((one, other) => one.at - other.at)) {
      await wait(at - now);
      act();
      now = at;
    }
    Object.assign(simulated.faults, NO_TROUBLE);
    simulated.log.length = 0;
    const isHeard = () => simulated.log.some(({ direction }) => direction === 'in');
    while (!isHeard()) await wait(100);
    await wait(2000);
    if (runs()) stillRunning++;
  }
  return stillRunning;
}
