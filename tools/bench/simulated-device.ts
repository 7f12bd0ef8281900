// A simulated device in a process of its own, so that it doesn't count as the app's work.
import { startDevice } from '@simulator/device';

const values = Object.fromEntries(Array.from({ length: 1000 }, (_, i) => [1000 + i, i]));
const { cloudId, tcpPort, webSocketPort, faults } = await startDevice({ values });
process.on('message', (delay: number) => (faults.delay = delay));
process.send?.({ cloudId, tcpPort, webSocketPort });
