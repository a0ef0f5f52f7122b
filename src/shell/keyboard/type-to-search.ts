import { DestroyRef, Injectable, inject, untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { type InputSelectable, InputSelectableService } from '#ui/frame/contract/keyboard';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { isEscape, isPrintable, takesText } from './key-bind';
import { WrittenField } from './written-field';

/**
 * Whoever types without having chosen a field wants to search the list that has the keyboard, else to write where a
 * message can be written, else to search everywhere.
 */
@Injectable()
export class TypeToSearch extends InputSelectableService {
  private readonly layout = inject(LayoutManager);
  private readonly written = inject(WrittenField);
  private readonly selectables = new Set<InputSelectable>();

  constructor() {
    super();
    const listening = new AbortController();
    document.addEventListener('keydown', (event) => this.press(event), { signal: listening.signal });
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  register(selectable: InputSelectable): Remover {
    this.selectables.add(selectable);
    return () => this.selectables.delete(selectable);
  }

  private press(event: KeyboardEvent): void {
    if (event.defaultPrevented) return;
    // The Escape key closes popups first.
    const hasPopup = untracked(() => this.layout.getAllAppRefs('Popup')).length > 0;
    const all = [...this.selectables];
    if (isEscape(event) && !hasPopup) {
      this.inCharge(all.filter(({ clearInputField }) => clearInputField))?.clearInputField?.();
    } else if (typesText(event) && !takesText(document.activeElement) && !this.written.isLost) {
      this.inCharge(all)?.selectInputField();
    }
  }

  private inCharge(all: readonly InputSelectable[]): InputSelectable | undefined {
    const opened = all.findLast(({ isOpened }) => isOpened);
    if (opened) return opened;
    if (all.length < 2) return all[0];
    const element = document.activeElement as HTMLElement | null;
    const focused = untracked(() => this.layout.getAppRefFromElement(element ?? undefined));
    const center = untracked(this.layout.centerAppRef);
    return (
      this.ownOf(focused, all) ??
      this.ownOf(center, all) ??
      (center &&
        all.reduce((best, next) => (next.globalPriority > Math.max(0, best.globalPriority) ? next : best)))
    );
  }

  /** An app inside another one may leave the search to that one. */
  private ownOf(app: AppRef | undefined, all: readonly InputSelectable[]): InputSelectable | undefined {
    if (!app) return undefined;
    const own = all.filter(({ appRef, globalPriority }) => appRef === app && globalPriority <= 0);
    const around = app.inlineApp ? this.layout.getAppRef(app.ownerAppId ?? '') : undefined;
    return own.find(({ clearInputField }) => !clearInputField) ?? own[0] ?? this.ownOf(around, all);
  }
}

/** The space key presses buttons. */
function typesText(event: KeyboardEvent): boolean {
  return isPrintable(event) && event.key !== ' ' && !event.altKey && !event.ctrlKey && !event.metaKey;
}
