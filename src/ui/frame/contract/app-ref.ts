import type { ElementRef, Signal, TemplateRef, WritableSignal } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import type {
  AppTabInfo,
  MenuInfo,
  StickyDecorator,
  TitleBarButton,
  TitleFunctions,
  TitleInfo,
} from './app-title';
import type { AppType, KeepOpenMode, LayoutingPreferences, ScrollPosition } from './app-type';
import type { LayoutManager } from './layout';
import type { AppLayoutInfo, AreaType, Size, ViewPortInfo } from './view-port';

/** What a popup opens beside. */
export type Anchor = ElementRef<HTMLElement> | HTMLElement | undefined;

/** A signal stays in the hands of whoever gave it: both sides see what the other one changes. */
export type GivenSettings<Settings> = NoInfer<Settings> | WritableSignal<NoInfer<Settings>>;

/** Nothing, when the app could not be opened or another window shows it. */
export type OpenedApp<Settings, View = unknown> = AppRef<Settings, View> | undefined;

/**
 * An opened app's handle on the layout. Its component asks for it with `inject(AppRef)` and may use it at once.
 * What views show of it is a signal; what is set here reaches the page by itself.
 */
export abstract class AppRef<Settings = unknown, View = unknown> {
  abstract readonly appId: string;
  abstract readonly appType: AppType<Settings, View>;
  /** What the app shows. New values are saved for the next start; never change the present one. */
  abstract readonly appSettings: WritableSignal<Settings>;
  abstract readonly layoutManager: LayoutManager;
  /** The component, as soon as it exists. */
  abstract readonly instance: View;
  abstract readonly elementRef: ElementRef<HTMLElement>;
  /** Also those of its title bar and of what else stands above or below it. */
  abstract elements(): readonly HTMLElement[];

  abstract readonly createdInArea: AreaType;
  /** Where the app stands in the present layout, which may be elsewhere in a narrow window. */
  abstract readonly area: Signal<AreaType>;
  abstract readonly layoutInfo: Signal<AppLayoutInfo>;
  abstract readonly viewPortInfo: Signal<ViewPortInfo>;
  /** What the app has for its content, headers excepted. */
  abstract readonly visibleSize: Signal<Size>;
  abstract readonly displayedInSplitScreen: Signal<boolean>;
  abstract readonly floatingElementsVisible: WritableSignal<boolean>;

  abstract readonly layoutingPreferences: Signal<LayoutingPreferences>;
  /** Replaces all earlier wishes; answers whether anything changed. */
  abstract setLayoutingPreferences(preferences: LayoutingPreferences): boolean;
  /** Apps of more importance stand before others in their area. */
  abstract setLayoutingImportance(importance: number): void;
  /** Lets a popup take another size once its content has changed by itself; it follows what its user does without a word. */
  abstract recalcPopupSize(): void;

  abstract readonly titleInfo: Signal<TitleInfo | undefined>;
  abstract setTitle(key: string, args?: unknown, iconCssClass?: string, jid?: string): void;
  /** Shown in place of the title. */
  abstract readonly customTitlebarTemplate: WritableSignal<TemplateRef<unknown> | undefined>;
  abstract readonly additionalButtons: Signal<readonly TitleBarButton[]>;
  abstract setAdditionalButtons(buttons: readonly TitleBarButton[]): void;

  abstract readonly titleFunctions: Signal<TitleFunctions>;
  abstract setTitleFunctions(functions: TitleFunctions): void;
  abstract readonly searchActive: WritableSignal<boolean>;
  abstract readonly searchTerm: WritableSignal<string>;

  abstract readonly notificationInfo: Signal<AppTabInfo>;
  abstract setAppNotificationInfo(edited: boolean, count?: number, more?: Partial<AppTabInfo>): void;

  abstract readonly menuInfo: Signal<MenuInfo | undefined>;
  abstract setMenuInfo<S>(type: AppType<S>, settings?: GivenSettings<S>, options?: MenuOptions<S>): void;

  abstract readonly stickyTop: Signal<StickyDecorator | undefined>;
  abstract readonly stickyBottom: Signal<StickyDecorator | undefined>;
  abstract setStickyTop(decorator: StickyDecorator | undefined): void;
  abstract setStickyBottom(decorator: StickyDecorator | undefined): void;

