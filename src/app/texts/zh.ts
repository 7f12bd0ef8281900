import dashboard from '@features/dashboard/texts/zh.json';
import app from './zh.json';
import switches from '@features/switches/texts/zh.json';
import sensors from '@features/sensors/texts/zh.json';
import timers from '@features/timers/texts/zh.json';
import { dictionary } from './dictionary';

export default dictionary('en', app, dashboard, switches, sensors, timers);
