import dashboard from '@features/dashboard/texts/fr.json';
import app from './fr.json';
import switches from '@features/switches/texts/fr.json';
import sensors from '@features/sensors/texts/fr.json';
import timers from '@features/timers/texts/fr.json';
import { dictionary } from './dictionary';

export default dictionary('fr', app, dashboard, switches, sensors, timers);
