import { TestBed } from '@angular/core/testing';
import { ApiAuth } from '@core/model/wifi-module';
import { Http, type HttpRequest } from '@platform/http';
import { expect, it, vi } from 'vitest';
import { WifiModuleApi } from './wifi-module-api';

function answering(reply: () => Response) {
  const send = vi.fn<(request: HttpRequest) => Promise<Response>>(async () => reply());
  TestBed.configureTestingModule({ providers: [{ provide: Http, useValue: { send } }] });
  return { api: TestBed.inject(WifiModuleApi), send };
}

it('asks a module to try a network, whose key may hold any sign', async () => {
  const { api, send } = answering(() => Response.json({ sta_ipa_addr: '192.168.1.77' }));
  const fixed = { ipa_addr: '10.0.0.9', ipa_gw: '10.0.0.1', ipa_subnet: '255.0.0.0' };
  expect(await api.test('10.0.0.7', { ssid: 'Küche', passphrase: 'a=b&c d+%9', fixed })).toBe('192.168.1.77');
  const { url, body, headers } = send.mock.calls[0]![0];
  expect([url, headers?.authorization]).toEqual([
    'http://10.0.0.7/api_wifi/v1/wifi_config_test',
    `Basic ${btoa(`admin:${new ApiAuth().authPassphrase}`)}`,
  ]);
  expect(Object.fromEntries(new URLSearchParams(String(body)))).toEqual({
    ...{ sta_ssid: 'Küche', sta_passphrase: 'a=b&c d+%9', dhcp: '0' },
    ...{ sta_ipa_addr: '10.0.0.9', sta_ipa_gw: '10.0.0.1', sta_ipa_subnet: '255.0.0.0' },
  });
});

it.each([{}, { sta_ipa_addr: '' }, { sta_ipa_addr: 'none' }])(
  'takes a test without an address for failed: %j',
  (answer) =>
    expect(
      answering(() => Response.json(answer)).api.test('10.0.0.7', { ssid: 'a', passphrase: '' }),
    ).rejects.toThrow(),
);

it.each([
  [200, true],
  [404, true],
  [401, false],
  [500, 'failed'],
])('tells from status %i whether a module takes a login', async (status, outcome) => {
  const { api } = answering(() => new Response('', { status }));
  expect(await api.login('10.0.0.7', new ApiAuth()).catch(() => 'failed')).toBe(outcome);
});
