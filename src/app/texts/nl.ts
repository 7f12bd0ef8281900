import dashboard from '@features/dashboard/texts/nl.json';
import app from './nl.json';
import switches from '@features/switches/texts/nl.json';
import sensors from '@features/sensors/texts/nl.json';
import timers from '@features/timers/texts/nl.json';
import { dictionary } from './dictionary';

export default dictionary('en', app, dashboard, switches, sensors, timers);
