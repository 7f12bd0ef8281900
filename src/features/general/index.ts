export { providers } from './general.provider';
export { tiles } from './tile/tiles';

export const pages = {};
