const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/**
 * Makes a text safe to stand in markup. Messages of alerts, toasts and loading overlays are markup: names of devices
 * and networks, and whatever else comes from outside, pass through here before they are inserted.
 */
export const escapeMarkup = (text: string): string => text.replace(/[&<>"']/g, (sign) => entities[sign]!);
