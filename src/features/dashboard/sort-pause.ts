interface Point {
  x: number;
  y: number;
}

const FAR = 24;

/** After two tiles have changed places: else a finger that rests makes tiles of different sizes do so without end. */
export class SortPause {
  private at?: Point;
  private pointer?: Point;

  /** The board may move on below the finger. */
  constructor(private readonly scrolled: () => number) {}

  moved(pointer: Point): void {
    this.pointer = pointer;
  }

  /** Lasts until the finger is elsewhere on the board. */
  begin(): void {
    this.at = this.onBoard();
  }

  end(): void {
    this.at = undefined;
  }

  readonly isOver = (): boolean => {
    const now = this.onBoard();
    return !this.at || !now || Math.hypot(now.x - this.at.x, now.y - this.at.y) >= FAR;
  };

  private onBoard(): Point | undefined {
    return this.pointer && { x: this.pointer.x, y: this.pointer.y + this.scrolled() };
  }
}
