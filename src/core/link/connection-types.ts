// How a device is reached. Stored in the device lists of the phones: never change a number.

/** Device bus over the device's WebSocket. */
export const QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS = 0;
/** Device bus over TCP. */
export const QUARVDEVICE_CONNECTIONTYPE_TCP_10001 = 1;
/** Cloud bus over the device's WebSocket. */
export const QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA = 2;
/** Cloud bus over the relay of the cloud service. */
export const QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY = 3;
/** As `QUARVDEVICE_CONNECTIONTYPE_WS_ZIDIVIRUDA`. */
export const QUARVDEVICE_CONNECTIONTYPE_LOCAL_ZIDIVIRUDA = 4;

// What the user chose for a device of the list: the app's own choice, or always one of the two links.
export const QUARVDEVICE_COMMUNICATIONPROTOCOL_AUTO = 0;
export const QUARVDEVICE_COMMUNICATIONPROTOCOL_TCP_10001 = 1;
export const QUARVDEVICE_COMMUNICATIONPROTOCOL_WEBSOCKET_80 = 2;

export function isMyQuarvConnectionType(connectionType: number): boolean {
  return connectionType === QUARVDEVICE_CONNECTIONTYPE_WS_MYQUARVRELAY;
}

/** Whether the link carries single codes in frames of the device bus, not messages of the cloud bus. */
export function isDeviceBus(connectionType: number): boolean {
  return (
    connectionType === QUARVDEVICE_CONNECTIONTYPE_WS_SWMBUS || connectionType === QUARVDEVICE_CONNECTIONTYPE_TCP_10001
  );
}
