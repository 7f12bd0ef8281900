import { CONSTANTS } from '@core/model/constants';
import type { ValidationParas } from '@core/model/limits/validation-paras';
import { MXBDefs } from '@core/model/mxb-defs';
import type { MenuItem } from './menu-item';
import type { ProductGroup } from './product-group';

const { DeviceTypes: bus } = MXBDefs;

const MINI: ProductGroup[] = ['Rezurede', 'Dadurovaz', 'Vuvizuzud'];
const KQ7: ProductGroup[] = ['KQ7x4', 'KQ7x6', 'KQ7x6ZE'];
const DOSERS: ProductGroup[] = ['Roder2', 'Zuzud3'];
const LARGE: ProductGroup[] = ['Medrix4', 'Medrix3'];
const CONTROLLERS: ProductGroup[] = [...LARGE, ...MINI];
const LIGHTS: ProductGroup[] = [...CONTROLLERS, ...KQ7, 'KQ8'];

const feeders = ({ feeder }: ValidationParas) => feeder.feederMinFirmware;
const measurements = ({ systemRequirements }: ValidationParas) => systemRequirements.minFirmware_measurementValues;
const timedMaintenance = ({ maintenance }: ValidationParas) => maintenance.timeoutMinFirmware;

/** The side menu with the screens of all devices. A page is named as in its feature's `pages.ts`; the title is the page's own. */
export const MENU_ITEMS: readonly MenuItem[] = [
  { title: 'DASHBOARD.TITLE', icon: 'grid-outline', page: 'dashboard' },
  { title: 'SENSORS.TITLE', icon: 'thermometer-outline', page: 'sensors', showWhen: [...LARGE, 'Rezurede'] },
  // Before, it has nothing to set, and the board shows what it reads.
  {
    title: 'DASHBOARD.TILES.TEMPERATURE',
    icon: 'thermometer-outline',
    page: 'sensor-tabs',
    showWhen: DOSERS,
    minFirmware: measurements,
  },
  { title: 'DOSAGE.TITLE', icon: 'water-outline', page: 'dosing', showWhen: [...LARGE, ...DOSERS] },
  {
    title: 'APP.MENUITEM_ILLUMINATION',
    icon: 'sunny-outline',
    children: [
      { title: 'ILLUMINATION.TITLE', page: 'illumination', showWhen: LIGHTS },
      { title: 'MULTICHANNEL_SETUP.TITLE', page: 'multichannel-setup-tabs', showWhen: LIGHTS },
      { title: 'VARIABLE_ILLUMINATION.TITLE', page: 'variable-illumination', showWhen: CONTROLLERS },
      { title: 'SIMULATION.TITLE', page: 'simulation', showWhen: LIGHTS },
      { title: 'THUNDERSTORM.TITLE', page: 'thunderstorm-tabs', showWhen: LIGHTS },
      {
        title: 'LIGHT_SCENARIOS.TITLE',
        page: 'lightscenes',
        showWhen: ['Medrix4', ...KQ7, 'KQ8'],
        minFirmware: ({ lightscene }) => lightscene.lightscenesSupportedMinFirmware,
      },
      { title: 'SEASONAL_LIGHTING.TITLE', page: 'seasonal-lighting-tabs', showWhen: LIGHTS },
      { title: 'ACCLIMATION.TITLE', page: 'acclimation', showWhen: LIGHTS },
      // Needs a sensor.
      { title: 'TEMPDEPLIGHTRED.TITLE', page: 'temp-dep-light-red', showWhen: [...LARGE, 'Rezurede'] },
      { title: 'LIRRA_LIGHTBAR.TITLE', page: 'lirra-lightbar-tabs', showWhen: LARGE },
      { title: 'LIRRA_LIGHTBAR.TITLE', page: 'lirra-lightbar-medrix', showWhen: MINI },
      { title: 'ENERGY_OPTIONS.TITLE', page: 'energy-options', showWhen: [...KQ7, 'KQ8'] },
    ],
  },
  {
    title: 'APP.MENUITEM_CONTROL',
    icon: 'power-outline',
    children: [
      { title: 'SWITCHES.TITLE', page: 'switches', showWhen: CONTROLLERS },
      { title: 'TIMERS.TITLE', page: 'timers', showWhen: [...CONTROLLERS, ...DOSERS] },
      { title: 'LEVEL_CONTROLS.VIEW_OVERVIEW.TITLE', page: 'level-controls-tabs', showWhen: [...LARGE, ...DOSERS] },
      {
        title: 'LEVEL_CONTROLS.VIEW_OVERVIEW.TITLE',
        page: 'level-controls-tabs',
        showWhen: ['Rezurede', 'Dadurovaz'],
        minFirmware: ({ level }) => level.controlMinFirmware,
      },
      { title: 'FLOWSENSORS.TITLE', page: 'flow-sensors', showWhen: LARGE },
      { title: 'STREAM_GROUPS.TITLE', page: 'stream-groups', showWhen: [...LARGE, 'Rezurede'] },
      {
        title: 'VORTECH_CONTROLLER.TITLE',
        page: 'vortech-controller',
        showWhen: LARGE,
        mxbDeviceTypes: [bus.MXB_DEVICETYPE_VORTECHCONTROLLER],
      },
      { title: '1TO10V_INTERFACES.TITLE', page: '1to10v-interfaces', showWhen: CONTROLLERS },
      { title: 'PROG_LOGIC.TITLE', page: 'prog-logic', showWhen: LARGE },
      { title: 'DIGITALINPUT.TITLE', page: 'digital-input', showWhen: LARGE },
      {
        title: 'STIRRERS.TITLE',
        page: 'stirrers',
        showWhen: [...LARGE, ...DOSERS],
        minFirmware: ({ stirrer }) => stirrer.stirrerManualOperationMinFirmware,
      },
    ],
  },
  {
    title: 'FEEDING.TITLE',
    icon: 'fish-outline',
    page: 'feeding-tabs',
    showWhen: ['Medrix4', ...MINI],
    minFirmware: feeders,
  },
  {
    title: 'FEEDING.FEEDPAUSE.TITLE',
    icon: 'fish-outline',
    page: 'feedpause',
    showWhen: CONTROLLERS,
    belowFirmware: feeders,
  },
  { title: 'MAINTENANCE.TITLE', icon: 'construct-outline', page: 'maintenances', showWhen: CONTROLLERS },
  {
    title: 'MAINTENANCE.TITLE',
    icon: 'construct-outline',
    page: 'maintenances',
    showWhen: [...KQ7, 'KQ8'],
    minFirmware: timedMaintenance,
  },
  {
    title: 'MAINTENANCE.TITLE',
    icon: 'construct-outline',
    page: 'lirra-kq-maintenance',
    showWhen: [...KQ7, 'KQ8'],
    belowFirmware: timedMaintenance,
  },
  {
    title: 'WARDEN.KH_WARDEN.TITLE',
    icon: 'flask-outline',
    page: 'kh-warden-tabs',
    showWhen: [...LARGE, ...DOSERS],
    mxbDeviceTypes: [bus.MXB_DEVICETYPE_KHWARDEN, bus.MXB_DEVICETYPE_KHWARDEN_ZE],
  },
  {
    title: 'WARDEN.ION_WARDEN.TITLE',
    icon: 'flask-outline',
    page: 'ion-warden-tabs',
    showWhen: [...LARGE, ...DOSERS],
    minFirmware: ({ ionWarden }) => ionWarden.MinFirmware,
    mxbDeviceTypes: [bus.MXB_DEVICETYPE_IONWARDEN, bus.MXB_DEVICETYPE_IONWARDEN_ZE],
  },
  { title: 'REMINDER.TITLE', icon: 'alarm-outline', part: 'records', page: 'reminder', showWhen: CONTROLLERS },
  { title: 'LOGBOOK.TITLE', icon: 'book-outline', part: 'records', page: 'logbook-tabs' },
  { title: 'WEBCAM.TITLE', icon: 'videocam-outline', part: 'records', page: 'webcam' },
  {
    title: 'APP.MENUITEM_EXTRAS',
    icon: 'apps-outline',
    part: 'setup',
    children: [
      { title: 'DISPLAY.TITLE', page: 'display', showWhen: CONTROLLERS },
      { title: 'EMAIL_NOTIFICATION.TITLE', page: 'email-notification', showWhen: LARGE },
      {
        title: 'SMS_MODULE.TITLE',
        page: 'sms-module',
        showWhen: LARGE,
        mxbDeviceTypes: [bus.MXB_DEVICETYPE_SMSMODULE, bus.MXB_DEVICETYPE_SMSMODULE3],
      },
      {
        title: 'MEDRIX_TOUCH.TITLE',
        page: 'medrix-touch-tabs',
        showWhen: LARGE,
        mxbDeviceTypes: [bus.MXB_DEVICETYPE_MEDRIXTOUCH],
      },
      { title: 'QUARV_CONTROL_PAD.TITLE', page: 'quarv-control-pad-tabs', showWhen: ['Medrix4'] },
      { title: 'EXTRAS.CAPTOUCH.TITLE', page: 'cap-touch-calibration', showWhen: ['Medrix4', 'KQ7x6'] },
    ],
  },
  { title: 'GENERAL.TITLE', icon: 'settings-outline', part: 'setup', page: 'general' },
  { title: 'NETWORK.TITLE', icon: 'wifi-outline', part: 'setup', page: 'network' },
  { title: 'SYSTEM.TITLE', icon: 'hardware-chip-outline', part: 'setup', page: 'system' },
  {
    title: 'DEVICES.TITLE',
    icon: 'swap-horizontal-outline',
    part: 'foot',
    page: 'devices',
    withoutDevice: true,
    // The page that a device serves knows no others.
    ...(CONSTANTS.RUNNING_AS_WEBINTERFACE && { showWhen: [] }),
  },
];
