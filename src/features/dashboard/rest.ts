interface Point {
  x: number;
  y: number;
}

const FAR = 24;

/** Keeps a finger that rests on the board from making tiles of different sizes change places without end. */
export class Rest {
  private at?: Point;
  private pointer?: Point;

  moved(pointer: Point): void {
    this.pointer = pointer;
  }

  /** Two tiles have changed places: the next ones wait until the finger has moved on. */
  begin(): void {
    this.at = this.pointer;
  }

  end(): void {
    this.at = undefined;
  }

  readonly isOver = (): boolean =>
    !this.at || !this.pointer || Math.hypot(this.pointer.x - this.at.x, this.pointer.y - this.at.y) >= FAR;
}
