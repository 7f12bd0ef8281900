/*
 * Turns a stored camera into the form's model and back, and holds the rules for that form. The
 * model adds two switches that are not stored: editedWebcam derives them from the cycle and the
 * commands, and webcamOf folds them back into these. The same type checks decide what the rules
 * show and what is kept on saving.
 */
import { applyEach, required, schema } from '@angular/forms/signals';
import { editableIf, shownIf, wholeNumber, within } from '@app/forms';
import { type Webcam, WebcamAuthenticationMethod as Login, WebcamMediaType as Type } from '@core/model/webcam';
import { hasLogin } from './camera/camera-requests';
import { randomDigits } from './random-digits';

/** A camera while its rows are edited. */
export interface EditedWebcam extends Required<Webcam> {
  refreshEnabled: boolean;
  actionsEnabled: boolean;
}

const CYCLES = { min: 1, max: 3600 };

/**
 * The camera's own values win over the defaults before them. A cycle of 0 becomes 2 with the
 * switch off, so switching it on starts from a number within CYCLES.
 */
export function editedWebcam(camera: Webcam = {}): EditedWebcam {
  return {
    ID: randomDigits(),
    Name: '',
    Type: Type.MJPEG,
    URL: '',
    AuthenticationMethod: Login.None,
    User: '',
    Password: '',
    Actions: [],
    ...camera,
    RefreshCycle: camera.RefreshCycle || 2,
    refreshEnabled: !!camera.RefreshCycle,
    actionsEnabled: !!camera.Actions?.length,
  };
}

/** Name and password stay, also where the camera needs none at present. */
export function webcamOf({ refreshEnabled, actionsEnabled, ...camera }: EditedWebcam): Webcam {
  // An MJPEG camera with a cycle of 5 is saved with 0, since the cycle counts for still images
  // only.
  return {
    ...camera,
    RefreshCycle: isStill(camera) && refreshEnabled ? camera.RefreshCycle : 0,
    Actions: hasControls(camera) && actionsEnabled ? camera.Actions : [],
  };
}

const isStill = ({ Type: type }: Webcam): boolean => type === Type.Image;
const hasControls = ({ Type: type }: Webcam): boolean => type !== Type.ONVIF;

export const webcamRules = schema<EditedWebcam>((camera) => {
  required(camera.Name);
  required(camera.URL);
  shownIf(camera, hasControls, [camera.AuthenticationMethod, camera.actionsEnabled]);
  // A camera without controls has no choice of method, so its name and password are shown
  // regardless.
  shownIf(camera, (one) => !hasControls(one) || hasLogin(one), [camera.User, camera.Password]);
  shownIf(camera, isStill, [camera.refreshEnabled, camera.RefreshCycle]);
  editableIf(camera, ({ refreshEnabled }) => refreshEnabled, [camera.RefreshCycle]);
  within(camera.RefreshCycle, () => CYCLES);
  wholeNumber(camera.RefreshCycle);
  shownIf(camera, (one) => hasControls(one) && one.actionsEnabled, [camera.Actions]);
  applyEach(camera.Actions, ({ command }) => required(command));
});
