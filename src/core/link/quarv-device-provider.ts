import type { BehaviorSubject, Observable } from 'rxjs';
import * as lookups from '@core/model/codes/lookups';
import type { Family } from '@core/model/family';
import type { CodeDataPair, CodeEnquiry, CodeSelect } from './code-data-pair';
import { isMyQuarvConnectionType } from './connection-types';
import type { DeviceServices } from './device-services';
import { ConvertmyQuarvPropsWordToStruct } from './myquarv-props';

/** What the device object takes from a device's entry in the user's list. */
export interface DeviceRecord {
  ConnectionType?: number;
  Host?: string;
  Port?: number | string;
  MyQuarvID?: number;
  SerialNumber?: number;
  pushNotificationsParas?: { lastSyncTimestamp?: number };
}

/**
 * The highest age in milliseconds at which a value that was read before answers in place of the device; true stands for
 * 500 ms, false for 15 minutes.
 */
export type MaxAge = boolean | number;

/** The connected device: every read and write of a code goes through it. Each family derives its own class. */
export abstract class QuarvDeviceProvider {
  abstract readonly family: Family;

  productId?: number;
  firmwareVersion?: number;
  /** That of the firmware catalogue; 0 when it has none. */
  latestFirmwareVersion = 0;
  wifiFirmwareVersion?: number;
  m_myQuarvID: number;
  m_serialNumber: number;
  m_myQuarv_Props = ConvertmyQuarvPropsWordToStruct(0);
  /** The user may write to this device. */
  m_ReadWrite = false;

  /** 1 while the device is heard, 0 when the link is silent. */
  abstract readonly connectionStatus$: BehaviorSubject<number>;

  constructor(
    record: DeviceRecord,
    protected readonly services: DeviceServices,
  ) {
    this.m_myQuarvID = record.MyQuarvID ?? 0;
    this.m_serialNumber = record.SerialNumber ?? 0;
  }

  abstract getConnectionType(): number;

  /**
   * Reads codes when subscribed, and answers once, in the order asked. A code that the device doesn't have gives an empty
   * pair. Has no time limit.
   */
  abstract EnqueueCodesForEnquiryAsync(codes: CodeEnquiry[], maxAge?: MaxAge): Observable<CodeDataPair[]>;

  /** Writes codes when subscribed, and answers once, when every write has been acknowledged or refused. Has no time limit. */
  abstract EnqueueCodesForSelectAsync(codes: CodeSelect[]): Observable<CodeDataPair[]>;

  /** Ends the link and every open request: they complete without an answer. */
  abstract destroy(): void;

  /** Only a device reached through the cloud relay can be closed to the user's changes. */
  isWritable(): boolean {
    return !isMyQuarvConnectionType(this.getConnectionType()) || (this.m_myQuarv_Props.ReadWrite && this.m_ReadWrite);
  }

  /** The model's part of the serial number. */
  GetDevicenumber(): number {
    return Math.trunc(this.m_serialNumber / 1000) % 1000;
  }

  /** The family's code of a parameter, plus the offset of a resource; -1 when it has none. */
  GetDeviceDependentCode(genericCode: number, offset = 0): number {
    return lookups.GetDeviceDependentCode(this.family, genericCode, offset);
  }
}
