import { inject, Injectable, signal } from '@angular/core';
import { all, type Resource } from '@app/feature/bound-rows';
import type { DeviceResources } from '@app/feature/device-resources';
import { changedFields, isEqual } from '@app/forms/changed-fields';
import { DEVICE } from '@app/services/current-device';
import { DEVICE_DEFS } from '@core/model/codes/device-defs';
import { knowsBusLightbar } from '@core/model/device-abilities';
import { lightbarOf, type LirraLightbarPara } from '@features/lightbar/lightbar.provider';
import { type OneToTenVInterfacePara, oneToTenVInterfacesOf } from '@features/one-to-ten-v/one-to-ten-v.provider';
import { concat, defer, forkJoin, last, map, type Observable, of, switchMap, tap } from 'rxjs';
import { LAMP_TYPES, lightbarTypeOf } from './lamp-models';
import { isLightbar, type Lamp, type LampSource, type Outputs } from './lamp-project';

const { AOF_ILLUMINATION, AOF_NOTUSED } = DEVICE_DEFS;
/** From here on a colour of a lightbar follows a variable channel. */
const VARIABLE = 128;

/** Which channels of a controller lead to its lightbars and 1-10V interfaces. What is written can be undone. */
@Injectable()
export class ChannelAssignment {
  private readonly device = inject(DEVICE);
  private readonly interfaces = oneToTenVInterfacesOf(this.device);
  private readonly lightbars = [lightbarOf(this.device, false), lightbarOf(this.device, true)] as const;

  /** As the device had them at first: the lightbar on the controller and the one on its bus, and the interfaces. */
  private readonly asRead = signal<{
    readonly lightbars: readonly LirraLightbarPara[];
    readonly interfaces: readonly OneToTenVInterfacePara[];
  }>({ lightbars: [], interfaces: [] });
  /** Each takes back one write. */
  private readonly undos: (() => Observable<true>)[] = [];

  get isChanged(): boolean {
    return this.undos.length > 0;
  }

  readAssignements(): Observable<unknown> {
    const { lightbars, interfaces } = this;
    const [onController, onBus] = lightbars;
    const bars = knowsBusLightbar(this.device) ? [onController, onBus] : [onController];
    return forkJoin([
      all(bars.map((bar) => bar.read({ resourceIndex: 0 }, 'all', 'now'))),
      interfaces
        .installed()
        .pipe(switchMap((installed) => all(installed.map((one) => interfaces.read(one, ['selectedFunction'], 'now'))))),
    ]).pipe(tap(([lightbars, interfaces]) => this.asRead.set({ lightbars, interfaces })));
  }

  /** What the lamp can be connected to. */
  outputsFor({ type, isOnBus }: Lamp): Outputs {
    const { lightbars, interfaces } = this.asRead();
    const lightbar = lightbars[isOnBus ? 1 : 0];
    return {
      channelsCount: this.device.illuminationCount,
      interfacesCount: interfaces.length,
      channelOf(output) {
        if (isLightbar(type)) {
          const channel = lightbar?.[`assignment${output}`] ?? VARIABLE;
          return channel < VARIABLE ? channel : -1;
        }
        const { selectedFunction, selectedSubFunction = -1 } = interfaces[output] ?? {};
        return selectedFunction === AOF_ILLUMINATION ? selectedSubFunction : -1;
      },
      isFree: (output) => [AOF_ILLUMINATION, AOF_NOTUSED].some((free) => free === interfaces[output]?.selectedFunction),
    };
  }

  /** Lets the chosen channels drive the lamp. Luminaires and lamps that aren't told by their interfaces need nothing. */
  saveAssignment({ type, parts, isOnBus }: Lamp, sources: readonly LampSource[]): Observable<unknown> {
    const assigned = sources.filter((source) => source.AssignedIlluminationChannel >= 0);
    if (isLightbar(type)) {
      const channels = assigned.map((source) => [`assignment${source.output}`, source.AssignedIlluminationChannel]);
      const lirraLightbarType = lightbarTypeOf(parts.map(({ model }) => model));
      return this.change(this.lightbars[isOnBus ? 1 : 0], 0, { lirraLightbarType, ...Object.fromEntries(channels) });
    }
    if (type !== LAMP_TYPES.ONETOTENV || parts.some(({ model }) => model >= 0)) return of(true);
    const writes = assigned.map((source) =>
      this.change(this.interfaces, source.output, {
        selectedFunction: AOF_ILLUMINATION,
        selectedSubFunction: source.AssignedIlluminationChannel,
      }),
    );
    return concat(of(true), ...writes).pipe(last());
  }

  /** Gives back what each write has changed, and nothing that others have changed since. */
  rollbackAssignment(): Observable<unknown> {
    return defer(() => concat(of(true), ...this.undos.toReversed().map((undo) => undo()))).pipe(
      last(),
      tap(() => (this.undos.length = 0)),
    );
  }

  /** Writes what the device doesn't have yet. */
  private change<R extends Resource>(
    resources: DeviceResources<R>,
    resourceIndex: number,
    wanted: Partial<R>,
  ): Observable<unknown> {
    return resources.read({ resourceIndex } as R, Object.keys(wanted), 'now').pipe(
      switchMap((before) => {
        const changes = changedFields(before, { ...before, ...wanted });
        const fields = Object.keys(changes) as (keyof R & string)[];
        if (!fields.length) return of(true);
        const old = Object.fromEntries(fields.map((field) => [field, before[field]])) as Partial<R>;
        const undo = (now: R) => (isEqual({ ...now, ...changes }, now) ? resources.write(now, old) : of<true>(true));
        // Also when the answer is lost: the device may have taken it.
        this.undos.push(() => resources.read({ resourceIndex } as R, fields, 'now').pipe(switchMap(undo)));
        return resources.write(before, changes);
      }),
      map(() => true),
    );
  }
}
