import dashboard from '@features/dashboard/texts/en.json';
import app from './en.json';
import switches from '@features/switches/texts/en.json';
import sensors from '@features/sensors/texts/en.json';
import timers from '@features/timers/texts/en.json';
import { dictionary } from './dictionary';

export default dictionary('en', app, dashboard, switches, sensors, timers);
