import type { Signal } from '@angular/core';
import type { IDataEvent, ISettableDataEvent } from '#foundation/contract/events';

/** The main window, only the own status in it, and small windows. */
export type TourKind = 'General' | 'Status' | 'Small';

/**
 * Shows people around, step by step. An element takes part by the name of its step, as in
 * `<button tour-step="general.globalSearch">`; for several tours, it has several names.
 */
export abstract class TourService {
  /** What the tour speaks of, or is about to. Screens that may be empty show an example for it. */
  abstract readonly step: Signal<string | undefined>;
  abstract readonly onRunning: IDataEvent<boolean>;
  /** Whether the user has yet to see the general tour. */
  abstract readonly tourInfoEnabled: ISettableDataEvent<boolean>;

  /** Without a kind, the one for windows of this size. */
  abstract start(kind?: TourKind): Promise<void>;
  abstract stop(): void;
  /** Goes on by so many steps, or back; a step with nothing to show is passed over. */
  abstract proceed(delta: number): Promise<void>;
}

/** The steps of small windows, in their order. */
export type SmallUiTourStep =
  | 'Intro'
  | 'BottomBarArea'
  | 'BottomBarAreaNav'
  | 'BottomBarAreaPresence'
  | 'BottomBarAreaChat'
  | 'BottomBarAreaCalls'
  | 'BottomBarAreaDial'
  | 'DialApp'
  | 'DialAppTabs'
  | 'DialAppSearch'
  | 'DialAppPad'
  | 'DialAppQuickAndRedial'
  | 'TopBarArea'
  | 'TopBarAreaStatus'
  | 'TopBarAreaLeft'
  | 'SwitchTabs'
  | 'Outro';
