/*
 * Joins the codes of the control pad and of its sensor ranges for one device.
 */
import type { QuarvDevice } from '@core/model/quarv-device';
import { CONTROL_PAD, CONTROL_PAD_RANGES } from './control-pad-codes';
import { DisplaysWithRanges } from './display-with-ranges';

export const controlPadOf = (device: QuarvDevice) => new DisplaysWithRanges(device, CONTROL_PAD, CONTROL_PAD_RANGES);
