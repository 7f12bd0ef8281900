// What may be typed into the forms, by feature. Wide on purpose: a stored value outside its limits can't be saved again.

const NAME = { descriptionMinLength: 0, descriptionMaxLength: 32 };
const BRIGHTNESS = { brightnessMin: 0, brightnessMax: 100 };
const DATES = { dateMin: '2000-01-01', dateMax: '2099-12-31', dateFormat: 'YYYY-MM-DD' };
/** Hours on the meter of a resource. */
const OPERATING_HOURS = { ohmMin: 0, ohmMax: 99999 };
/** Days between two runs, and days until the first one. */
const INTERVAL = { intervalRepeatMin: 1, intervalRepeatMax: 999, intervalStartMin: 0, intervalStartMax: 999 };

export const INPUT_LIMITS = {
  general: {
    ...DATES,
    ...BRIGHTNESS,
    /** Minutes. */
    timeOffsetMin: -60,
    timeOffsetMax: 60,
    displayBrightnessMin: 0,
    displayBrightnessMax: 100,
    ambientLightBrightnessMin: 0,
    ambientLightBrightnessMax: 10,
    masterBrightnessMin: 0,
    masterBrightnessMax: 100,
    /** Days over which the clock change is spread. */
    changeTimeMin: 0,
    changeTimeMax: 100,
    // North or south, east or west stand beside them.
    latitudeMin: 0,
    latitudeMax: 90,
    longitudeMin: 0,
    longitudeMax: 180,
  },
  network: {
    /** Bytes. */
    ssidMinLength: 1,
    ssidMaxLength: 32,
    passphraseMinLength: 8,
    passphraseMaxLength: 64,
    /** With a key that all share, as old networks have. */
    sharedPassphraseMinLength: 5,
    sharedPassphraseMaxLength: 26,
    wirelessChannelMin: 1,
    wirelessChannelMax: 13,
    ntpHostMinLength: 0,
    ntpHostMaxLength: 32,
    ntpIntervalMin: 1,
    ntpIntervalMax: 65535,
    portMin: 1,
    portMax: 65535,
    webcamMinLength: 0,
    webcamMaxLength: 128,
    webinterfacePasswordMinLength: 1,
    webinterfacePasswordMaxLength: 32,
    externalWebaddressMinLength: 0,
    externalWebaddressMaxLength: 64,
  },
  switchChannel: { ...NAME, ...OPERATING_HOURS },
  illumination: {
    ...NAME,
    ...BRIGHTNESS,
    ...OPERATING_HOURS,
    illuminationPointsCount: 24,
    /** Hours. */
    burnInDurationMin: 0,
    burnInDurationMax: 100,
    timeshiftCloudsMin: 0,
    timeshiftCloudsMax: 3.1,
    timeshiftCloudsStep: 0.1,
    timeshiftIlluminationRunMin: '00:00:00',
    // Steps of two seconds in eleven bits.
    timeshiftIlluminationRunMax: '01:08:14',
    timeshiftIlluminationRunFormat: 'HH:mm:ss',
  },
  dosingPump: {
    ...NAME,
    ...INTERVAL,
    dosingPumpCount: 16,
    dosingPumpTimesCount: 8,
    dosingsPerDayMin: 1,
    dosingsPerDayMax: 255,
    /** mL, in a small container. */
    capacityMin: 0,
    capacityMax: 30000,
    minimumMin: 0,
    minimumMax: 30000,
    /** mL a minute. */
    flowrateMin: 0.1,
    flowrateMax: 3000,
    /** mL of one dose: planned, given by hand, and as the logbook takes it. */
    ratePerDosingAutoMin: 0.1,
    ratePerDosingAutoMax: 3000,
    ratePerDosingManuMin: 0.1,
    ratePerDosingManuMax: 3000,
    ratePerDosingMin: 0,
    ratePerDosingMax: 10000,
    controlDeviationMin: 0,
    controlDeviationMax: 1000,
    controlFactorAdaptiveMin: 0,
    controlFactorAdaptiveMax: 1000,
    controlFactorAddonMin: 0,
    controlFactorAddonMax: 1000,
    /** So many times the factor is the highest correction. */
    controlLimitFactor: 2,
  },
  feedpause: {
    ...NAME,
    /** Minutes. */
    durationMin: 0,
    durationMax: 120,
  },
  feeder: {
    ...NAME,
    capacityMin: 10,
    capacityMax: 10000,
    alarmThresholdMin: 0,
    alarmThresholdMax: 10000,
  },
  maintenance: {
    ...NAME,
    /** Minutes. */
    durationMin: 0,
    durationMax: 1440,
    powercutTimeoutMin: 0,
    powercutTimeoutMax: 1440,
    oneToTenMin: 0,
    oneToTenMax: 100,
    lightbarMin: 0,
    lightbarMax: 100,
  },
  timer: {
    ...NAME,
    ...INTERVAL,
    /** A longer plan would run into the next timer. */
    timerPointsCount: 8,
    dosingsPerDayMin: 1,
    dosingsPerDayMax: 31,
    /** mL a minute. */
    flowrateMin: 0.1,
    flowrateMax: 1000,
    /** mL of one dose: planned, and given by hand. */
    ratePerDosingAutoMin: 0.1,
    ratePerDosingAutoMax: 1000,
    ratePerDosingManuMin: 1,
    ratePerDosingManuMax: 1000,
    feedPortionsMin: 1,
    feedPortionsMax: 100,
    /** Seconds. */
    durationMin: 1,
    durationMax: 65535,
    waitTimeMin: 0,
    waitTimeMax: 65535,
  },
  thunderstorm: {
    /** Minutes. */
    durationMin: 1,
    durationMax: 60,
    rndDurationMin: 0,
    rndDurationMax: 60,
    /** Hours. */
    rndMinWaitMin: 0,
    rndMinWaitMax: 240,
    rndMaxWaitMin: 1,
    rndMaxWaitMax: 240,
    intensityMin: 1,
    intensityMax: 20,
    darkeningMin: 0,
    darkeningMax: 100,
    flashBrightnessMin: 10,
    flashBrightnessMax: 100,
  },
  level: {
    ...NAME,
    reactDurationMin: 0,
    reactDurationMax: 63,
    controlMaxDurationMin: '00:00:00',
    controlMaxDurationMax: '08:00:00',
    controlMaxDurationFormat: 'HH:mm:ss',
  },
  stirrer: {
    ...NAME,
    speedMin: 0,
    speedMax: 15,
    cyclesPerDayMin: 0,
    cyclesPerDayMax: 63,
    cyclesDurationMin: 0,
    cyclesDurationMax: 65535,
    leadTimeMin: 0,
    leadTimeMax: 65535,
  },
  khWarden: {
    /** Percent. */
    correctionFactorMin: -30,
    correctionFactorMax: 30,
    measurementsPerDayMin: 0,
    measurementsPerDayMax: 48,
    /** mL. */
    sampleVolumeMin: 0,
    sampleVolumeMax: 255,
    sampleTubeVolumeMin: 0,
    sampleTubeVolumeMax: 255,
    /** °dKH. */
    minimumMin: 0,
    minimumMax: 25,
    minimumStep: 0.1,
    maximumMin: 0,
    maximumMax: 25,
    maximumStep: 0.1,
    nominalValueMin: 0,
    nominalValueMax: 25,
    nominalValueStep: 0.1,
    /** By control mode: none, mL added, percent, and the pH of a reactor or of limewater. */
    controlLimits: [
      { factorMin: 0, factorMax: 0, factorStep: 1, limitMin: 0, limitMax: 0, limitStep: 1 },
      { factorMin: 0, factorMax: 1000, factorStep: 1, limitMin: 0, limitMax: 1000, limitStep: 1 },
      { factorMin: 0, factorMax: 1000, factorStep: 1, limitMin: 0, limitMax: 1000, limitStep: 1 },
      { factorMin: 0, factorMax: 9.99, factorStep: 0.01, limitMin: 0, limitMax: 9.99, limitStep: 0.01 },
      { factorMin: 0, factorMax: 9.99, factorStep: 0.01, limitMin: 0, limitMax: 9.99, limitStep: 0.01 },
    ],
  },
  simulation: {
    /** Minutes. */
    cloudPauseMaxMin: 0,
    cloudPauseMaxMax: 100,
    cloudDurationMinMin: 1,
    cloudDurationMinMax: 10,
    cloudDurationMaxMin: 10,
    cloudDurationMaxMax: 100,
    cloudTimeOffsetMin: -45,
    cloudTimeOffsetMax: 45,
    cloudDarkeningMaxMin: 10,
    cloudDarkeningMaxMax: 95,
    moonPhaseMinBrightnessMin: 0,
    moonPhaseMaxBrightnessMax: 100,
    moonPhaseFullmoonAtMin: '2000-01-01',
    moonPhaseFullmoonAtMax: '2099-12-31',
    moonPhaseDaysMin: 1,
    moonPhaseDaysMax: 65,
    moonPhaseDurationMin: '00:00',
    moonPhaseDurationMax: '23:59',
    modeDurationFormat: 'HH:mm',
    rainyDaysDarkeningMin: 0,
    rainyDaysDarkeningMax: 100,
  },
  streamGroups: {
    ...NAME,
    // Seconds in 16 bits.
    modeDurationMin: '00:00:01',
    modeDurationMax: '18:00:00',
    modeDurationFormat: 'HH:mm:ss',
    /** Seconds. */
    waveDurationMin: 0.1,
    waveDurationMax: 600,
    waveReductionMin: 0,
    waveReductionMax: 100,
    waveIntensityMin: 0,
    waveIntensityMax: 100,
    minimumMin: 0,
    minimumMax: 100,
    maximumMin: 0,
    maximumMax: 100,
    atNightMin: 0,
    atNightMax: 100,
    atThunderstormMin: 0,
    atThunderstormMax: 100,
  },
  flowSensor: {
    ...NAME,
    /** L/h. Such a limit survives the way to gallons and back. */
    nominalValueMin: 0,
    nominalValueMax: 60000,
    alarmMin: 0,
    alarmMax: 60000,
    /** mL a pulse. */
    calibrationMin: 0.01,
    calibrationMax: 655.35,
    /** Percent of the water that flows through a sensor in a bypass. */
    bypassAmountMin: 2,
    bypassAmountMax: 100,
  },
  /** Volts. */
  oneToTenVInterfaces: { UMinMin: 0, UMinMax: 10, UMinStep: 0.1, UMaxMin: 0, UMaxMax: 10, UMaxStep: 0.1 },
  /** Seconds. */
  progLogic: { timeMin: 1, timeMax: 65535 },
  modulesValidationParas: { PWCValidationParas: { AddressMin: 1, AddressMax: 31, ChannelMin: 11, ChannelMax: 26 } },
  mxb: {
    Dosingpumps: {
      pumpCountMin: 1,
      pumpCountMax: 4,
      startPumpIndexMin: 1,
      pumpCountMXBMinFirmware: 0,
      usedStepperTypeMXBMinFirmware: 0,
      dosingpumpcount32MinFirmware: 0,
    },
    ExpansionBox: { startIndexMin: 1, startIndexMax: 64, minFirmware_startIndex: 0 },
    ExpansionBox2: { startIndexMin: 1, startIndexMax: 64, minFirmware_startIndex: 0 },
    Powerbar51: { startIndexMin: 1, startIndexMax: 64, dimmChannelIndexMin: 0, dimmChannelIndexMax: 32 },
    Powerbar: { startIndexMin: 1, startIndexMax: 64 },
    CaspoController: {
      isSupported: false,
      pumpNumber2_Min: 2,
      pumpNumber2_Max: 16,
      fallbackMin1_Min: 0,
      fallbackMin1_Max: 100,
      fallbackWaveDuration1_Min: 0,
      fallbackWaveDuration1_Max: 65535,
    },
  },
  energyOptions: {
    /** °C. */
    maxHeatsinkTempMin: 55,
    maxHeatsinkTempMax: 65,
    /** Percent. */
    maxFanSpeedMin: 30,
    maxFanSpeedMax: 100,
    maxOutputPowerMin: 10,
    maxOutputPowerMax: 100,
    pbFactorMin: 0,
    pbFactorMax: 100,
  },
  lightscene: {
    ...BRIGHTNESS,
    // A device that can't fade is started with 0.
    fadeDurationMin: 0,
    fadeDurationMax: 255,
    /** Minutes. */
    durationMin: 0,
    durationMax: 720,
    descriptionMinLength: 0,
    descriptionMaxLength: 16,
  },
  acclimation: { ...DATES, percentMin: 0, percentMax: 100 },
  seasonalLighting: { ...BRIGHTNESS, sunDurationMin: 0, sunDurationMax: 100, seasonalLightingMaxPoints: 24 },
  /** Kelvin. */
  tempDepLightRed: { deltaMin: 0, deltaMax: 30, deltaStep: 0.1 },
  /** Percent. */
  lirraLightbar: { pbfMin: 0, pbfMax: 100, maxOutputMin: 0, maxOutputMax: 100 },
  display: {
    infoMinLength: 0,
    infoMaxLength: 32,
    /** Seconds. */
    changeTimeMin: 1,
    changeTimeMax: 60,
    displayBrightnessMin: 0,
    displayBrightnessMax: 100,
  },
  reminder: {
    textMinLength: 0,
    textMaxLength: 32,
    /** Days. */
    intervalMin: 1,
    intervalMax: 999,
  },
  logbook: {
    ...DATES,
    sourceNameMinLength: 1,
    sourceNameMaxLength: 128,
    sourceUnitMinLength: 0,
    sourceUnitMaxLength: 32,
    sourceCommentMinLength: 0,
    sourceCommentMaxLength: 10000,
    sourcePrecisionMin: 0,
    sourcePrecisionMax: 4,
    eventTitleMinLength: 1,
    eventTitleMaxLength: 128,
    eventCommentMinLength: 0,
    eventCommentMaxLength: 10000,
    /** As stored: multiplied by 10 to the power of the precision. */
    eventValueMin: -1_000_000_000,
    eventValueMax: 1_000_000_000,
    /** Minutes. */
    eventDurationMin: 0,
    eventDurationMax: 525600,
    reminderMin: '2000-01-01T00:00',
    reminderMax: '2099-12-31T23:59',
    reminderRepeatMin: 1,
    reminderRepeatMax: 999,
  },
  vtController: {
    maxspeedMin: 1,
    maxspeedMax: 255,
    mdpumpchannelMin: 1,
    mdpumpchannelMax: 16,
    masterpumpMin: 1,
    masterpumpMax: 11,
    /** Seconds, by mode: only the short and the long pulse have a period. */
    pulseperiodMin: [0, 0, 0, 0.25, 2],
    pulseperiodMax: [0, 0, 0, 2, 100],
    pulseperiodStep: [1, 1, 1, 0.05, 0.5],
  },
};
