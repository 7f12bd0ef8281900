import { CONSTANTS } from '@core/model/constants';
import { GENERIC_CODES } from '@core/model/codes/generic-codes';
import { type CodeDataPair, type CodeEnquiry, type CodeSelect, FAILED_READ } from './code-data-pair';
import { type Answer, readRequest, type Request, writeRequest } from './request';
import { remove, RequestQueue } from './request-queue';

/** Milliseconds between two keep-alive reads, and the usual wait for the answers to a message. */
export const SCHEDULER_TIMEOUT = 1000;
/** The wait where devices behind the device take part, and the pause that they get after answering. */
const SLOW_TIMEOUT = 2000;
const SLOW_PAUSE = 10;
/** Longer than any answer takes on a link that still works. */
const LAST_CALL_TIMEOUT = 4000;
/** How long a message that has room left is held back: the device needs a moment between two. */
const HOLDING_TIME = 10;
/** A text is given up so long after its first sending. */
const TEXT_TIMEOUT = 5 * SCHEDULER_TIMEOUT;
/** A single refusal on the device bus may be a disturbed code. */
const REFUSALS_TO_BELIEVE = 3;

const FIRMWARE_VERSION = 0;

/** The link as the scheduler sees it. */
export interface SchedulerLink {
  /** The most codes that one message carries. */
  capacity(): number;
  /** False when the message could not even be sent. */
  send(message: readonly Request[]): boolean;
  /** Whether the code belongs to a device on the controller's bus: those are read one by one. */
  isBusCode(code: number): boolean;
  isSlow(code: number): boolean;
}

/**
 * Puts requests on the link: writes first, several codes in one message where they fit together, one message at a time.
 * What isn't answered is sent again, until it is too old.
 */
export class Scheduler {
  private readonly queue = new RequestQueue();
  /** The requests being collected, then those that await their answers. */
  private message: Request[] = [];
  /** The writes last sent whose answers are still under way, in the order of sending. */
  private owed: Request[] = [];
  private lastCall?: Request;
  /** Milliseconds from a request to its answer, the last time. */
  private lastWait = 0;

  private isStarted = false;
  private isOnline = false;
  private isRunning = false;
  private lastKeepAlive = 0;
  private timer?: ReturnType<typeof setTimeout>;

  constructor(private readonly link: SchedulerLink) {}

  Start(): void {
    this.isStarted = true;
    this.lastKeepAlive = 0;
    this.run();
  }

  /** Keeps every request for the next start. */
  Pause(): void {
    this.isStarted = false;
    this.interrupt();
  }

  /** Drops every request; those who wait for it get no answer. */
  Stop(): void {
    this.Pause();
    this.queue.clear();
  }

  /** Nothing is sent while the link is down. */
  linkChanged(isOnline: boolean): void {
    this.isOnline = isOnline;
    this.interrupt();
    this.owed = [];
    for (const request of this.queue.inOrder()) request.firstSentAt = undefined;
    this.run();
  }

  read(enquiry: CodeEnquiry, answered: (answer: CodeDataPair) => void): void {
    const request = readRequest(enquiry, answered);
    const pending = this.find(({ code, kind, write }) => !write && code === request.code && kind === request.kind);
    if (pending) {
      pending.waiting.push(answered);
      pending.askedAt = request.askedAt;
    } else {
      this.queue.add(request);
    }
    this.run();
  }

  write(select: CodeSelect, answered: (answer: CodeDataPair) => void): void {
    this.queue.add(writeRequest(select, answered));
    this.run();
  }

  received(answer: Answer): void {
    if (answer.kind === 'value') return this.receivedValue(answer.pair);
    const request = this.owed.find(({ code }) => answer.code === undefined || answer.code === code);
    if (!request) return;
    this.owed = this.owed.filter((other) => other !== request);
    this.noteWait(request);
    if (answer.kind === 'accepted') return this.finish(request, { code: request.code });
    if (answer.kind === 'damaged') return;
    request.refusals++;
    const isCertain = answer.code !== undefined || request.refusals >= REFUSALS_TO_BELIEVE;
    if (isCertain) this.finish(request, { code: request.code, data: -1 });
  }

  private receivedValue(pair: CodeDataPair): void {
    const request = this.find(({ code, write, firstSentAt }) => !write && code === pair.code && !!firstSentAt);
    if (!request) return;
    if (request === this.lastCall) this.owed = [];
    this.noteWait(request);
    // A write that was asked for meanwhile makes the value out of date: it is read again afterwards.
    if (this.isBeingWritten(request.code)) this.leave(request, () => this.queue.add(request));
    else this.finish(request, pair);
  }

  private noteWait({ firstSentAt }: Request): void {
    if (firstSentAt) this.lastWait = Date.now() - firstSentAt;
  }

  private run(): void {
    if (this.isStarted && this.isOnline && !this.isRunning) this.collect();
  }

  /** Stops what is going on, to begin anew. */
  private interrupt(): void {
    clearTimeout(this.timer);
    this.isRunning = false;
    this.putBack();
  }

  /** Begins the next message with what waits, and with what is asked for in the same turn. */
  private collect(): void {
    clearTimeout(this.timer);
    this.isRunning = true;
    const message: Request[] = (this.message = []);
    if (this.owed.length && this.queue.hasWrites) return this.callLast();
    this.fill();
    if (!message.length) return this.rest();
    if (this.isFull()) return this.send();
    queueMicrotask(() => {
      if (this.message !== message) return;
      this.fill();
      if (this.isFull()) this.send();
      else this.after(HOLDING_TIME, () => this.send());
    });
  }

