import { Capacitor } from '@capacitor/core';

/** Chooses a service's version: the installed app has the phone's plug-ins, a web page what its browser offers. */
export const onThisPlatform = <T>(native: () => T, browser: () => T): T =>
  Capacitor.isNativePlatform() ? native() : browser();
