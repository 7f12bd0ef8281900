import type { Page } from '@playwright/test';
import type { FleetEntry } from '@simulator/fleet';

/** Devices of the fleet, by their cloud ids. */
const FLEET = {
  medrix4: 123456,
  medrix3: 123457,
  mini: 123458,
  kq7: 123459,
  kq8: 123460,
  roder2: 123461,
  doser: 123462,
};
export type Model = keyof typeof FLEET;

/** A simulated device that one test has for itself. */
export interface OwnDevice {
  /** What the app is told of it. */
  readonly entry: FleetEntry;
  /** What one of its codes holds. */
  value(code: number): Promise<unknown>;
  /** Every write that it has taken, in order. */
  writes(): Promise<{ code: number; value: unknown }[]>;
  /** Sets codes, or what is wrong with it. */
  tell(data: object): Promise<unknown>;
}

/** Starts another device like one of the fleet. */
export async function ownDevice(
  { request }: Page,
  model: Model,
  changes: Partial<FleetEntry> = {},
): Promise<OwnDevice> {
  const twin: FleetEntry = await (await request.post(`/control/${FLEET[model]}/twin`)).json();
  const url = `/control/${twin.cloudId}`;
  const get = async (path: string) => (await request.get(path)).json();
  return {
    entry: { ...twin, name: `My ${model}`, ...changes },
    value: (code) => get(`${url}/${code}`),
    writes: async () => (await get(url)).writes,
    tell: (data) => request.post(url, { data }),
  };
}
