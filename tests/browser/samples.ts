/** The inputs that the walk through all screens opens a screen with, by its name. The others open with their defaults. */
export const samples: Record<string, object> = {};
