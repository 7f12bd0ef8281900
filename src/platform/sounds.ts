import { Injectable } from '@angular/core';

/** Hertz of a fifth that rises, and the seconds that each of its notes lasts. */
const NOTES = [659, 988];
const LENGTH = 0.35;

/** Tells by a sound what people wait for while they look elsewhere. */
@Injectable({ providedIn: 'root' })
export class Sounds {
  private context?: AudioContext;

  /** To be called while a tap is handled: only then may a web page begin to sound. */
  prepare(): void {
    this.context ??= new AudioContext();
    void this.context.resume();
  }

  actionFinished(): void {
    const context = this.context;
    if (!context) return;
    NOTES.forEach((pitch, i) => {
      const start = context.currentTime + (i * LENGTH) / 2;
      const [note, volume] = [new OscillatorNode(context, { frequency: pitch }), new GainNode(context)];
      // Neither begins nor ends with a click.
      volume.gain.setValueAtTime(0, start);
      volume.gain.linearRampToValueAtTime(0.3, start + 0.02);
      volume.gain.linearRampToValueAtTime(0, start + LENGTH);
      note.connect(volume).connect(context.destination);
      note.start(start);
      note.stop(start + LENGTH);
    });
  }
}
