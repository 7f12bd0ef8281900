export { tiles } from './tile/tiles';

export const pages = {};
