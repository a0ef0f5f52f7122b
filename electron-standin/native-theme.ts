/*
 * Holds the theme the host has chosen and passes it to the pages that follow it. Setting
 * `themeSource` updates them at once and then emits 'updated'.
 */
import { EventEmitter } from 'node:events';
import type { NativeTheme } from 'electron';
import type { Session } from './debug-pipe';

class Theme extends EventEmitter implements Pick<NativeTheme, 'themeSource' | 'shouldUseDarkColors'> {
  private readonly pages = new Set<Session>();
  private source: NativeTheme['themeSource'] = 'system';

  get themeSource() {
    return this.source;
  }

  set themeSource(source) {
    this.source = source;
    for (const page of this.pages) this.show(page);
    this.emit('updated');
  }

  get shouldUseDarkColors() {
    return this.source === 'dark';
  }

  /** Every page follows the theme, from now until it is gone. */
  follow(page: Session): () => void {
    this.pages.add(page);
    // A new page already goes by the system, so there is nothing to tell it then.
    if (this.source !== 'system') this.show(page);
    return () => this.pages.delete(page);
  }

  private show(page: Session): void {
    // An empty list takes an earlier override back.
    const features = this.source === 'system' ? [] : [{ name: 'prefers-color-scheme', value: this.source }];
    page.send('Emulation.setEmulatedMedia', { features }).catch(() => {}); // closed meanwhile
  }
}

export const nativeTheme = new Theme();
