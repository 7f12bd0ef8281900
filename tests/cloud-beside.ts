import type { Provider } from '@angular/core';
import { Http, type HttpRequest } from '@platform/http';
import type { Cloud } from '@simulator/cloud';

/** Lets the app's requests reach a simulated cloud in the same process, so that a test can run on fake time. */
export const cloudBeside = (cloud: Cloud): Provider => ({
  provide: Http,
  useValue: {
    send: async ({ body, limit }: HttpRequest) => {
      const late = new Promise<never>((_, fail) => setTimeout(() => fail(new Error('late')), limit));
      const { http, json } = await Promise.race([cloud.reply(body as string), late]);
      return new Response(json ?? null, { status: http });
    },
  },
});
