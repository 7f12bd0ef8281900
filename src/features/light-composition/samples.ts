import { lightOf } from '@core/model/light-spectrum';

const lamp = (peak: number) => ({
  light: lightOf([-40, 0, 40].map((distance) => ({ x: peak + distance, y: distance ? 0 : 1 }))),
  watts: 2,
});

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'multichannel-setup-time-modal': {
    isNew: false,
    point: { time: 780, levels: [90, 45, 60] },
    channels: [
      { resourceIndex: 5, name: 'Royal blue', lamp: lamp(450) },
      { resourceIndex: 6, name: 'True green', lamp: lamp(530) },
      { resourceIndex: 7, name: 'Hyper red', lamp: lamp(620) },
    ],
  },
};
