import app from './en.json';
import { dictionary } from './dictionary';

export default dictionary('en', app);
