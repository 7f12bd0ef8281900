import dashboard from '@features/dashboard/texts/zh.json';
import app from './zh.json';
import { dictionary } from './dictionary';

export default dictionary('en', app, dashboard);
