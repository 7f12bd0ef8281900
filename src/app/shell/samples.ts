/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'error-modal': { crashReport: '{ "Errors": [] }' },
  'release-notes-modal': { releaseNotes: '<h2>3.36.0</h2><ul><li>Something new</li></ul>' },
};
