import {
  type Webcam,
  type WebcamAction,
  WebcamActionType as Action,
  WebcamAuthenticationMethod,
  WebcamMediaType,
} from '@core/model/webcam';

/** What people can let a camera do, in the order in which it is offered, with the key of its name. */
export const ACTIONS: readonly (readonly [type: Action, title: string])[] = [
  [Action.TiltUp, 'WEBCAM.ACTIONS.UP'],
  [Action.PanRight, 'WEBCAM.ACTIONS.RIGHT'],
  [Action.TiltDown, 'WEBCAM.ACTIONS.DOWN'],
  [Action.PanLeft, 'WEBCAM.ACTIONS.LEFT'],
  [Action.ZoomIn, 'WEBCAM.ACTIONS.ZOOMIN'],
  [Action.ZoomOut, 'WEBCAM.ACTIONS.ZOOMOUT'],
  [Action.PresetGoTo0, 'WEBCAM.ACTIONS.PRESET0'],
  [Action.PresetGoTo1, 'WEBCAM.ACTIONS.PRESET1'],
  [Action.PresetGoTo2, 'WEBCAM.ACTIONS.PRESET2'],
  [Action.PresetGoTo3, 'WEBCAM.ACTIONS.PRESET3'],
  [Action.PTZSpeedSlow, 'WEBCAM.ACTIONS.SPEED_SLOW'],
  [Action.PTZSpeedMedium, 'WEBCAM.ACTIONS.SPEED_MEDIUM'],
  [Action.PTZSpeedFast, 'WEBCAM.ACTIONS.SPEED_FAST'],
  [Action.Snapshot, 'WEBCAM.ACTIONS.SNAPSHOT'],
];

/** Of several actions of a type the last one counts. */
export const actionOf = ({ Actions = [] }: Webcam, type: Action): WebcamAction | undefined =>
  Actions.findLast((action) => action.type === type);

/** Only an address shows where a camera is: name and password may stand before it, and anything behind it. */
export const plainAddress = ({ URL = '' }: Webcam): string => URL.replace(/[?#].*/, '').replace(/\/\/[^/]*@/, '//');

/** No cache has this address yet. What people typed stays as it is: cameras are particular about it. */
export const withTime = (url: string): string => `${url}${url.includes('?') ? '&' : '?'}=${Date.now()}`;

/** Shown during the tour where there is no camera yet. */
export const EXAMPLE: Webcam = {
  ID: '100',
  Name: 'Webcam',
  Type: WebcamMediaType.MJPEG,
  RefreshCycle: 0,
  AuthenticationMethod: WebcamAuthenticationMethod.URL,
  URL: 'http://webcamIP/stream.mjpg?usr=username&pwd=password',
  User: '',
  Password: '',
};
