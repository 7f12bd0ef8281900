/*
 * Runs CameraRequests with real fetches against a simulated camera server, and judges by the
 * server's log which logins were sent and how they were answered. The log is shared and emptied
 * before each test, while the remembered logins belong to the instance that a test gets from
 * requests().
 */
import { TestBed } from '@angular/core/testing';
import { type Webcam, WebcamAuthenticationMethod as Login } from '@core/model/webcam';
import { Http, type HttpRequest } from '@platform/http';
import { Cameras } from '@simulator/cameras';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { CameraError, CameraRequests, loginApart } from './camera-requests';

const cameras = new Cameras();
beforeAll(() => cameras.start());
afterAll(() => cameras.stop());
beforeEach(() => void cameras.log.splice(0));

/**
 * The stored method only says that there is a login; the camera's challenge decides the scheme, so
 * Digest is expected below.
 */
const camera: Webcam = { ID: 'one', AuthenticationMethod: Login.HTTPBasic, User: 'anna', Password: 'Reef2025' };
const address = (path: string) => `http://127.0.0.1:${cameras.port}/${path}`;
const asked = () => cameras.log.map(({ login = 'nothing', status }) => `${login.split(' ')[0]} ${status}`);

/** As an installed app has it. */
const http: Partial<Http> = {
  canStream: true,
  open: ({ url, headers }: HttpRequest, signal) => fetch(url, { headers, signal }),
};
const requests = () => {
  TestBed.configureTestingModule({ providers: [{ provide: Http, useValue: http }] });
  return TestBed.inject(CameraRequests);
};
const load = (from: CameraRequests, path: string, who = camera) =>
  from.load(who, address(path), 1e6, new AbortController().signal);

// The first picture takes two requests and the next 19 one each, which makes 20 times "Digest
// 200". The 21st meets a 401, so the kept login is dropped and a new one made from that reply; the
// 22nd uses it.
it('asks once a picture, keeps the login until it has run out, and never tells the password to who can do without', async () => {
  const app = requests();
  for (let i = 0; i < 22; i++) expect((await load(app, 'both/snap.jpg?res=hi')).type).toBe('image/jpeg');
  const pictures = Array<string>(20).fill('Digest 200');
  expect(asked()).toEqual(['nothing 401', ...pictures, 'Digest 401', 'Digest 200', 'Digest 200']);
});

// The wrong password is part of the key under which logins are kept, so the second load starts
// without one.
it('tells a password aloud only where nothing else is offered, and gives up once it is refused', async () => {
  const app = requests();
  await load(app, 'basic/snap.jpg');
  expect(asked()).toEqual(['nothing 401', 'Basic 200']);
  cameras.log.splice(0);
  await expect(load(app, 'both/snap.jpg', { ...camera, Password: 'wrong' })).rejects.toThrow(CameraError);
  expect(asked()).toEqual(['nothing 401', 'Digest 401']);
});

it('sends a command once, whatever the camera has to say to it', async () => {
  const app = requests();
  await app.run(camera, address('open/ptz?move=left'));
  await expect(app.run(camera, address('open/nowhere'))).rejects.toThrow('404');
  await app.run({ ...camera, AuthenticationMethod: Login.None }, address('open/ptz?move=right'));
  expect(asked()).toEqual(['nothing 204', 'nothing 404', 'nothing 204']);
});

// Each part is decoded by itself: "a%40b" becomes "a@b", the malformed "w%" stays, and later
// colons belong to the password.
it('takes the login out of an address that holds one', async () => {
  const { User, Password, ...plain } = camera;
  const url = address('both/snap.jpg').replace('//', `//${User}:${Password}@`);
  await requests().takeSnapshot({ ...plain, AuthenticationMethod: Login.URL }, url);
  expect(asked()).toEqual(['nothing 401', 'Digest 200']);
  expect(loginApart(plain, 'http://a%40b:p:w%@c/')).toMatchObject([{ User: 'a@b', Password: 'p:w%' }, 'http://c/']);
});

// The kind of error matters: isForBrowser lets the browser try after a RangeError.
it('takes no more than it was told to', async () => {
  const app = requests();
  await expect(app.load(camera, address('open/snap.jpg'), 1000, new AbortController().signal)).rejects.toThrow(
    RangeError,
  );
});
