/*
 * Says from which firmware version a family can do something, grouped by feature. It is plain data
 * without logic, and its one import is a type that is gone at run time. A lookup goes from the
 * feature to the entry, then to the family's own number, and to "others" where the family isn't
 * named. The version at hand is then compared with that number: Medrix4 at 730 has
 * streamGroups.descriptionMedrixSupportedMinFirmware, which starts at 730, but not
 * intervalsAndWavePatternAndIntensityMinFirmware, which starts at 732. KQ7 isn't named in either,
 * so the 999 of "others" rules it out at every version.
 */
import type { FamilyName } from '../family';

/**
 * The first firmware version that has something, for the families that differ from the others; names with "Max" give the
 * last one. Versions are a hundred times the version's number, 708 for 7.08, and four digits for a Wi-Fi module. 0 means
 * always; 999 and 9999 lie above every version and mean never.
 */
export type Versions = { others?: number } & Partial<Record<FamilyName, number>>;

/**
 * With "satisfies" a misspelt family fails to compile, while the exact feature and entry names
 * stay known to callers; a plain annotation would lose them. "others" may be absent, as in
 * mxb.minFirmware and both min_ApiWiFi entries, so a reader of those must handle a family without
 * a number. Device and Wi-Fi versions differ in scale and must not be compared with each other:
 * quarvDeviceFirmwareUpdateValidation gives Medrix4 743 for one and 7608 for the other. In a "Max"
 * entry the number itself still counts: lowPrecisionModeSupportMaxFirmware ends at 739 for
 * Medrix4, and measurementTimerMinFirmware begins at 740. There 999 sets no end.
 */
