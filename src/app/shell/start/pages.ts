import { page } from '@app/navigation/page';
import { ErrorPage as PageAfterError } from '../errors/error-page';
import { MyApp } from './my-app';

// These come with the app's first file: every start needs the one, and the other opens when nothing can be loaded any more.

/** Connects a device, and gives way to its first page or the device list. */
export const StartPage = page('start', async () => MyApp);

export const ErrorPage = page('page-error', async () => PageAfterError);
