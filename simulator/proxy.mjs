// Read by `ng serve`: what the development server passes on to the simulated devices.
const target = `http://127.0.0.1:${process.env.BRIDGE_PORT}`;

export default { '/bridge': { target, ws: true }, '/control': { target } };
