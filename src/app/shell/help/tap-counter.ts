/** Does something hidden at every so many taps. */
export class TapCounter {
  private taps = 0;

  constructor(
    private readonly needed: number,
    private readonly action: () => void,
  ) {}

  tap(): void {
    if (++this.taps < this.needed) return;
    this.taps = 0;
    this.action();
  }
}
