export * as pages from './pages';
export { providers, switchProvider } from './switch.provider';
export { tiles } from './tile/tiles';
