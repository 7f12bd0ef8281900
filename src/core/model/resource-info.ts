import { map, type Observable, of } from 'rxjs';
import type { QuarvDeviceProvider } from '@core/link/quarv-device-provider';
import { plausibleCount } from './resource-counts';

/** Codes from the first parameter of one bank to that of the next. */
const BANK = 1000;

/**
 * Where the parameters of a repeated resource lie. Those of one resource follow each other in a block, the blocks in a bank.
 */
export class QuarvResourceInfo {
  m_CountInOneBank = 0;
  m_BankCount = 0;
  /** Codes from one resource to the next. */
  m_Blocksize = 0;
  /** The first parameter of the first resource. */
  m_BaseCode = 0;
  /** The device can't tell this layout: what the app knows of it holds. */
  isFixed = false;

  /** Added to the codes of the first resource, gives those of another one, counted from 0. */
  CalcCodeOffset(index: number): number {
    return BANK * Math.floor(index / this.m_CountInOneBank) + this.CalcIndexInBank(index) * this.m_Blocksize;
  }

  /** How many resources there are. */
  CalcResourceCount(): number {
    return plausibleCount(this.m_CountInOneBank * this.m_BankCount);
  }

  /** The bit of a resource in a word that has one for each resource of the bank. */
  CalcIndexInBank(index: number): number {
    return index % this.m_CountInOneBank;
  }

  /**
   * Reads the layout from the device and emits this object. A layout that is refused has no resources, unless it was told
   * before: it doesn't change, and without it a save would leave out the codes that lie by it.
   */
  LoadResourceInfo_Observable(device: QuarvDeviceProvider, firstLayoutCode: number): Observable<this> {
    if (this.isFixed) return of(this);
    return device.EnqueueCodesForEnquiryAsync([{ code: firstLayoutCode + this.m_BaseCode }]).pipe(
      map(([layout]) => {
        const word = layout?.dataUnsigned;
        if (word === undefined) return this;
        this.m_CountInOneBank = word & 255;
        this.m_BankCount = (word >> 8) & 255;
        this.m_Blocksize = (word >> 16) & 255;
        return this;
      }),
    );
  }
}

/** One of a device's resources of a kind. */
export interface ResourceIndex {
  m_ResourceIndex: number;
}
