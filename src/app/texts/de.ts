import app from './de.json';
import { dictionary } from './dictionary';

export default dictionary('de', app);
