export * as pages from './pages';
export { getInstalledTimers, providers } from './timer.provider';
