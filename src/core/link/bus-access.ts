import { isProven, questionFor } from './exchange';
import { type Outcome, readRequest, type Request, writeRequest } from './request';

/** After so many times the device counts as one that takes no second message before it has answered the first. */
const PATIENCE = 3;
/** Milliseconds in which a device on the bus has taken what reaches it. */
const LONGEST_TAKING = 10_000;

interface BusLink {
  capacity(): number;
  /** The code that holds which device on the bus is selected. */
  selectionCode(): number;
}

/** Asks the devices on the bus. The device passes on what is meant for the selected one, and every phone may select another. */
export class BusAccess {
  /** Whether the device answers requests that go out together; not known at first. */
  private takesSeveral?: boolean;
  /** How often it has answered only the first of them. */
  private onlyFirst = 0;

  constructor(
    private readonly link: BusLink,
    private readonly send: (requests: readonly Request[]) => Promise<ReadonlyMap<Request, Outcome>>,
  ) {}

  async ask(request: Request): Promise<Outcome> {
    const outcome = await this.selectAndAsk(request);
    if (outcome || !request.write || request.write.command) return outcome;
    // It may have been taken without a word.
    const held = await this.selectAndAsk(questionFor(request));
    if (typeof held !== 'object') return undefined;
    if (isProven(request, held)) return 'taken';
    // It answers, and still has another value. Asked once more, that is as good as a refusal.
    return Date.now() - (request.triedAt ?? Infinity) >= LONGEST_TAKING ? 'refused' : undefined;
  }

  selectionOf({ busDevice }: Request): Request {
    return writeRequest({ code: this.link.selectionCode(), data: busDevice });
  }

  /** What was asked counts only if the selection still stands right after it. */
  private async selectAndAsk(asked: Request): Promise<Outcome> {
    // A late answer to an earlier try may be that of another device.
    const request = { ...asked, ended: undefined, firstSentAt: undefined };
    const selection = this.selectionOf(request);
    // Nobody can come between what travels in one message.
    const isOneMessage = request.write && request.kind === 'number' && this.link.capacity() > 1;
    if (isOneMessage) return (await this.send([selection, request])).get(request);

    // Nor between what is sent together. But the selection alone may be lost: a write has to know that it stood before.
    if (request.write) {
      const first = this.selectionOf(request);
      const selected = (await this.send([first])).get(first);
      if (selected !== 'taken' && selected !== 'proven') return selected ?? 'damaged';
    }
    const check = readRequest({ code: selection.code });
    const outcomes = await this.sendTogether([selection, request, check]);
    const [selected, outcome, found] = [selection, request, check].map((one) => outcomes.get(one));
    if (outcome) this.takesSeveral ??= true;
    else if (selected === 'taken' && !found && ++this.onlyFirst === PATIENCE) this.takesSeveral ??= false;
    if (selected === 'refused') return 'refused';
    if (!outcome || !found) return undefined;
    // A device that doesn't tell what is selected has to be trusted.
    const isSelected = found === 'refused' || (typeof found === 'object' && found.data === request.busDevice);
    return isSelected ? outcome : 'disturbed';
  }

  private async sendTogether(requests: readonly Request[]): Promise<ReadonlyMap<Request, Outcome>> {
    if (this.takesSeveral !== false) return this.send(requests);
    const outcomes: [Request, Outcome][] = [];
    for (const request of requests) outcomes.push(...(await this.send([request])));
    return new Map(outcomes);
  }
}
