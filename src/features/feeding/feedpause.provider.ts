import { Countdowns } from '@app/feature/countdowns';
import { DeviceResources } from '@app/feature/device-resources';
import { perDevice } from '@app/feature/per-device';
import type { ResourceSource } from '@app/feature/resource-lists';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import type { QuarvDevice } from '@core/model/quarv-device';
import { mergeMap } from 'rxjs';
import { FEEDPAUSES, type FeedpausePara } from './feedpause-codes';

export const feedPausesOf = (device: QuarvDevice) => new DeviceResources(device, FEEDPAUSES);

/** For lists of other features. */
export const listedFeedPauses: ResourceSource<FeedpausePara> = {
  resources: feedPausesOf,
  noun: 'FEEDING.FEEDPAUSE.BTN_DESCRIPTION',
};

/** Starts and stops the feed pauses of a device, and knows which of them run. */
export const runningPausesOf = perDevice((device) => {
  const send = (on: 0 | 1, index: number) =>
    device.invokeSpecialFunction(DEVICE_DEFS.SF_FEEDPAUSE, on, index, 0, on ? 'repeat' : 'stop');
  const code = codeOfParameter(device.family, 'FEEDPAUSE_ACTIVITYSTATE');
  const indexes = () => [...Array(device.feedpauseCount).keys()];
  const failed = 'FEEDING.FEEDPAUSE.ALERT_FAILED';
  return new Countdowns(device, {
    name: 'feedpause',
    unit: 'seconds',
    texts: {
      start: { loading: 'FEEDING.FEEDPAUSE.LOADING_START', failed: `${failed}.MESSAGE_START` },
      stop: { loading: 'FEEDING.FEEDPAUSE.LOADING_STOP', failed: `${failed}.MESSAGE_STOP` },
    },
    start: (index) => send(1, index),
    stop: (index) => send(0, index),
    // The device tells them all in one word, a bit for each.
    follow: () =>
      device.activityStates
        .registerCodes(() => [{ code }], 1500)
        .pipe(
          mergeMap(({ data }) =>
            indexes().map(
              (index) => [index, data === undefined ? {} : { active: ((data >> index) & 1) === 1 }] as const,
            ),
          ),
        ),
  });
});
