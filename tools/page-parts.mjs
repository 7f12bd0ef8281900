/* global document */

/** Runs in a packed page: gives it the function that runs a part of its script once, and those that this needs. */
export function loadParts(parts) {
  const loaded = {};
  const run = (name) => {
    if (loaded[name]) return loaded[name];
    const text = document.getElementById(name);
    if (text) {
      const script = document.createElement('script');
      script.text = text.text;
      text.replaceWith(script);
    }
    const exports = (loaded[name] = {});
    parts[name](exports, run, load);
    return exports;
  };
  const load = async (name) => {
    const isThere = () => document.readyState !== 'loading' || document.getElementById(name)?.nextElementSibling;
    while (!loaded[name] && !isThere()) await new Promise((again) => setTimeout(again, 20));
    return run(name);
  };
  return run;
}
