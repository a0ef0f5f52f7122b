import type { Signal, ViewContainerRef } from '@angular/core';
import type { IDataEvent, IEvent } from '#foundation/contract/events';
import type { Anchor, AppRef, AssociateSwitch, GivenSettings, OpenedApp } from './app-ref';
import type { AppType } from './app-type';
import type { AreaType, Box, Space, ViewPortInfo } from './view-port';

export * from './app-ref';
export * from './app-title';
export * from './app-type';

/**
 * Opens, finds and closes apps; usable before the first view exists. Questions asked in a template or a `computed`
 * are answered anew whenever the layout changes.
 */
export abstract class LayoutManager {
  /** An app that is open under this id comes forward; with other settings, it is replaced. */
  abstract openApp<S, V>(
    area: AreaType,
    appId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
  ): Promise<OpenedApp<S, V>>;
  /** Brings forward what shows the same already or is just being opened; without either, this opens it. */
  abstract openOrFocus<S, V>(
    area: AreaType,
    appId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    isSame?: (open: S, area: AreaType) => boolean,
  ): Promise<OpenedApp<S, V>>;
  /** Without an anchor, the popup opens at the mouse. Apps use `openAssociatePopup` of their `AppRef`. */
  abstract openPopup<S, V>(
    anchor: Anchor,
    appId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
  ): Promise<OpenedApp<S, V>>;
  /** Opens and closes a popup as the user points at, clicks or types on its anchor. */
  abstract openPopupOn(anchor: HTMLElement, popup: AnchoredPopup, alignTo?: HTMLElement): PopupTrigger;
  /** Shows an app inside another one instead of in an area. */
  abstract createInlineApp<S, V>(
    type: AppType<S, V>,
    inlineAppId: string,
    host: InlineHost<S>,
  ): Promise<OpenedApp<S, V>>;
  abstract openMenu(ownerAppId: string, anchor: Anchor): Promise<OpenedApp<unknown>>;
  abstract closeMenu(ownerAppId: string): void;

  /** As if the user had chosen the app. */
  abstract selectApp(appId: string): void;
  /** Closes the app together with what it opened. */
  abstract remove(appId: string): boolean;
  /** Answers whether there was one. */
  abstract closeAllPopups(): boolean;
  abstract toggleMinimize(appId: string): void;
  /** The apps take each other's places among the tabs, in this order. */
  abstract updateTitleBarAppOrder(appIds: readonly string[]): void;
  abstract scrollToTop(): void;
  /** The apps in the middle make room at their top for what would cover them; 0 gives it back. */
  abstract keepFreeAtTop(height: number): void;

  abstract getAppRef(appId: string): AppRef | undefined;
  abstract getAppRefFromElement(element: Anchor): AppRef | undefined;
  /** In the order of their tabs. */
  abstract getAllAppRefs(area?: AreaType): readonly AppRef[];
  abstract getAppRefsByType<S, V>(type: AppType<S, V>): readonly AppRef<S, V>[];
  /** The focused app first. */
  abstract getAppRefsSortedByFocus(): readonly AppRef[];
  /** The app in the center; in a small window, whatever takes its place. */
  abstract readonly centerAppRef: Signal<AppRef | undefined>;
  /** Two while the center is split, the last focused one first. */
  abstract getCurrentCenterAppRefs(): readonly AppRef[];
  /** What the app in the center offers to open beside it. */
  abstract getAssociateSwitches(): readonly AssociateSwitch[];

  abstract readonly viewPortInfo: Signal<ViewPortInfo>;
  abstract readonly smallLayout: Signal<boolean>;
  abstract areaVisible(area: AreaType): boolean;
  /** The last session's apps are coming back. */
  abstract readonly loadingState: Signal<boolean>;
  /** Resolves when the window shows what it starts with. */
  abstract awaitFullyLoaded(): Promise<void>;
  /** Frames an element and dims all others, for the guided tour. */
  abstract highlightElement: HTMLElement | undefined;

  /** From the page's pixels to those inside an element's offset parent, whatever the zoom. */
  abstract relativePosition(rect: Partial<DOMRectReadOnly>, element: HTMLElement): Partial<Box> | undefined;
  abstract viewPortPosition(
    box: Space | Partial<Box>,
    parent?: HTMLElement | Space,
  ): Partial<Box> | undefined;

  // For services; views read the signals above.
  abstract readonly onViewPortInfo: IDataEvent<ViewPortInfo>;
  abstract readonly onAfterLayout: IEvent;
  abstract readonly onAppRefChange: IEvent;
  abstract readonly onFocusOrderChanged: IEvent;
  abstract readonly onCenterAppRefChange: IEvent<AppRef | undefined>;
  abstract readonly onFullyLoaded: IDataEvent<boolean>;
}

/** Where an inline app is put. */
export interface InlineHost<Settings> {
  readonly component: ViewContainerRef;
  /** For the app's sticky top; without it, the app has none. */
  readonly stickyTop?: ViewContainerRef;
  readonly ownerAppId?: string;
  readonly settings?: GivenSettings<Settings>;
}

/** The popup that belongs to an anchor, and what opens and closes it. */
export interface AnchoredPopup {
  /** Asked each time; nothing when there is nothing to show. */
  readonly info: () => PopupInfo | undefined | Promise<PopupInfo | undefined>;
  readonly openOnHover?: boolean;
  readonly hoverOpenTimeout?: number;
  readonly openOnClick?: boolean;
  /** A hover popup stays after a click on its anchor. */
  readonly stayOpenAfterClick?: boolean;
  /** Names of keys; an empty list stands for all of them. */
  readonly openKeys?: readonly string[];
  readonly closeKeysInAnchor?: readonly string[];
  readonly closeKeysInPopup?: readonly string[];

  readonly onCreate?: (popup: AppRef) => void;
  readonly onClose?: () => void;
  /** As long as this answers true, only the popup's owner can take it away. */
  readonly prohibitClose?: () => boolean;
  /** A click while the popup is open; true keeps it open. */
  readonly doubleClickAction?: () => boolean;
}

export interface PopupInfo<Settings = unknown> {
  readonly type: AppType<Settings>;
  readonly settings?: GivenSettings<Settings>;
  /** A new one each time, unless given. */
  readonly subId?: string;
  readonly standalone?: boolean;
}

export interface PopupTrigger {
  /** Opens the popup without the user's doing. */
  trigger(): Promise<OpenedApp<unknown>>;
  /** Forgets the anchor; an open popup stays. */
  unregister(): void;
}
