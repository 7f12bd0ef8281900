import { Component, inject, input, type OnInit } from '@angular/core';
import type { Visit } from '@app/navigation/navigation';
import { StartUp } from './start-up';

/** Takes the place of the list while the chosen device is being connected, and lets the splash be seen. */
@Component({ selector: 'app-my-app', template: '' })
export class MyApp implements OnInit {
  /** The device that the user has chosen; without it the default one. */
  readonly device = input<number>();
  /** What opens then in place of the board. */
  readonly pages = input<Visit[]>();
  private readonly startUp = inject(StartUp);

  ngOnInit(): void {
    void this.startUp.run(this.device(), this.pages());
  }
}
