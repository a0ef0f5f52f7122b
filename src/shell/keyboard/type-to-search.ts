import { DestroyRef, Injectable, inject, untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { type InputSelectable, InputSelectableService } from '#ui/frame/contract/keyboard';
import { LayoutManager } from '#ui/frame/contract/layout';
import { isEscape, isPrintable, takesText } from './key-bind';

/** Whoever types without having chosen a field wants to write where a message can be written, and to search elsewhere. */
@Injectable()
export class TypeToSearch extends InputSelectableService {
  private readonly layout = inject(LayoutManager);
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
    } else if (typesText(event) && !takesText(document.activeElement)) {
      this.inCharge(all)?.selectInputField();
    }
  }

  private inCharge(all: readonly InputSelectable[]): InputSelectable | undefined {
    const opened = all.findLast(({ isOpened }) => isOpened);
    if (opened) return opened;
    if (all.length < 2) return all[0];
    const center = untracked(this.layout.centerAppRef);
    if (!center) return undefined;
    const own = all.filter(({ appRef }) => appRef === center);
    return (
      own.find(({ clearInputField }) => !clearInputField) ??
      own[0] ??
      all.reduce((best, next) => (next.globalPriority > Math.max(0, best.globalPriority) ? next : best))
    );
  }
}

/** The space key presses buttons. */
function typesText(event: KeyboardEvent): boolean {
  return isPrintable(event) && event.key !== ' ' && !event.altKey && !event.ctrlKey && !event.metaKey;
}
