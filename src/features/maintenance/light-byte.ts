/** How the devices keep what a maintenance does to a light: so many percent, or a number above them to leave it alone. */
const MOST = 100;
const LEFT_ALONE = 255;

export const isLightUsed = (byte: number): boolean => byte <= MOST;
export const percentOf = (byte: number): number => (isLightUsed(byte) ? byte : 0);
export const lightByte = (isUsed: boolean, percent: number | null): number =>
  isUsed ? Math.max(0, Math.min(percent ?? 0, MOST)) : LEFT_ALONE;
