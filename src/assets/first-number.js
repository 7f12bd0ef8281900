// The first number that is written takes long: while the app still loads, nobody waits for it.
new Intl.NumberFormat(navigator.language).format(0);
