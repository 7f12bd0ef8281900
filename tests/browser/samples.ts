/** The inputs that the walk through all screens opens a screen with, by its name. The others open with their defaults. */
export const samples: Record<string, object> = {
  'advanced-select-modal': {
    items: [{ id: 1, name: 'Temperature 1' }],
    values: [1],
    fields: { itemValueField: 'id', itemTextField: 'name' },
  },
  'color-picker-modal': { color: '#2889e9' },
  'sensor-change-meas-range-modal': { currentType: 2, types: [2, 3] },
  'sensor-tabs': { sensorName: 'Temperature 1' },
  'sensor-temp-calibration-modal': { ADC1: 677, ADC2: 319 },
  'showcase-charts': { tab: 'charts' },
  'showcase-widgets': { tab: 'widgets' },
  'wheel-picker': { heading: 'Start', format: 'time', value: '21:05' },
  'error-modal': { crashReport: '{ "Errors": [] }' },
  'release-notes-modal': { releaseNotes: '<h2>3.36.0</h2><ul><li>Something new</li></ul>' },
};