  /**
   * A late acknowledgement would pass for that of the next write. Answers come in the order of the requests: that to a
   * read of its own shows that none is under way any more.
   */
  private callLast(): void {
    this.lastCall = readRequest({ code: GENERIC_CODES.CODE_GENERIC_PRODUCTID });
    this.message.push(this.lastCall);
    this.send(LAST_CALL_TIMEOUT);
  }

  /** Nothing to send: now and then a read keeps the link alive. */
  private rest(): void {
    this.isRunning = false;
    this.after(Math.max(0, this.lastKeepAlive + SCHEDULER_TIMEOUT - Date.now()), () => {
      this.lastKeepAlive = Date.now();
      this.queue.add(readRequest({ code: FIRMWARE_VERSION }));
      this.run();
    });
  }

  private fill(): void {
    for (const request of this.queue.inOrder()) {
      // Two writes of a code never share a message: sent again, the first one would undo the second.
      const isRepeated = request.write && this.message.some(({ code }) => code === request.code);
      if (this.isFull() || isRepeated) return;
      if (isTooOld(request)) {
        this.giveUp(request);
      } else if (this.fits(request)) {
        this.queue.take(request);
        this.message.push(request);
      }
    }
  }

  private isFull(): boolean {
    const [first] = this.message;
    if (!first) return false;
    const isAlone = first.kind !== 'number' || (!first.write && this.link.isBusCode(first.code));
    return this.message.length >= (isAlone ? 1 : this.link.capacity());
  }

  private fits(request: Request): boolean {
    const [first] = this.message;
    return (
      !first ||
      (!first.write === !request.write &&
        first.kind === request.kind &&
        this.link.isBusCode(first.code) === this.link.isBusCode(request.code))
    );
  }

  private send(timeout = this.usualTimeout()): void {
    const message = this.message;
    const writes = message.filter(({ write }) => write);
    for (const request of message) request.firstSentAt ??= Date.now();
    this.owed.push(...writes);
    this.awaitAnswers(timeout, Math.max(timeout, Math.min(1.5 * this.lastWait, LAST_CALL_TIMEOUT)));
    if (!this.link.send(message)) {
      this.owed = this.owed.filter((request) => !writes.includes(request));
      return;
    }
    const done = writes.filter(({ write }) => write!.noAck);
    if (done.length) queueMicrotask(() => done.forEach((request) => this.finish(request, { ...request.write })));
  }

  private usualTimeout(): number {
    return this.message.some(({ code }) => this.link.isSlow(code)) ? SLOW_TIMEOUT : SCHEDULER_TIMEOUT;
  }

  /**
   * Longer on a link that has been slow: what is sent again too early would choke it, and the late answer to a write would
   * hold up the next one. But no write waits for a late read.
   */
  private awaitAnswers(timeout: number, longest: number): void {
    this.after(Math.min(timeout, longest), () => {
      const isWrite = !!this.message[0]?.write;
      if (longest > timeout && (isWrite || !this.queue.hasWrites)) return this.awaitAnswers(timeout, longest - timeout);
      this.putBack();
      this.collect();
    });
  }

  /** What was not answered is sent again, but for commands that must not run twice and reads that nobody waits for. */
  private putBack(): void {
    const unanswered = this.message;
    this.message = [];
    const isOver = ({ write, firstSentAt }: Request) => write?.sendOnce && firstSentAt;
    unanswered.filter(isOver).forEach((request) => this.giveUp(request));
    this.queue.addAgain(unanswered.filter((request) => !isOver(request) && (request.write || request.waiting.length)));
  }

  /** Numbers that can't be read stay unanswered: those who wait have their own limit, and tell the user. */
  private giveUp(request: Request): void {
    this.remove(request);
    if (!request.write && request.kind === 'number') return;
    queueMicrotask(() => tell(request, { code: request.code, dataUnsigned: FAILED_READ }));
  }

  private finish(request: Request, answer: CodeDataPair): void {
    this.leave(request, () => tell(request, answer));
  }

  /** After the last answer to a message comes the next one, unless the answer itself has changed the course. */
  private leave(request: Request, next: () => void): void {
    const message = this.message;
    const wasAwaited = message.includes(request);
    this.remove(request);
    next();
    if (!wasAwaited || message.length || this.message !== message) return;
    if (this.link.isSlow(request.code)) this.after(SLOW_PAUSE, () => this.collect());
    else this.collect();
  }

  private after(milliseconds: number, step: () => void): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(step, milliseconds);
  }

  private isBeingWritten(code: number): boolean {
    return !!this.find((request) => !!request.write && request.code === code);
  }

  private find(matches: (request: Request) => boolean): Request | undefined {
    return this.message.find(matches) ?? this.queue.find(matches);
  }

  private remove(request: Request): void {
    remove(this.message, request);
    this.queue.remove(request);
  }
}

/** Texts go out one by one, so that their time counts from the first sending. */
function isTooOld({ kind, firstSentAt, askedAt }: Request): boolean {
  if (kind !== 'number' && firstSentAt) return Date.now() - Math.max(firstSentAt, askedAt) >= TEXT_TIMEOUT;
  return Date.now() - askedAt >= CONSTANTS.TIMEOUT_DELAY;
}

function tell(request: Request, answer: CodeDataPair): void {
  for (const answered of request.waiting.splice(0)) answered(answer);
}
