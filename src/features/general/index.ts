export { tiles } from './tile/tiles';
