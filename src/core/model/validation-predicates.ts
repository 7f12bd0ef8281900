const EXPONENT = String.raw`([eE][+-]?\d+)?$`;
const NUMBER = new RegExp(String.raw`^-?\d+(\.\d+)?` + EXPONENT);
const INTEGER = new RegExp(String.raw`^-?\d+` + EXPONENT);
const LABEL = '[A-Za-z0-9](?:[A-Za-z0-9-]*[A-Za-z0-9])?';
const HOSTNAME = new RegExp(String.raw`^${LABEL}(?:\.${LABEL})*(?::(\d+))?$`);

/** A plain decimal number: no plus sign, no blanks, no thousands separators, digits on both sides of a point. */
export const isNumber = (value: string | number): boolean => NUMBER.test(String(value));

export const isInteger = (value: string | number): boolean => INTEGER.test(String(value));

export function isValidIp(host: string): boolean {
  const parts = host.split('.');
  return parts.length === 4 && parts.every((part) => /^\d{1,3}$/.test(part) && Number(part) <= 255);
}

/** The name of a host, with or without a port. */
export function isValidHostname(host: string): boolean {
  const labels = host.split('.');
  if (host.length >= 256 || /^\d*$/.test(labels.at(-1)!) || labels.some((label) => label.length >= 64)) return false;
  const [name, port] = HOSTNAME.exec(host) ?? [];
  return !!name && (port === undefined || isValidPort(Number(port)));
}

export const isValidPort = (port: number): boolean => Number.isInteger(port) && port >= 1 && port <= 65535;
