import { Family } from '@core/model/family';
import { Http, type HttpRequest } from '@platform/http';
import type { Faults } from '@simulator/device-types';
import { identify } from '@simulator/identity';
import { Memory } from '@simulator/memory';
import { WifiModule } from '@simulator/wifi-module';

/** Milliseconds that a module is away when it starts again. */
const RESTART = 5000;

/** The Wi-Fi module of a simulated controller in the same process, reached by the app's requests, for tests on fake time. */
export function moduleBeside() {
  let backAt = 0;
  const device = new Memory(Family.Medrix4, () => (backAt = Date.now() + RESTART));
  identify(device, {
    ...{ productId: 23, firmwareVersion: 753, wifiFirmwareVersion: 7613 },
    ...{ cloudId: 7, serialNumber: 12185001 },
  });
  const faults = { silent: false, wifiModule: {} } as Faults;
  const module = new WifiModule(device, faults);

  const send = async ({ url, method = 'GET', headers = {}, body, limit }: HttpRequest): Promise<Response> => {
    const late = new Promise<never>((_, fail) => setTimeout(() => fail(new Error('late')), limit));
    const path = new URL(url).pathname.replace(/^\/(api_wifi\/v1\/)?/, '');
    const isAway = Date.now() < backAt;
    const asked = { method, headers, body: Buffer.from(await textOf(body), 'latin1') };
    const reply = await Promise.race([isAway ? late : module.answer(path, asked), late]);
    if (reply === undefined) return late;
    return typeof reply === 'number' ? new Response(null, { status: reply }) : new Response(String(reply));
  };
  return { device, faults, http: { provide: Http, useValue: { send } } };
}

/** A form as it travels. */
async function textOf(body: HttpRequest['body']): Promise<string> {
  if (!(body instanceof FormData)) return '';
  const parts = [...body].map(async ([name, value]) =>
    typeof value === 'string'
      ? `name="${name}"\r\n\r\n${value}`
      : `name="${name}"; filename="${value.name}"\r\n\r\n${Buffer.from(await value.arrayBuffer()).toString('latin1')}`,
  );
  return `${(await Promise.all(parts)).join('\r\n--\r\n')}\r\n--`;
}
