/*
 * Reads and writes the display's settings as one record, although they are spread over several
 * resources. Lamps, sensors and pumps each carry their own bit for being shown, while the other
 * items share the display's masks. Reading joins both into lists, limited to what is offered;
 * writing splits them again and touches only the items that changed. Since others may change the
 * masks too, they are read anew before they are written.
 */
import { all } from '@app/feature/bound-rows';
import { type Age, DeviceResources, type Extent, type Listed } from '@app/feature/device-resources';
import type { QuarvDevice } from '@core/model/quarv-device';
import { forkJoin, map, type Observable, of, switchMap } from 'rxjs';
import { DISPLAY, type DisplayParas, type Offered, SHOWN_ITEMS } from './display-codes';

/** In the order in which people choose them, and without what they can't choose. */
const othersIn = ({ miscList = [] }: Offered, isShown: (item: number) => boolean): readonly number[] =>
  miscList.map(({ value }) => value).filter(isShown);

/**
 * Results are matched to their kinds by position in this list, so both must come from the same
 * order.
 */
const KINDS = Object.keys(SHOWN_ITEMS) as (keyof typeof SHOWN_ITEMS)[];

/** The display of a controller. What it shows stands partly in the channels, sensors and pumps themselves. */
export class ControllerDisplay extends DeviceResources<DisplayParas> {
  constructor(
    device: QuarvDevice,
    private readonly offered: Observable<Offered>,
  ) {
    super(device, DISPLAY);
  }

  /**
   * What is offered must be known first, since it tells which items to ask for their bit. The
   * record is read alongside, and its lists for the three kinds are then replaced by those
   * gathered here. Bits of other items that aren't offered drop out of miscList.
   */
  override read(one: Listed<DisplayParas>, extent: Extent, age?: Age): Observable<DisplayParas> {
    const shown = this.offered.pipe(
      switchMap((offered) =>
        forkJoin({
          offered: [offered],
          shown: all(KINDS.map((kind) => this.readShown(kind, offered, age))),
        }),
      ),
    );
    return forkJoin([super.read(one, extent, age), shown]).pipe(
      map(([display, { offered, shown }]) => ({
        ...display,
        offered,
        ...Object.fromEntries(KINDS.map((kind, i) => [kind, shown[i]!])),
        miscList: display.miscList && othersIn(offered, (item) => display.miscList!.includes(item)),
      })),
    );
  }

  /**
   * A kind missing from the changes counts as unchanged and yields no edits. The display's own
   * settings are written first; the edits of the single items are subscribed to only after that.
   */
  override write(display: DisplayParas, changes: Partial<DisplayParas>): Observable<true> {
    const edits = KINDS.flatMap((kind) => {
      const before = display[kind] ?? [];
      return this.changedItems(kind, before, changes[kind] ?? before);
    });
    return this.withOthersOf(display, changes).pipe(
      switchMap((saved) => super.write(display, saved)),
      switchMap(() => all(edits)),
      map(() => true as const),
    );
  }

  /** The other items share two words: those that the user leaves alone stay as another phone may have set them meanwhile. */
  private withOthersOf(display: DisplayParas, changes: Partial<DisplayParas>): Observable<Partial<DisplayParas>> {
    const [before, after] = [display.miscList, changes.miscList];
    if (!before || !after) return of(changes);
    // Reads through the base class, as this class's own read would also fetch every lamp, sensor
    // and pump.
    return super.read({ resourceIndex: 0 }, ['miscList'], 'now').pipe(
      map(({ miscList }) => {
        const now = miscList ?? before;
        // An item that the user left alone follows the device, one that the user switched follows
        // the user. With [4, 24] before, [4] after and [4, 16, 24] on the device now, 4 and 16
        // stay and 24 goes.
        const isShown = (item: number) => (before.includes(item) === after.includes(item) ? now : after).includes(item);
        return { ...changes, miscList: othersIn(display.offered, isShown) };
      }),
    );
  }

  /**
   * Null means that the kind isn't offered, an empty list that it is offered but nothing of it is
   * shown.
   */
  private readShown(kind: keyof typeof SHOWN_ITEMS, offered: Offered, age?: Age): Observable<readonly number[] | null> {
    const items = new DeviceResources(this.device, SHOWN_ITEMS[kind]);
    const choices = offered[kind];
    return all((choices ?? []).map(({ value }) => items.read({ resourceIndex: value }, 'all', age))).pipe(
      map((read) => (choices ? read.filter(({ isShown }) => isShown).map(({ resourceIndex }) => resourceIndex) : null)),
    );
  }

  /** Only those whose state has changed are written. */
  private changedItems(kind: keyof typeof SHOWN_ITEMS, before: readonly number[], after: readonly number[]) {
    const items = new DeviceResources(this.device, SHOWN_ITEMS[kind]);
    // From [0, 5] to [5, 7] this leaves 0, which is to be hidden, and 7, which is to be shown; 5
    // is in both and is skipped.
    return [...new Set([...before, ...after])]
      .filter((index) => before.includes(index) !== after.includes(index))
      .map((resourceIndex) => {
        const isShown = after.includes(resourceIndex);
        // Only items that change come this far, so the former state is the opposite of the new
        // one.
        return items.write({ resourceIndex, isShown: !isShown }, { isShown });
      });
  }
}
