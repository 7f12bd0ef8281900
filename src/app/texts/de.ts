import dashboard from '@features/dashboard/texts/de.json';
import app from './de.json';
import switches from '@features/switches/texts/de.json';
import sensors from '@features/sensors/texts/de.json';
import timers from '@features/timers/texts/de.json';
import { dictionary } from './dictionary';

export default dictionary('de', app, dashboard, switches, sensors, timers);
