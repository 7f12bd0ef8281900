// With `?phone=android` or `?phone=ios` the page counts as an app on a phone. Loaded before all else, since the app asks at
// once what it runs on.

/** What the app calls of the simulated phone's plug-ins, which the development server has. All others are a browser's. */
const PLUGINS: Record<string, string[]> = {
  CapacitorWifi: ['connect', 'disconnect', 'getAvailableNetworks', 'isEnabled', 'requestPermissions', 'startScan'],
  PushNotifications: ['checkPermissions', 'createChannel', 'register', 'requestPermissions', 'unregister'],
};

/** The answer of a plug-in, or its error, as a phone hands them on. */
async function nativePromise(plugin: string, method: string, options: object = {}): Promise<unknown> {
  const reply = await fetch(`/phone/${plugin}/${method}`, { method: 'POST', body: JSON.stringify(options) });
  const { result, error } = await reply.json();
  if (error) throw Object.assign(new Error(error), { code: error });
  return result;
}

const listeners = new Map<string, [event: string, listener: (event: MessageEvent<string>) => void]>();
let events: EventSource | undefined;

/** `addListener` is the one call that answers more than once. */
async function nativeCallback(
  plugin: string,
  _: string,
  { eventName }: { eventName: string },
  callback: (data: unknown) => void,
): Promise<string> {
  events ??= new EventSource('/phone/events');
  const id = `${listeners.size + 1}`;
  const listener = ({ data }: MessageEvent<string>) => callback(JSON.parse(data));
  listeners.set(id, [`${plugin}.${eventName}`, listener]);
  events.addEventListener(`${plugin}.${eventName}`, listener);
  return id;
}

function removeListener({ callbackId }: { callbackId: string }): Promise<void> {
  const [event, listener] = listeners.get(callbackId)!;
  events?.removeEventListener(event, listener);
  return Promise.resolve();
}

const os = new URLSearchParams(location.search).get('phone');
if (os) {
  const promised = (name: string) => ({ name, rtype: 'promise' });
  const PluginHeaders = Object.entries(PLUGINS).map(([name, methods]) => ({
    name,
    methods: [{ name: 'addListener' }, ...['removeListener', ...methods].map(promised)],
  }));
  Object.assign(globalThis, {
    CapacitorCustomPlatform: { name: os },
    Capacitor: {
      PluginHeaders,
      nativeCallback,
      nativePromise: (plugin: string, method: string, options?: { callbackId: string }) =>
        method === 'removeListener' ? removeListener(options!) : nativePromise(plugin, method, options),
    },
  });
}

export {};
