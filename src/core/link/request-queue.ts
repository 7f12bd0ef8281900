import type { Request } from './request';

/** A read that has waited so many milliseconds goes ahead like a write. */
const PATIENCE = 4000;

/** The requests that wait to be sent: writes first, then reads. */
export class RequestQueue {
  /** Writes, and all that has waited long. */
  private readonly high: Request[] = [];
  private readonly normal: Request[] = [];

  get hasWrites(): boolean {
    return this.high.some(({ write }) => write);
  }

  add(request: Request): void {
    (request.write ? this.high : this.normal).push(request);
  }

  /** What was sent in vain goes out again soon, but a write never behind a later one of the same code. */
  addAgain(requests: readonly Request[]): void {
    for (const request of requests) {
      const isLater = ({ code, write }: Request) => request.write && write && code === request.code;
      const later = this.high.findIndex((other) => isLater(other) && !requests.includes(other));
      this.high.splice(later < 0 ? this.high.length : later, 0, request);
    }
  }

  inOrder(): Request[] {
    const now = Date.now();
    while (this.normal[0] && now - this.normal[0].queuedAt > PATIENCE) this.high.push(this.normal.shift()!);
    return [...this.high, ...this.normal];
  }

  find(matches: (request: Request) => boolean): Request | undefined {
    return this.high.find(matches) ?? this.normal.find(matches);
  }

  remove(request: Request): void {
    remove(this.high, request);
    remove(this.normal, request);
  }

  clear(): void {
    this.high.length = this.normal.length = 0;
  }
}

export function remove(list: Request[], request: Request): void {
  const position = list.indexOf(request);
  if (position >= 0) list.splice(position, 1);
}
