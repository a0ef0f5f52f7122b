import type { Signal } from '@angular/core';
import type { AppWithSettings } from './type-registry';
import type { AreaType } from './view-port';

/** Something that people open from the menu; with `subEntries`, a group of them. */
export interface NavigationEntry {
  /** Also the id of the app that it opens. */
  readonly id: string;
  readonly translationKey: string;
  /** Where there is little room. */
  readonly translationKeySmall?: string;
  readonly iconCssClass?: string;

  readonly app?: EntryApp;
  /** Runs in place of opening an app. */
  readonly clickHandler?: () => void;
  readonly subEntries?: readonly NavigationEntry[];
}

export interface EntryApp extends AppWithSettings {
  /** The center, unless said otherwise. */
  readonly area?: AreaType;
  /** There is never a second one, whatever the open one shows. */
  readonly singletonEntry?: boolean;
}

/** Knows all that this user can open here. Apps that the user may not use, or that don't exist, are absent. */
export abstract class NavigationService {
  abstract readonly tree: Signal<readonly NavigationEntry[]>;
  /** The user can chat. */
  abstract readonly hasChatUser: Signal<boolean>;
  /** The user has something to call from. */
  abstract readonly hasCallDevice: Signal<boolean>;

  /** As if the user had chosen the entry in the menu; an app that shows the same already comes forward. */
  abstract openEntry(entry: NavigationEntry): Promise<void>;
}

export interface FlatEntry {
  readonly entry: NavigationEntry;
  readonly depth: number;
}

/** All entries in the order of the menu, each followed by those below it, except where `isClosed` says so. */
export function flattenEntries(
  entries: readonly NavigationEntry[],
  isClosed: (entry: NavigationEntry) => boolean = () => false,
  depth = 0,
): readonly FlatEntry[] {
  return entries.flatMap((entry) => [
    { entry, depth },
    ...(isClosed(entry) ? [] : flattenEntries(entry.subEntries ?? [], isClosed, depth + 1)),
  ]);
}
