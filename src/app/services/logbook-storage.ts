/*
 * Sends each call to one shared worker and waits for the reply on a channel of its own; where
 * workers don't exist, the inherited methods do the same work in the page.
 */
import { inject, Injectable } from '@angular/core';
import { buffersOf, NO_READINGS, type Period, type Readings } from '@core/model/logbook-readings';
import { RecordStore } from '@platform/record-store';
import { StoredReadings, type StoredSource } from './stored-readings';

/** Has a worker read, join and store the entries of logbooks: for months of them the page would stand still. */
@Injectable({ providedIn: 'root' })
export class LogbookStorage extends StoredReadings {
  /**
   * Made by the first call and kept for later ones, until an error clears it and the next call
   * makes another.
   */
  private worker?: Worker;

  constructor() {
    super(inject(RecordStore));
  }

  override getData(source: StoredSource, period: Period): Promise<Readings> {
    // Falls back only when there is no worker at all; a call that fails in the worker rejects and
    // isn't repeated here.
    return this.byWorker(['getData', source, period]) ?? super.getData(source, period);
  }

  /** The answer is used up. */
  override updateData(source: StoredSource, period: Period, answer: Readings, requested: number): Promise<Readings> {
    // The answer goes in twice: as an argument, and as the owner of buffers that are moved instead
    // of copied. The page can't read them afterwards.
    return (
      this.byWorker(['updateData', source, period, answer, requested], answer) ??
      super.updateData(source, period, answer, requested)
    );
  }

  /** Nothing where there are no workers. */
  private byWorker(call: StorageCall, handedOver = NO_READINGS): Promise<Readings> | undefined {
    if (typeof Worker === 'undefined') return undefined;
    const worker = (this.worker ??= new Worker(new URL('./logbook-storage.worker', import.meta.url), {
      type: 'module',
    }));
    // A channel for each call keeps the replies of simultaneous calls apart.
    const { port1: answer, port2 } = new MessageChannel();
    worker.postMessage(call, [port2, ...buffersOf(handedOver)]);
    return new Promise((resolve, reject) => {
      // An error event doesn't tell which call it belongs to, so all that still wait reject.
      const fail = () => {
        this.worker = undefined;
        reject(new Error('logbook storage'));
      };
      worker.addEventListener('error', fail);
      answer.onmessage = ({ data }: MessageEvent<Readings | undefined>) => {
        // The worker outlives the call, so listeners would pile up on it.
        worker.removeEventListener('error', fail);
        answer.close();
        // A reply without readings counts as a failure.
        if (data) resolve(data);
        else reject(new Error('logbook storage'));
      };
    });
  }
}

/** A method with what it takes. */
export type StorageCall =
  ['getData', ...Parameters<StoredReadings['getData']>] | ['updateData', ...Parameters<StoredReadings['updateData']>];
