export * as pages from './pages';
