import { page } from '@app/navigation/page';
import { ErrorPage as PageAfterError } from '../errors/error-page';
import { MyApp } from './my-app';

/** Connects a device, and gives way to its first page or the device list. */
export const StartPage = page('start', async () => MyApp);

/** Comes with the app's first file: it opens when nothing can be loaded any more. */
export const ErrorPage = page('page-error', async () => PageAfterError);
