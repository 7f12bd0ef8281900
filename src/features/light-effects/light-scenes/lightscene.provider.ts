/*
 * Connects the light scenes with the device: lightscenesOf gives access to their stored settings,
 * and runningSceneOf builds the Countdowns that start, stop and follow them. Commands go out as a
 * special function, while the state comes back through a status code, matched against the
 * installed scenes.
 */
import { Countdowns } from '@app/feature/countdowns';
import { DeviceResources } from '@app/feature/device-resources';
import { perDevice } from '@app/feature/per-device';
import type { ResourceSource } from '@app/feature/resource-lists';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { supports } from '@core/model/limits/supports';
import type { QuarvDevice } from '@core/model/quarv-device';
import { mergeMap, switchMap } from 'rxjs';
import { lightscenes, type LightscenePara } from './lightscene-codes';

/**
 * Builds a new DeviceResources at each call, so callers share no object through it.
 */
export const lightscenesOf = (device: QuarvDevice) => new DeviceResources(device, lightscenes(device));

/** For lists of other features. */
export const listedLightscenes: ResourceSource<LightscenePara> = {
  resources: lightscenesOf,
  noun: 'LIGHT_SCENARIOS.LIGHT_SCENARIO',
};

export const canFade = (device: QuarvDevice): boolean => supports(device, 'lightscene', 'fadingSupportedMinFirmware');

/** Starts and stops the light scenes of a device, and knows which one runs, whoever has started it. */
export const runningSceneOf = perDevice((device) => {
  // A stop leaves index and fade at their defaults, so it goes out as 0, 0, 0, 'stop' and names no
  // scene.
  const send = (on: 0 | 1, index = 0, fade = 0) =>
    device.invokeSpecialFunction(DEVICE_DEFS.SF_LIGHTSCENE, on, index, fade, on ? 'repeat' : 'stop');
  const code = codeOfParameter(device.family, 'LIGHTSCENE_STATUS');
  return new Countdowns(device, {
    name: 'lightscene',
    unit: 'minutes',
    isSingle: true,
    texts: {
      start: { loading: 'LIGHT_SCENARIOS.LOADING_START', failed: 'LIGHT_SCENARIOS.ALERT_FAILED.MESSAGE_START' },
      stop: { loading: 'LIGHT_SCENARIOS.LOADING_STOP', failed: 'LIGHT_SCENARIOS.ALERT_FAILED.MESSAGE_STOP' },
    },
    // The second argument isn't sent. Without support for fading the device gets 0, whatever fade
    // the caller asked for.
    start: (index, _, fade) => send(1, index, canFade(device) ? fade : 0),
    stop: () => send(0),
    // One word tells which scene runs, -1 for none, and below it the minutes that are left.
    follow: () =>
      lightscenesOf(device)
        .installed()
        .pipe(
          switchMap((scenes) =>
            device.activityStates
              .registerCodes(() => [{ code }])
              .pipe(
                mergeMap(({ data }) =>
                  scenes.map(({ resourceIndex }) => {
                    // Without a status word the scene is still reported, but with nothing said
                    // about whether it runs or for how long.
                    if (data === undefined) return [resourceIndex, {}] as const;
                    // 0x0002001E gives 2 above and 30 below: the scene with index 2 runs for 30
                    // more minutes. The shift has to keep the sign, so that 0xFFFF in the upper
                    // half becomes -1, which equals no index counted from 0.
                    return [
                      resourceIndex,
                      { active: data >> 16 === resourceIndex, remainingTime: data & 0xffff },
                    ] as const;
                  }),
                ),
              ),
          ),
        ),
  });
});
