/** What a device says of its cloud access. */
export interface myQuarvProps {
  Enabled: boolean;
  /** The relay may write. */
  ReadWrite: boolean;
  myQuarv_SendPlainOverUART: boolean;
  /** The app has moved the link to the cloud bus over the device's own WebSocket. */
  Local?: boolean;
}

export function convertMyQuarvPropsWordToStruct(word: number): myQuarvProps {
  return { Enabled: !!(word & 1), ReadWrite: !!(word & 2), myQuarv_SendPlainOverUART: !!(word & 256) };
}
