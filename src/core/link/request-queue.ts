import type { Request } from './request';

/** A read that has waited so many milliseconds is urgent. */
const PATIENCE = 4000;

/** The requests that wait to be sent: writes first, then reads. Urgent reads take turns with the writes, so that neither waits long. */
export class RequestQueue {
  private readonly writes: Request[] = [];
  /** What has waited long, or was sent in vain. */
  private readonly urgent: Request[] = [];
  private readonly normal: Request[] = [];
  private wasWrite = false;

  get hasWrites(): boolean {
    return this.writes.length > 0;
  }

  add(request: Request): void {
    (request.write ? this.writes : this.normal).push(request);
  }

  /** What was sent in vain goes out again soon, but a write never behind a later one of the same code. */
  addAgain(requests: readonly Request[]): void {
    for (const request of requests) {
      if (!request.write) {
        this.urgent.push(request);
        continue;
      }
      const later = this.writes.findIndex((other) => other.code === request.code && !requests.includes(other));
      this.writes.splice(later < 0 ? this.writes.length : later, 0, request);
    }
  }

  inOrder(): Request[] {
    const now = Date.now();
    while (this.normal[0] && now - this.normal[0].queuedAt > PATIENCE) this.urgent.push(this.normal.shift()!);
    const first = this.wasWrite ? [...this.urgent, ...this.writes] : [...this.writes, ...this.urgent];
    return [...first, ...this.normal];
  }

  /** Takes a request out to send it. */
  take(request: Request): void {
    this.wasWrite = !!request.write;
    this.remove(request);
  }

  find(matches: (request: Request) => boolean): Request | undefined {
    return this.writes.find(matches) ?? this.urgent.find(matches) ?? this.normal.find(matches);
  }

  remove(request: Request): void {
    for (const list of [this.writes, this.urgent, this.normal]) remove(list, request);
  }

  clear(): void {
    this.writes.length = this.urgent.length = this.normal.length = 0;
  }
}

export function remove(list: Request[], request: Request): void {
  const position = list.indexOf(request);
  if (position >= 0) list.splice(position, 1);
}
