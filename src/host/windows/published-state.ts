import { DataEventDispatcher } from '#foundation/contract/events';
import type { WindowType } from '#foundation/contract/windows';
import type { Window } from './window';
import type { WindowList } from './window-list';

const whileOpen = ['Presence', 'CcDashboard', 'Login', 'Tq', 'ErrorReport'] as const;
const whileVisible = ['Call', 'Notification'] as const;

/** What pages and menus want to know of the windows; worked out anew whenever one of them changes. */
export class PublishedState {
  readonly onWindowTypeOpenStateChanged = new DataEventDispatcher<ReadonlyMap<WindowType, boolean>>();
  readonly onWindowIdMaximizeStateChanged = new DataEventDispatcher<ReadonlyMap<number, boolean>>();
  /** True when no window is visible. */
  readonly onVisibleWindowsChanged = new DataEventDispatcher<boolean>();
  readonly onTqWindowListChange = new DataEventDispatcher<number>(0);
  readonly userFocusableWindows = new DataEventDispatcher<readonly Window[]>([]);

  constructor(
    private readonly list: WindowList,
    /** Then windows close that the user had open, and wants back at the next start. */
    private readonly isQuitting: () => boolean,
  ) {}

  refresh(): void {
    if (this.isQuitting()) return;
    const { list } = this;
    const visible = (type: WindowType) => list.all(type).some((window) => window.visible);
    this.onWindowTypeOpenStateChanged.triggerIfChanged(
      new Map<WindowType, boolean>([
        ['Api', true],
        ['Browser', false],
        ...whileOpen.map((type) => [type, !!list.get(type)] as const),
        ...whileVisible.map((type) => [type, visible(type)] as const),
      ]),
    );
    this.onWindowIdMaximizeStateChanged.triggerIfChanged(
      new Map(list.allWindows.map((window) => [window.windowId, window.maximized])),
    );
    this.onTqWindowListChange.triggerIfChanged(list.all('Tq').length);

    const focusable = list.userFocusable;
    this.onVisibleWindowsChanged.triggerIfChanged(!focusable.some((window) => window.visible));
    const known = this.userFocusableWindows.value ?? [];
    if (focusable.length !== known.length || focusable.some((window) => !known.includes(window))) {
      this.userFocusableWindows.trigger(focusable);
    }
  }
}
