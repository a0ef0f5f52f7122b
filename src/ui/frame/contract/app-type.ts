import type { ElementRef, Type } from '@angular/core';
import type { LayoutType, ScreenOrientation } from './view-port';

/** Names an app without importing it: features load when they are opened. */
export interface AppType<Settings = unknown, View = unknown> {
  /** Stands in saved layouts and links, so it never changes. */
  readonly name: string;
  /** As in `() => import('./notes.component').then((file) => file.NotesComponent)`. */
  readonly load: () => Promise<Type<View>>;

  /** For an app that is opened without settings; also completes those that an older version saved. */
  createSettings?(): Settings;
  /** Whether an app with the one can stay open when the other is asked for; by default when they are equal. */
  similar?(open: Settings, wanted: Settings): boolean;
}

/** What an app's component may offer the layout; everything is optional. */
export interface AppHooks {
  /** Called once, when the app is in its place; `restoring` while the last session's apps come back. */
  afterAppInitialized?(restoring: boolean): void;
  /** Where the keyboard goes when the app is selected; without it, to the first control. */
  focus?(preferSearch: boolean): void;

  /** For an app that scrolls an element of its own, such as a `viewChild`. */
  scrollElement?(): ElementRef<HTMLElement> | undefined;
  /** Its content grows upwards, as in a chat. */
  isEndlessScrollUp?(): boolean;
  /** For positions that pixels don't describe, as when older entries load above; nothing while not ready. */
  pixelToCustomScrollPos?(pixels: ScrollPosition): unknown;
  customScrollPosToPixel?(custom: unknown): ScrollPosition | undefined;
}

/** The largest finite number stands for "at the end". */
export interface ScrollPosition {
  readonly top?: number;
  readonly left?: number;
  /** The app's own part, such as the first visible entry. */
  readonly custom?: unknown;
}

/** What happens to an app when memory runs short; apps with unsaved input are always kept. */
export type KeepOpenMode = 'Always' | 'MemoryPressure' | 'Normal' | 'LowPriority';

/** What an app asks of the layout. */
export interface LayoutingPreferences {
  /** Tried in order. */
  readonly sizes?: readonly PreferredSize[];
  readonly maxHeight?: number;
  /** Takes a share of the room that is left over in its area. */
  readonly stretchable?: boolean;
  /** Folded up to its title bar; with false, only the user folds it. */
  readonly minimized?: boolean;
  readonly tabable?: boolean;

  /** All layouts, unless said otherwise. */
  readonly layoutOn?: readonly LayoutType[];
  readonly fullScreenOn?: readonly LayoutType[];
  readonly allowedOrientations?: readonly ScreenOrientation[];
  readonly useSafeAreaRightLeft?: boolean;
  readonly hideSidebars?: boolean;
  /** Its content says what it is, so that it has no title bar beside another app in the middle. */
  readonly bringsTitle?: boolean;

  /** Tried in order. */
  readonly preferPopupPlacement?: readonly PopupPlacementDirection[];
  readonly forcePopupFullscreen?: boolean;

  /** Popups opened elsewhere end where it begins, or so many pixels from the right edge of the window. */
  readonly besidePopups?: boolean | number;

  readonly backgroundColor?: string;
  readonly transparent?: boolean;
  readonly forceDarkMode?: boolean;
  readonly noBorderRadius?: boolean;

  readonly disableScroll?: boolean;
  /** Leaves the keyboard where it is when the app opens. */
  readonly preventAppFocus?: boolean;
}

/** An absent width or height means no wish: a popup is then as large as its content. */
export interface PreferredSize {
  readonly width?: number;
  readonly height?: number;
  readonly on?: readonly LayoutType[];
}

/** On which side of its anchor a popup stands, and where it lines up with it. */
export type PopupSide =
  | 'BottomLeftAligned'
  | 'BottomRightAligned'
  | 'Bottom'
  | 'RightBelow'
  | 'LeftBelow'
  | 'RightCenter'
  | 'Top'
  | 'TopRightAligned'
  | 'TopLeftAligned'
  | 'LeftCenter'
  | 'RightAbove'
  | 'LeftAbove';

/** With `Overlap`, the popup may cover a strip of its anchor. */
export type PopupPlacementDirection = PopupSide | `${PopupSide}Overlap` | 'Centered' | 'CenteredAppArea';
