import type { ApiLightsource } from '@core/model/light-spectrum';
import type { LogbookMeasurementValue } from '@core/model/logbook-records';
import type { Cloud, CloudFault } from './cloud';
import type { Share } from './cloud/accounts';
import type { Faults, SimulatedDevice, Value } from './device-types';
import { type DefinitionFault, resetToFactory } from './parameter-definitions';

/** What a test tells a device. */
interface Commands {
  set?: Record<number, Value>;
  faults?: Partial<Faults>;
  clockOffset?: number;
  closeLinks?: boolean;
  /** What features report, by their names. */
  change?: Record<string, object>;
  factorySettings?: boolean;
}

// In JSON, bytes and sets of codes are lists.
const toJson = (_: string, value: unknown) =>
  value instanceof Uint8Array || value instanceof Set ? [...value] : value;

/** Reads a device's state for a test: a code's value, or what the device has received and what is wrong with it. */
export function inspect(device: SimulatedDevice, code: string | undefined): string {
  const { clockOffset, faults, writes, reports, log } = device;
  const state = code ? (device.get(Number(code)) ?? null) : { clockOffset, faults, writes, reports, log };
  return JSON.stringify(state, toJson);
}

/** Does what a test tells. */
export function command(device: SimulatedDevice, json: string): void {
  const { set = {}, faults = {}, change = {}, clockOffset, closeLinks, factorySettings }: Commands = JSON.parse(json);
  if (factorySettings) resetToFactory(device);
  for (const [code, value] of Object.entries(set)) {
    device.set(Number(code), Array.isArray(value) ? new Uint8Array(value) : value);
  }
  Object.assign(device.faults, faults);
  if (faults.refuse) device.faults.refuse = new Set(faults.refuse);
  if (faults.mute) device.faults.mute = new Set(faults.mute);
  if (clockOffset !== undefined) device.clockOffset = clockOffset;
  for (const [name, value] of Object.entries(change)) device.change(name, value);
  if (closeLinks) device.closeLinks();
}

interface LogbookCommands {
  /** Seconds from one reading of a sensor to the next. */
  sampleEvery?: number;
  /** Entries that another phone has written. */
  written?: LogbookMeasurementValue[];
  /** New names of categories, by the ids of these. */
  categories?: Record<number, string>;
}

/** What a test tells the cloud. */
interface CloudCommands {
  /** What goes wrong with the next answers of an action. */
  faults?: Record<string, CloudFault[]>;
  /** What is wrong with the maker's lists of settings, by the names of the files. */
  definitionFaults?: Record<string, DefinitionFault>;
  /** In place of its own. */
  lightSources?: readonly ApiLightsource[];
  /** Changes of devices, by their cloud ids. */
  devices?: Record<
    number,
    { displayName?: string; owner?: string; shares?: Share[]; isOnline?: boolean; refusesKey?: boolean }
  >;
  /** Of logbooks, by the same ids. */
  logbooks?: Record<number, LogbookCommands>;
}

/** What the cloud was asked, which codes it has sent, and what it keeps for each account and phone. */
export function inspectCloud({ requests, sentCodes, accounts, push }: Cloud): string {
  const stored = Object.fromEntries(accounts.map(({ user, stored }) => [user.UserName, stored]));
  const installations = Object.fromEntries(push.installations);
  return JSON.stringify({ requests, sentCodes, stored, installations });
}

export function commandCloud(cloud: Cloud, json: string): void {
  const {
    faults = {},
    definitionFaults = {},
    lightSources,
    devices = {},
    logbooks = {},
  }: CloudCommands = JSON.parse(json);
  if (lightSources) cloud.lightSources = lightSources;
  for (const [action, next] of Object.entries(faults)) (cloud.faults[action] ??= []).push(...next);
  Object.assign(cloud.definitionFaults, definitionFaults);
  for (const device of cloud.devices) {
    Object.assign(device, devices[device.device.cloudId]);
    const { written = [], categories = {}, ...settings } = logbooks[device.device.cloudId] ?? {};
    Object.assign(device.logbook, settings);
    device.logbook.set(written);
    device.logbook.rename(categories);
  }
}
