import type { ComponentRef, Signal, Type } from '@angular/core';
import type { AppLayoutInfo, AreaType } from '#ui/frame/contract/view-port';

/** One part of a window's frame, with the components that draw it. */
export interface AreaDefinition {
  /** Unique in the window. */
  readonly id: string;
  readonly areaType: AreaType;
  /** Lies behind the area's apps; it may inject its `AreaRef`. */
  readonly component: Type<unknown>;
  /** Shown above each app that has a title; it injects a `TitleBarRef`. Without it, apps have no title bars here. */
  readonly titleBar?: Type<unknown>;
}

/** What an area's component knows of its place. */
export class AreaRef {
  componentRef!: ComponentRef<unknown>;

  constructor(
    readonly definition: AreaDefinition,
    readonly layoutInfo: Signal<AppLayoutInfo>,
    /** The apps that have a tab here. */
    readonly tabIds: Signal<readonly string[]>,
  ) {}
}

/** What a title bar knows of the app whose title it shows; the app's own `AppRef` can be injected as well. */
export class TitleBarRef {
  constructor(
    /** Where the bar stands, which may differ from where the app was opened. */
    readonly area: Signal<AreaType>,
    /** Moves a popup with the pointer that was pressed on its bar. */
    readonly dragStart: (event: PointerEvent) => void,
  ) {}
}
