export * as pages from './pages';
export { tiles } from './tile/tiles';
