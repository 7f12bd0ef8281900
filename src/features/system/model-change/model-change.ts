import { inject, Injectable, signal } from '@angular/core';
import { defer, type Observable, switchMap, tap, throwError, timeout } from 'rxjs';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import { CURRENT_DEVICE, DEVICE } from '@app/services/current-device';
import { isDeviceBus } from '@core/link/connection-types';
import { NotSavedError } from '@core/link/errors';
import { codeOfParameter } from '@core/model/codes/generic-code-map';
import { CONSTANTS } from '@core/model/constants';
import type { ManagedDevice } from '@core/model/managed-device';
import { validationKeyOf } from '@core/model/validation-key';
import { asModel, modelsFor } from './luminaire-models';

/** A luminaire takes a new serial number only after this one, which stands for none. */
const NO_SERIAL_NUMBER = 0xffffffff;

/** Makes a luminaire another model, which is a part of its serial number. */
@Injectable()
export class ModelChange {
  private readonly device = inject(DEVICE);
  private readonly currentDevice = inject(CURRENT_DEVICE);
  private readonly devices = inject(QuarvManagedDevicesProvider);

  /**
   * The serial number that the luminaire was to get when a change was interrupted. Nobody else knows it, so that nothing but
   * finishing is offered then.
   */
  readonly unfinished = signal(this.findUnfinished());

  /** Messages of the cloud bus are addressed by the serial number: the luminaire would miss the second half. */
  readonly isOffered =
    !!validationKeyOf &&
    isDeviceBus(this.device.socket.getConnectionType()) &&
    (!!this.unfinished() || modelsFor(this.device.serialNumber).length > 0);

  /** Gives the luminaire this serial number. What is known of it is old then: it has to be connected anew. */
  changeLirraKQ7xxxModel(serialNumber: number): Observable<unknown> {
    const code = codeOfParameter(this.device.family, 'SERIALNUMBER');
    const keyCode = codeOfParameter(this.device.family, 'VALIDATIONKEY');
    const key = validationKeyOf?.(serialNumber);
    return defer(() => this.note(serialNumber)).pipe(
      switchMap((isNoted) =>
        isNoted ? this.device.save([{ code, data: NO_SERIAL_NUMBER }]) : throwError(() => new NotSavedError(code)),
      ),
      switchMap(() =>
        this.device.save([
          { code, data: serialNumber },
          { code: keyCode, data: key },
        ]),
      ),
      timeout({ first: CONSTANTS.TIMEOUT_DELAY }),
      tap(() => void this.note()),
    );
  }

  /** The address may belong to another luminaire by now, which keeps its own. */
  private findUnfinished(): number | undefined {
    const { serialNumber: present } = this.device;
    const noted = this.currentDevice.managedDevice?.UnfinishedSerialNumber;
    const isThisOne = !!noted && (present === NO_SERIAL_NUMBER || asModel(present, 0) === asModel(noted, 0));
    return isThisOne ? noted : undefined;
  }

  /** The old serial number goes at once: the next connection would be addressed by it. */
  private note(UnfinishedSerialNumber?: number): Promise<boolean> {
    const changes: Partial<ManagedDevice> = { UnfinishedSerialNumber, SerialNumber: undefined };
    const { managedDevice } = this.currentDevice;
    Object.assign(managedDevice ?? {}, changes);
    this.unfinished.set(UnfinishedSerialNumber);
    return this.devices.updateDevice(managedDevice?.ID, changes);
  }
}
