import type { Signal } from '@angular/core';
import type { Situation, TourStep } from './steps/step';

export interface ShownStep {
  readonly index: number;
  /** Absent for the window as a whole. */
  readonly element: HTMLElement | undefined;
}

/** What the box with the texts needs of the tour. */
export interface RunningTour {
  readonly steps: readonly TourStep[];
  readonly situation: Signal<Situation>;
  /** A new one also after each layout. */
  readonly shown: Signal<ShownStep | undefined>;
  proceed(delta: number): Promise<void>;
  stop(): void;
}