  /** Brings the app forward and moves the keyboard into it. */
  abstract focus(preferSearch?: boolean): void;
  /** Closes the app together with what it opened. */
  abstract close(): void;
  /** As a user does by the way: unsaved input keeps the app open. Answers whether it closed. */
  abstract closeByUser(): boolean;
  /** Runs once, after the app has gone. */
  abstract onClose(callback: () => void): Remover;
  /** Runs when the component is in its place, or at once when it already is. */
  abstract onAfterInitialized(callback: () => void): void;
  /**
   * Set it while something is unsaved: the close controls hide, Escape leaves the app open, and a logout, another language
   * or a reload asks first. The app brings a button of its own to give the input up.
   */
  abstract readonly closeProhibited: WritableSignal<boolean>;
  /** Something is unsaved in the app, or in one that it opened and that would close with it. */
  abstract readonly holdsInput: Signal<boolean>;
  abstract setKeepOpen(mode: KeepOpenMode): void;
  /**
   * The app takes the whole screen, with popups and notices above it. An element that fills the screen by itself would
   * make all of them dead to the mouse.
   */
  abstract readonly fullScreen: WritableSignal<boolean>;
  /** The user's choice to see this center app without the bars beside it. */
  abstract readonly hideSidebars: WritableSignal<boolean>;
  /** Where "back" leads; a function opens it first. */
  abstract readonly backToTarget: WritableSignal<AppRef | (() => void) | undefined>;

  /** The app's owner, when it was opened on behalf of another. */
  abstract readonly associateOf: string | undefined;
  /** Opens an app that belongs to this one and closes with it. */
  abstract openAssociateApp<S, V>(
    area: AreaType,
    subId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    options?: AssociateOptions,
  ): Promise<OpenedApp<S, V>>;
  abstract openAssociatePopup<S, V>(
    anchor: Anchor,
    subId: string,
    type: AppType<S, V>,
    settings?: GivenSettings<S>,
    options?: AssociateOptions,
  ): Promise<OpenedApp<S, V>>;
  abstract getAssociateAppRef(subId: string): AppRef | undefined;
  abstract getAssociateAppRefs(): readonly AppRef[];
  /** Offers the user a switch that opens and closes an associate app. */
  abstract registerAssociateApp<S>(app: OfferedAssociate<S>): void;

  /** The app is shown inside another one instead of in an area. */
  abstract readonly inlineApp: boolean;
  abstract readonly ownerAppId: string | undefined;

  abstract readonly scrollElement: HTMLElement;
  abstract registerOnScroll(listener: () => void): Remover;
  abstract scrollPosition(): ScrollPosition | undefined;
  /** Before the app is in its place, this is remembered and done later. */
  abstract setScrollPosition(position: ScrollPosition): void;
  abstract scrollToLastScrollPosition(): void;
  abstract scrollUp(): void;
  abstract scrollDown(): void;
  abstract scrollRight(): void;
  abstract readonly scrolledUp: boolean;
  abstract readonly scrolledDown: boolean;
  abstract readonly scrolledRight: boolean;
  abstract readonly scrollSize: Size;
  /** How far an element lies below the top of the scrolled content. */
  abstract getScrollOffsetTop(element: HTMLElement): number;
  /** From top to bottom; an element higher than the view counts as soon as some of it shows. */
  abstract filterVisibleElements<T>(
    items: readonly T[],
    elementOf: (item: T) => HTMLElement | undefined,
    options?: VisibleOptions,
  ): readonly T[];
}

export interface AssociateOptions {
  /** Keeps its own id, and its place in small windows. */
  readonly standalone?: boolean;
  /** Leaves the keyboard where it is, as for a popup that only the mouse asked for, or what opens by itself. */
  readonly keepFocus?: boolean;
}

export interface MenuOptions<Settings> {
  readonly icon?: 'Menu' | 'Filter';
  readonly onCreate?: (menu: AppRef<Settings>) => void;
  readonly onClose?: () => void;
}

export interface OfferedAssociate<Settings> {
  readonly subId: string;
  readonly type: AppType<Settings>;
  readonly settings?: GivenSettings<Settings>;
  readonly area: AreaType;
  /** Of a text in the translation files. */
  readonly label: string;
  readonly iconCssClass: string;
}

/** A switch for the user, made from an `OfferedAssociate`. */
export interface AssociateSwitch {
  readonly appId: string;
  readonly label: string;
  readonly iconCssClass: string;
  readonly isOpen: Signal<boolean>;
  click(): void;
}

export interface VisibleOptions {
  /** How much of an element must be seen. */
  readonly minPercent?: number;
  /** What covers the view from above and below, in pixels. */
  readonly insetTop?: number;
  readonly insetBottom?: number;
}
