import type { Binding, Signal, Type, WritableSignal } from '@angular/core';
import type { Anchor } from './app-ref';
import type { AppType } from './app-type';
import type { LayoutType } from './view-port';

/** The name of an app in its title bar, its tab and lists. */
export interface TitleInfo {
  /** Of a text in the translation files. */
  readonly key: string;
  readonly args?: unknown;
  /** As in `icon-phone`. */
  readonly iconCssClass?: string;
  /** The chat address of the person or room whose picture stands in place of the icon. */
  readonly jid?: string;
}

export interface TitleBarButton {
  readonly iconCssClass: string;
  /** Says what the button does, as tooltip and to screen readers. */
  readonly titleKey: string;
  readonly click: (event: Event) => void;
}

/** What an app's title bar offers beside the title; the search itself is `searchTerm` of the `AppRef`. */
export interface TitleFunctions {
  readonly supportsSearch?: boolean;
  /** Keys pressed in the search field, such as those that lead into the results. */
  readonly searchKeyboardEvent?: (event: KeyboardEvent) => void;
  readonly queryPending?: Signal<boolean>;
  /** What the search has found, for those who hear the screen. */
  readonly results?: Signal<SearchResults | undefined>;
  readonly supportsMinimize?: boolean;
  /** Adds an entry to what the app lists. */
  readonly create?: () => void;
}

/** By the ids that they have on the page. */
export interface SearchResults {
  readonly id: string;
  /** What Enter chooses. */
  readonly reachedId?: string;
}

/** The marks on an app's tab. */
export interface AppTabInfo {
  /** The app holds input that is not saved. */
  readonly edited: boolean;
  readonly notificationCount?: number;
  readonly notificationIcon?: string;
  readonly notificationDesc?: string;
  readonly onNotificationCountClicked?: () => void;
}

/** The menu of an app, such as the filter of a list. */
export interface MenuInfo<Settings = unknown> {
  readonly menuType: AppType<Settings>;
  /** Outlives the menu, so that it opens as it was left; the app reads its filter here. */
  readonly menuSettings: WritableSignal<Settings>;
  readonly menuIcon: 'Menu' | 'Filter';
  readonly menuActive: Signal<boolean>;
  /** The settings have a `filtered` that is true. */
  readonly menuFilterActive: Signal<boolean>;
  /** How many conditions are set, where the settings have a `filterCount`. */
  readonly menuFilterCount: Signal<number>;
  toggle(anchor: Anchor): void;
}

/** A header or footer that stays in its place while the app scrolls; its component injects the app's `AppRef`. */
export interface StickyDecorator {
  readonly stickyType: Type<unknown>;
  readonly stickyHeightByLayoutType: Signal<HeightByLayout>;
  /** Visible, unless said otherwise. */
  readonly wantsToBeVisible?: Signal<boolean>;
  /** Inputs of the component, made with `inputBinding`. */
  readonly bindings?: readonly Binding[];
}

/** Nothing is shown where a height is absent. */
export type HeightByLayout = Readonly<Partial<Record<LayoutType, number>>>;
