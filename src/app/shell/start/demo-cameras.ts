import {
  type Webcam,
  WebcamActionType as Action,
  WebcamAuthenticationMethod as Login,
  WebcamMediaType as Type,
} from '@core/model/webcam';

const HOST = 'http://198.18.255.1';
const LOGIN = { AuthenticationMethod: Login.HTTPDigest, User: 'anna', Password: 'Reef2025' };

/** Of the camera that can be turned, with the last part of the key that names each. */
const COMMANDS = [
  { type: Action.PanLeft, name: 'LEFT', command: 'ptz?move=left' },
  { type: Action.PanRight, name: 'RIGHT', command: 'ptz?move=right' },
  { type: Action.PresetGoTo1, name: 'PRESET1', command: 'ptz?move=preset1' },
  { type: Action.PresetGoTo2, name: 'PRESET2', command: 'ptz?move=preset2' },
  { type: Action.Snapshot, name: 'SNAPSHOT', command: 'snap.jpg' },
];

/** The simulated ones. */
export const DEMO_CAMERAS: Webcam[] = [
  {
    ...LOGIN,
    ID: 'demo-left',
    Name: 'Reef, left',
    Type: Type.Image,
    URL: `${HOST}/digest/snap.jpg`,
    RefreshCycle: 2,
    Actions: COMMANDS.map(({ type, name, command }) => ({
      type,
      title: ['WEBCAM', 'ACTIONS', name].join('.'),
      command: `${HOST}/digest/${command}`,
    })),
  },
  { ID: 'demo-open', Name: 'Reef, live', Type: Type.MJPEG, URL: `${HOST}/open/stream.mjpg` },
  { ...LOGIN, ID: 'demo-sump', Name: 'Sump', Type: Type.MJPEG, URL: `${HOST}/basic/stream.mjpg` },
  { ID: 'demo-clip', Name: 'Feeding', Type: Type.Video, URL: `${HOST}/open/clip.webm` },
];
