import { map, type Observable, of } from 'rxjs';
import type { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { plausibleCount } from './resource-counts';

/** Codes from the first parameter of one bank to that of the next. */
const BANK = 1000;

/**
 * Where the parameters of a repeated resource lie. Those of one resource follow each other in a block, the blocks in a bank.
 */
export class QuarvResourceInfo {
  countInOneBank = 0;
  bankCount = 0;
  /** Codes from one resource to the next. */
  blocksize = 0;
  /** The first parameter of the first resource. */
  baseCode = 0;
  /** The device can't tell this layout: what the app knows of it holds. */
  isFixed = false;

  /** Added to the codes of the first resource, gives those of another one, counted from 0. */
  calcCodeOffset(index: number): number {
    return BANK * Math.floor(index / this.countInOneBank) + this.calcIndexInBank(index) * this.blocksize;
  }

  /** How many resources there are. */
  calcResourceCount(): number {
    return plausibleCount(this.countInOneBank * this.bankCount);
  }

  /** The bit of a resource in a word that has one for each resource of the bank. */
  calcIndexInBank(index: number): number {
    return index % this.countInOneBank;
  }

  /**
   * Reads the layout from the device and emits this object. A layout that is refused has no resources, unless it was told
   * before: it doesn't change, and without it a save would leave out the codes that lie by it.
   */
  loadResourceInfo(device: QuarvDeviceProvider, firstLayoutCode: number): Observable<this> {
    if (this.isFixed) return of(this);
    return device.enqueueCodesForEnquiryAsync([{ code: firstLayoutCode + this.baseCode }]).pipe(
      map(([layout]) => {
        const word = layout?.dataUnsigned;
        if (word === undefined) return this;
        this.countInOneBank = word & 255;
        this.bankCount = (word >> 8) & 255;
        this.blocksize = (word >> 16) & 255;
        return this;
      }),
    );
  }
}
