/** The inputs with which the walk through all screens opens these, by their names: the second channel has a plan. */
export const samples = {
  'page-dynamic-nominal-value': { index: 1 },
  'page-dynamic-nominal-value-file-records-addedit-modal': {
    record: { DateValue: 7730, TimeValue: 510, NominalValue: 820 },
    sensorType: 2,
  },
};
