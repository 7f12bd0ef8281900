/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'page-mxb-config-modal': {
    device: { Type: 8, deviceIndex: 3, Serialnumber: 12114001, Firmwareversion: 105, deviceName: 'Powerbar 5.1' },
  },
};
