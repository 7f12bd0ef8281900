import { Capacitor } from '@capacitor/core';

/** The tests' phone is a browser that lends the app some of a phone's plug-ins. */
export const isSimulatedPhone = 'CapacitorCustomPlatform' in globalThis;

/** Chooses a service's version: the installed app has the phone's plug-ins, a web page what its browser offers. */
export const onThisPlatform = <T>(native: () => T, browser: () => T): T =>
  Capacitor.isNativePlatform() && !isSimulatedPhone ? native() : browser();
