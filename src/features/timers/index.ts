import './pages';

export { getInstalledTimers, providers } from './timer-providers';
