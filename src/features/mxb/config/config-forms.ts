/*
 * Finds the form maker for a bus device by the number of its type. Types that are set up alike
 * share one maker, which then gets the controller's limits and the device itself to build the
 * form. A type that isn't listed yields undefined, so whoever looks one up has to handle that
 * before calling the result.
 */
import { MXBDefs } from '@core/model/mxb-defs';
import type { FormMaker } from './config-form';
import { doser2, doser3, doserDuda } from './dosers';
import { expansionBox, expansionBox2 } from './expansion-boxes';
import { powerBar, powerBar51 } from './power-bars';
import { pumpController } from './pump-controller';

/**
 * The names serve as computed keys below. Their numbers must differ, since a later entry would
 * replace an earlier one of the same number.
 */
const { DeviceTypes: T } = MXBDefs;

/** How each type of bus device is set up; the others can't be. */
export const CONFIG_FORMS: Readonly<Record<number, FormMaker | undefined>> = {
  [T.MXB_DEVICETYPE_POWERBAR_6]: powerBar,
  [T.MXB_DEVICETYPE_POWERBAR_6E]: powerBar,
  [T.MXB_DEVICETYPE_POWERBARC13_ZE]: powerBar,
  [T.MXB_DEVICETYPE_POWERHUB]: powerBar,
  [T.MXB_DEVICETYPE_POWERHUB1_ZE]: powerBar,
  [T.MXB_DEVICETYPE_POWERBAR_5_1]: powerBar51,

  [T.MXB_DEVICETYPE_EXPANSIONBOX]: expansionBox,
  [T.MXB_DEVICETYPE_EXPANSIONBOX2]: expansionBox2,
  [T.MXB_DEVICETYPE_EXPANSIONBOX_ZE]: expansionBox2,

  [T.MXB_DEVICETYPE_VARAREZUVO2SLAVE]: doser2,
  [T.MXB_DEVICETYPE_VARAREZUVO22EXT]: doser2,
  [T.MXB_DEVICETYPE_VARAREZUVO22EEXT]: doser2,
  [T.MXB_DEVICETYPE_DOSEREXT_ZE]: doser2,
  [T.MXB_DEVICETYPE_VUDARORUVE3EXT]: doser3,
  [T.MXB_DEVICETYPE_VUDARORUVE3EXT_ZE]: doser3,
  [T.MXB_DEVICETYPE_DUVEZEVAVIVEZASLAVE]: doserDuda,
  [T.MXB_DEVICETYPE_DUVEZEVAVIVEZA22EXT]: doserDuda,
  [T.MXB_DEVICETYPE_DOSERMAXIEXT_ZE]: doserDuda,
  [T.MXB_DEVICETYPE_VUDARORUVE3MAXIEXT]: doserDuda,
  [T.MXB_DEVICETYPE_VUDARORUVE3MAXIEXT_ZE]: doserDuda,

  [T.MXB_DEVICETYPE_CASPOCONTROLLER]: pumpController,
};
