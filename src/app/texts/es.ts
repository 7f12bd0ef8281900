import dashboard from '@features/dashboard/texts/es.json';
import app from './es.json';
import switches from '@features/switches/texts/es.json';
import sensors from '@features/sensors/texts/es.json';
import timers from '@features/timers/texts/es.json';
import { dictionary } from './dictionary';

export default dictionary('es', app, dashboard, switches, sensors, timers);
