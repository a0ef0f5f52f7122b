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
  private settings: WindowSettingsRecord | undefined;
  private autostarted = false;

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
    this.create({ alwaysOnTop: this.settings.alwaysOnTop });
  }

  show(): void {
    if (this.window) this.window.focus();
    else this.open(true);
  }

  close(): void {
    this.window?.close();
  }

  updateSettings(settings: WindowSettingsRecord | undefined): void {
    if (!settings) return;
    const isFirst = !this.settings;
    this.settings = settings;
    if (isFirst) this.open();
    else this.window?.nativeWindow.setAlwaysOnTop(!!settings.alwaysOnTop);
  }

  private get window(): Window | undefined {
    return this.list.get(this.type);
  }
}
