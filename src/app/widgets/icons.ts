import { addIcons } from 'ionicons';
import {
  alertCircle,
  checkmark,
  chevronDown,
  chevronForward,
  chevronUp,
  close,
  colorPaletteOutline,
  ellipsisHorizontal,
  eye,
  eyeOff,
  informationCircle,
  notificationsOutline,
  settingsOutline,
  warning,
} from 'ionicons/icons';

// The icons that templates name. Ionic brings the ones of its own controls.
addIcons({
  alertCircle,
  checkmark,
  chevronDown,
  chevronForward,
  chevronUp,
  close,
  colorPaletteOutline,
  ellipsisHorizontal,
  eye,
  eyeOff,
  informationCircle,
  notificationsOutline,
  settingsOutline,
  warning,
});
