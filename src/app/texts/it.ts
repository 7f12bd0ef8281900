import dashboard from '@features/dashboard/texts/it.json';
import app from './it.json';
import switches from '@features/switches/texts/it.json';
import sensors from '@features/sensors/texts/it.json';
import timers from '@features/timers/texts/it.json';
import { dictionary } from './dictionary';

export default dictionary('en', app, dashboard, switches, sensors, timers);
