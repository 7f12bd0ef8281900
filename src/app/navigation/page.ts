import type { InputSignalWithTransform, Type } from '@angular/core';
import type { Loadable, Texts } from '@app/services/loader';

/** A screen that can be opened: how its class is loaded, and what is asked before it is entered. */
export interface Page<C = unknown> extends Loadable<Type<C>> {
  readonly name: string;
  /** It belongs to the connected device, which all that it holds finds as `DEVICE`. Without one it isn't opened. */
  readonly needsDevice: boolean;
  /** May inject what it asks. */
  readonly mayEnter?: () => boolean | Promise<boolean>;
}

/* eslint-disable @typescript-eslint/no-explicit-any */
/** The inputs of a screen's class. */
export type Inputs<C> = {
  [K in keyof C as C[K] extends InputSignalWithTransform<any, any> ? K : never]?: C[K] extends InputSignalWithTransform<
    any,
    infer Value
  >
    ? Value
    : never;
};
/* eslint-enable */

/** What a screen answers to its opener: the type of its member `declare readonly result?: …`. */
export type Result<C> = C extends { readonly result?: infer Value } ? Value | undefined : unknown;

const pages = new Map<string, Page>();

/** Names a screen of the app itself. */
export const page = pagesWith();

/** Names the screens of a feature, which keeps them in its file `pages.ts`, and says which texts are loaded with them. */
export function pagesWith(texts?: Texts, needsDevice = !!texts) {
  return <C>(name: string, load: Page<C>['load'], mayEnter?: Page['mayEnter']): Page<C> => {
    const page = { name, load, texts, needsDevice, mayEnter };
    pages.set(name, page);
    return page;
  };
}

export const pageNamed = (name: string): Page | undefined => pages.get(name);
