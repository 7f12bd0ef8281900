import { inject } from '@angular/core';
import { defer, map, type Observable, of, switchMap } from 'rxjs';
import { QuarvManagedDevicesProvider } from '@app/devices/managed-devices.provider';
import type { Resource } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import { textInHalves } from '@app/feature/text-in-halves';
import { CURRENT_DEVICE } from '@app/services/current-device';
import { NotSavedError } from '@core/link/errors';
import type { QuarvDevice } from '@core/model/quarv-device';
import type { Webcam } from '@core/model/webcam';

/** A device's cameras. The app keeps them with the device in its list; the device itself knows none of them. */
export interface Webcams extends Resource {
  readonly webcams: readonly Webcam[];
  /** The camera that the device's own web page shows, `null` where it has no such page. */
  readonly webinterfaceWebcamURL: string | null;
}

/** The cameras of the connected device as they are now; a signal's value. */
export function connectedCameras(): () => readonly Webcam[] {
  const devices = inject(QuarvManagedDevicesProvider);
  const id = inject(CURRENT_DEVICE).managedDevice?.ID;
  return () => (id === undefined ? [] : (devices.getDeviceByID(id)?.WebcamData ?? []));
}

export class DeviceWebcams extends DeviceResources<Webcams> {
  private readonly devices = inject(QuarvManagedDevicesProvider);
  private readonly id = inject(CURRENT_DEVICE).managedDevice?.ID;
  private readonly cameras = connectedCameras();
  /** As the user was shown them. */
  private known: readonly Webcam[] = [];

  constructor(device: QuarvDevice) {
    super(device, {
      empty: { resourceIndex: 0, webcams: [], webinterfaceWebcamURL: null },
      rows: textInHalves<Webcams>('webinterfaceWebcamURL', 64, ['WEBCAM_ADDRESS1', 'WEBCAM_ADDRESS2']),
    });
  }

  override read(one: Listed<Webcams>, extent: Extent, age?: Age): Observable<Webcams> {
    return super.read(one, extent, age).pipe(map((record) => ({ ...record, webcams: (this.known = this.cameras()) })));
  }

  /** The list follows once the device has taken its part. */
  override write(record: Webcams, { webcams, ...ofDevice }: Partial<Webcams>): Observable<true> {
    const stored = defer(() =>
      this.devices.updateDevice(this.id, { WebcamData: merged(this.known, webcams ?? [], this.cameras()) }),
    ).pipe(
      map((isStored) => {
        if (!isStored) throw new NotSavedError();
        return true as const;
      }),
    );
    return super.write(record, ofDevice).pipe(switchMap(() => (webcams ? stored : of(true as const))));
  }
}

/** What the user has made of the cameras, with what has come from another phone meanwhile. */
function merged(known: readonly Webcam[], edited: readonly Webcam[], now: readonly Webcam[]): Webcam[] {
  const sameIn = (cameras: readonly Webcam[], { ID }: Webcam) => cameras.find((camera) => camera.ID === ID);
  const kept = edited.flatMap((camera) => (known.includes(camera) ? (sameIn(now, camera) ?? []) : camera));
  return [...kept, ...now.filter((camera) => !sameIn(known, camera))];
}
