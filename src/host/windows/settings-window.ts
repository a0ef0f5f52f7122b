import type { ApiImpl } from '../api-state';
import type { WindowOptions } from './factory';
import type { Window } from './window';
import type { WindowList } from './window-list';

export interface WindowSettingsRecord {
  readonly openAtStart: boolean;
  readonly alwaysOnTop?: boolean;
}

/** The presence and the dashboard window: the user's settings say whether they open at start and stay on top. */
export class SettingsWindow {
  /** For the dashboard, whose settings may leave it open. */
  alwaysOnTopExternal = false;
  private settings: WindowSettingsRecord | undefined;
  private autostarted = false;
  private reopenWhenClosed = false;

  constructor(
    private readonly type: 'Presence' | 'CcDashboard',
    private readonly list: WindowList,
    private readonly api: ApiImpl,
    /** Adds what this type of window has in common. */
    private readonly create: (options: WindowOptions) => Window | undefined,
  ) {}

  /** By itself it opens once per run; the user may open it at any time. */
  open(manual = false): void {
    if (this.window || !this.api.ready || !this.settings) return;
    if (!manual) {
      if (!this.settings.openAtStart || this.autostarted) return;
      this.autostarted = true;
    }
    this.create({
      alwaysOnTop: this.settings.alwaysOnTop ?? this.alwaysOnTopExternal,
      afterClose: () => this.closed(),
    });
  }

  show(): void {
    if (this.window) this.window.focus();
    else this.open(true);
  }

  close(): void {
    this.window?.close();
  }

  /** Staying on top is a property of the native window from its making on. */
  updateSettings(settings: WindowSettingsRecord | undefined): void {
    if (!settings) return;
    const before = this.settings;
    this.settings = settings;
    if (!before) {
      this.open();
    } else if (this.window && before.alwaysOnTop !== settings.alwaysOnTop) {
      this.reopenWhenClosed = true;
      this.close();
    }
  }

  private get window(): Window | undefined {
    return this.list.get(this.type);
  }

  private closed(): void {
    if (!this.reopenWhenClosed) return;
    this.reopenWhenClosed = false;
    // After this window has left the list.
    queueMicrotask(() => this.open(true));
  }
}