export const MINIMUM_FIRMWARE = {
  systemRequirements: {
    minFirmware: { others: 0, Medrix4: 708, Medrix3: 629, MedrixMini: 109, KQ7: 107, Roder2: 124 },
    minWifiFirmware: { others: 0, Medrix4: 6512, MedrixMini: 6956, KQ7: 6619, KQ8: 7600 },
    minFirmware_measurementValues: { others: 999, Medrix4: 712, Medrix3: 643, MedrixMini: 113, Roder2: 135, Zuzud3: 0 },
    minFirmware_ziDivirUdaLocal: { others: 999, Medrix4: 715, MedrixMini: 109, KQ8: 100, Roder2: 140, Zuzud3: 0 },
    minFirmware_support_myQuarvRelay_com: { others: 0, Medrix3: 650, Roder2: 151 },
    minFirmware_MXBFirmwareUpdate: { others: 0, Medrix4: 999, Roder2: 999, Zuzud3: 999 },
    minWifiFirmware_support_myQuarvRelay_com: { others: 7141 },
    minWifiFirmware_MXBFirmwareUpdate: { others: 0, Medrix4: 9999, Roder2: 9999, Zuzud3: 9999 },
    minFirmware_MXBGroupsExtended: { others: 999, Medrix4: 739 },
    minFirmware_MultiFunctionPortMode: { others: 999, Medrix4: 739 },
  },
  network: {
    dns2SupportedMinFirmware: { others: 0, Medrix4: 736, Medrix3: 9999, MedrixMini: 9999, KQ7: 9999, Roder2: 9999 },
    dns2SupportedMinWiFiFirmware: { others: 0 },
    min_ApiWiFi_Firmware: { Medrix4: 736, KQ8: 100, Zuzud3: 100 },
    min_ApiWiFi_WiFiFirmware: { Medrix4: 7600, KQ8: 7600, Zuzud3: 7600 },
  },
  quarvDeviceFirmwareUpdateValidation: {
    minFirmware: { others: 0, Medrix4: 743, MedrixMini: 123, Zuzud3: 100 },
    minWifiFirmware: { others: 0, Medrix4: 7608, MedrixMini: 7609, Zuzud3: 7608 },
  },
  general: {
    supportDisplayColorMode_minFirmware: { others: 999, Medrix4: 746 },
    timeZoneMinFirmware: { others: 0, MedrixMini: 113, Roder2: 127 },
    ntpMinFirmware: { others: 0, Medrix3: 632, MedrixMini: 113, Roder2: 135 },
    realTimeIncludeHourOffsetWithClockAutoSettingNone: {
      others: 999,
      Medrix4: 723,
      Medrix3: 643,
      MedrixMini: 113,
      Roder2: 135,
      Zuzud3: 0,
    },
    identifyLuminaireMinFirmware: {
      others: 0,
      Medrix4: 999,
      Medrix3: 999,
      MedrixMini: 999,
      KQ7: 117,
      Roder2: 999,
      Zuzud3: 999,
    },
  },
  display: {
    viewIONWMinFirmware: { others: 999, Medrix4: 732, Medrix3: 647 },
    withoutEheimMinFirmware: { others: 999, Medrix4: 747 },
  },
  switchChannel: {
    ohmMinFirmware: { others: 999, Medrix4: 716 },
    KHWControlMinFirmware: { others: 999, Medrix4: 720, Medrix3: 643, Roder2: 133, Zuzud3: 0 },
    IONWControlMinFirmware: { others: 999, Medrix4: 725 },
    StreamPumpMinFirmware: { others: 999, Medrix4: 0, Medrix3: 0, MedrixMini: 118 },
    FlowSensorAlarmMinFirmware: { others: 999, Medrix4: 740 },
    feedingShutOffMinFirmware: { others: 999, Medrix4: 739 },
  },
  sensor: {
    calciumMinFirmware: { others: 999, Medrix4: 717 },
    supportCalibrationWizardMinFirmware: { others: 999, Medrix4: 732 },
    supportMedrix4DynamicControlChannelConfigurationMinFirmware: { others: 999, Medrix4: 729 },
  },
  illumination: {
    moonlightColorSupportMinFirmware: { others: 999, Medrix4: 753 },
    actPercentAllCodeMinFirmware: { others: 0, MedrixMini: 119, KQ7: 999, KQ8: 100 },
    support_CODE_GENERIC_ILLUMINATION1_COLOR_minFirmware: { others: 0, MedrixMini: 118 },
  },
  simulation: {
    moonAdvancedModeMinFirmware: { others: 999, Medrix4: 718, Medrix3: 641, MedrixMini: 108, KQ8: 0 },
  },
  lightscene: {
    lightscenesSupportedMinFirmware: { others: 0, Medrix4: 731, KQ7: 109 },
    fadingSupportedMinFirmware: { others: 0, Medrix4: 731, KQ7: 113 },
  },
  lirraLightbar: {
    minMXBFirmware: { others: 999, Medrix4: 714, Medrix3: 636 },
    typeCorvaneMinFirmware: { others: 999, Medrix4: 718, Medrix3: 641, MedrixMini: 109 },
    lirraLB3TypeMinFirmware: { others: 999, Medrix4: 739, MedrixMini: 118 },
  },
  energyOptions: {
    globalSettingsMinFirmware: { others: 999, KQ7: 109, KQ8: 100 },
    shortPwmRangeMinFirmware: { others: 999, KQ7: 110 },
    extremePerformanceSupportedMinFirmware: { others: 999, KQ7: 114, KQ8: 9999 },
  },
  maintenance: {
    powerCutMinFirmware: { others: 999, Medrix4: 714, Medrix3: 636 },
    longBusLightbarMinFirmware: { others: 999, Medrix4: 724 },
    timeoutMinFirmware: { others: 999, KQ7: 109, KQ8: 100 },
  },
  dosingPump: {
    doseAmountMinFirmware: { others: 999, Medrix4: 708, Medrix3: 631, Roder2: 0, Zuzud3: 0 },
    fillLevelDirMinFirmware: { others: 999, Medrix4: 709, Medrix3: 631, Roder2: 125, Zuzud3: 0 },
    manuAtFullSpeedMinFirmware: { others: 999, Medrix4: 709, Medrix3: 631, Roder2: 125, Zuzud3: 0 },
    fillLevelMonitoringMinFirmware: { others: 999, Medrix4: 716, Medrix3: 638, Roder2: 131, Zuzud3: 0 },
    alarmMaskMinFirmware: { others: 999, Medrix4: 716, Medrix3: 638, Roder2: 130, Zuzud3: 0 },
    measurementDataMinFirmware: { others: 999, Medrix4: 723, Medrix3: 644, Roder2: 137, Zuzud3: 0 },
    controllingMinFirmware: { others: 999, Medrix4: 724, Medrix3: 644, Roder2: 137, Zuzud3: 0 },
    dosingpumpcount32MinFirmware: { others: 999, Medrix4: 724 },
    dosingpumptimes24MinFirmware: { others: 999, Medrix4: 724 },
    SMOffAndContSupportedMinFirmware: { others: 999, Medrix4: 731, Medrix3: 648, Roder2: 143, Zuzud3: 0 },
    containerTypeSupportedMinFirmware: { others: 999, Medrix4: 731, Medrix3: 648, Roder2: 143, Zuzud3: 0 },
    flowrateAdjustedSupportedMinFirmware: { others: 999, Medrix4: 731, Medrix3: 648, Roder2: 143, Zuzud3: 0 },
  },
  feeder: {
    feederMinFirmware: { others: 999, Medrix4: 740, MedrixMini: 119 },
    feederDescriptionsMinFirmware: { others: 999, Medrix4: 740 },
    feederLightBarrierMinFirmware: { others: 999, Medrix4: 740 },
    feederNumberingMinFirmware: { others: 999, Medrix4: 740 },
  },
  feedpause: {
    feedpauseDescriptionsMinFirmware: { others: 999, Medrix4: 715, Medrix3: 629 },
  },
  timer: {
    feederModeMinFirmware: { others: 999, Medrix4: 740, MedrixMini: 119 },
  },
  oneToTenVInterfaces: {
    programDeviceMinFirmware: { others: 999, Medrix4: 0, Medrix3: 0, MedrixMini: 116 },
    feederMinFirmware: { others: 999, Medrix4: 741 },
  },
  stirrer: {
    stirrerModelMinFirmware: { others: 999, Medrix4: 716, Medrix3: 638, Roder2: 130, Zuzud3: 0 },
    stirrerManualOperationMinFirmware: { others: 999, Medrix4: 716, Medrix3: 638, Roder2: 120, Zuzud3: 0 },
  },
  streamGroups: {
    descriptionMedrixSupportedMinFirmware: { others: 999, Medrix4: 730 },
    intervalsAndWavePatternAndIntensityMinFirmware: { others: 999, Medrix4: 732 },
  },
  level: {
    controlMinFirmware: { others: 0, MedrixMini: 115 },
    descriptionMinFirmware: { others: 999, Medrix4: 0, Medrix3: 0, MedrixMini: 115, Roder2: 117, Zuzud3: 0 },
  },
  reminder: {
    /** Tells which ones are due. */
    stateMinFirmware: { others: 999, Medrix4: 738, Medrix3: 650, MedrixMini: 117 },
  },
  multichannelSetup: {
    wizardMinFirmware: { others: 999, Medrix4: 730, MedrixMini: 118 },
    defaultProjectMinFirmware: { others: 999, KQ7: 112, KQ8: 112 },
    spectraMinFirmware: { others: 999, Medrix4: 730, MedrixMini: 118, KQ7: 113, KQ8: 113 },
  },
  flowSensor: {
    alarmMaskMinFirmware: { others: 999, Medrix4: 714, Medrix3: 636 },
  },
  khWarden: {
    correctionFactorMinFirmware: { others: 999, Medrix4: 711, Medrix3: 633, Roder2: 128, Zuzud3: 0 },
    modeKalkwasserMinFirmware: { others: 999, Medrix4: 714, Medrix3: 636 },
    adaptiveAndAddOnModeMaxFirmware: { others: 999, Medrix4: 724, Medrix3: 644, Roder2: 136, Zuzud3: 0 },
    measurementTimerMinFirmware: { others: 999, Medrix4: 740, Roder2: 153, Zuzud3: 0 },
  },
  ionWarden: {
    MinFirmware: { others: 999, Medrix4: 725, Medrix3: 644, Roder2: 137, Zuzud3: 0 },
    sensorPerformanceMinFirmware: { others: 999, Medrix4: 726, Medrix3: 644, Roder2: 138, Zuzud3: 0 },
    sensorDetailsMinFirmware: { others: 999, Medrix4: 734, Medrix3: 648, Roder2: 147, Zuzud3: 0 },
    sensorDisableMinFirmware: { others: 999, Medrix4: 735, Medrix3: 648, Roder2: 148, Zuzud3: 0 },
    primeMeasCellMinFirmware: { others: 999, Medrix4: 736, Medrix3: 649, Roder2: 149, Zuzud3: 0 },
    testSensorMinFirmware: { others: 999, Medrix4: 736, Medrix3: 649, Roder2: 149, Zuzud3: 0 },
    measurementTimerMinFirmware: { others: 999, Medrix4: 740, Roder2: 153, Zuzud3: 0 },
    lowPrecisionModeSupportMaxFirmware: { others: 999, Medrix4: 739, Roder2: 152, Zuzud3: 0 },
  },
  /** Text commands. */
  console: {
    minFirmware: { others: 999, Medrix4: 752, KQ7: 122, KQ8: 0 },
  },
  mxb: {
    minFirmware: { Medrix4: 720, Medrix3: 643, Roder2: 133, Zuzud3: 0 },
  },
  pushNotificationsValidation: {
    minFirmware: { others: 9999, Medrix4: 725, MedrixMini: 113, Roder2: 151, Zuzud3: 0 },
    minFirmwareAutofeeder: { others: 9999, Medrix4: 740, MedrixMini: 119 },
  },
} satisfies Record<string, Record<string, Versions>>;
