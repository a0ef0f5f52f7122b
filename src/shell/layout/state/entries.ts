import type { AreaType, Box } from '#ui/frame/contract/view-port';

/** What is kept of an open app, and saved with the window. */
export interface AppEntry {
  readonly id: string;
  readonly area: AreaType;
  /** The name of its type. */
  readonly type: string;
  readonly associateOf?: string;
  readonly standaloneAssociate: boolean;

  /** Strictly rising over all apps, so that their order is always known. */
  readonly lastFocusTimeMs: number;
  /** The place among the apps of an area, as in the order of their tabs. */
  readonly sortValue: number;
  readonly createdAt: number;
  readonly lastPing?: number;

  readonly userMinimized: boolean;
  /** Where the user dragged a popup to, or where it was in the last session. */
  readonly popupBox?: Box;
}
