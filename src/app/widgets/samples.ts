/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'advanced-select-modal': {
    items: [{ id: 1, name: 'Temperature 1' }],
    values: [1],
    fields: { itemValueField: 'id', itemTextField: 'name' },
  },
  'color-picker-modal': { color: '#2889e9' },
  'wheel-picker': { heading: 'Start', format: 'time', value: '21:05' },
};
