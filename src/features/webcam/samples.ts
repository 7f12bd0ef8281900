const picture = `<svg xmlns='http://www.w3.org/2000/svg' width='16' height='9'><path fill='teal' d='M0 0h16v9H0z'/></svg>`;

const camera = {
  ID: 'sample',
  Name: 'Reef',
  Type: 0,
  // Short enough for the largest letters.
  URL: 'http://cam',
  AuthenticationMethod: 3,
  User: 'anna',
  RefreshCycle: 5,
  Actions: [
    [4, 'UP'],
    [3, 'RIGHT'],
    [5, 'DOWN'],
    [2, 'LEFT'],
    [0, 'ZOOMIN'],
    [1, 'ZOOMOUT'],
    [9, 'PRESET0'],
    [6, 'SPEED_SLOW'],
    [7, 'SPEED_MEDIUM'],
    [8, 'SPEED_FAST'],
    [17, 'SNAPSHOT'],
  ].map(([type, name]) => ({ type, title: `WEBCAM.ACTIONS.${name}`, command: 'http://cam' })),
};

/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'add-edit-webcam-modal': { data: camera },
  // What the app adds to an address stands behind the last sign, and so changes nothing.
  'img-video-modal': {
    camera: { ...camera, URL: `data:image/svg+xml,${encodeURIComponent(picture)}#`, AuthenticationMethod: 0 },
  },
};
