export { providers } from './general-providers';
export { tiles } from './tile/tiles';

export const pages = {};
