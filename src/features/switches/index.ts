export { providers, switchProvider } from './switch-providers';
