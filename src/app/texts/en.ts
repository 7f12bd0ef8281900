import app from './en.json';
import { urls } from './urls';

export default { ...app, URLS: urls('en') };
