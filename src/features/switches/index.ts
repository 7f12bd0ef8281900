export * as pages from './pages';
export { providers, switchProvider } from './switch-providers';
export { tiles } from './tile/tiles';
