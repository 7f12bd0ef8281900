/** What the colour picker offers for the lights and displays of devices. */
export const DEVICE_COLORS = [
  ...['#f0a30a', '#c2c400', '#fa6800', '#aa00ff', '#825a2c', '#6a00ff', '#f472d0', '#d8c100', '#0050ef', '#60a917'],
  ...['#e51400', '#a20025', '#008a00', '#1ba1e2', '#d80073', '#6d8764', '#00aba9', '#76608a', '#647687', '#7a3b3f'],
];
