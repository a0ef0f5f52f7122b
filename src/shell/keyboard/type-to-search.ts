import { DestroyRef, Injectable, inject, untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { type InputSelectable, InputSelectableService } from '#ui/frame/contract/keyboard';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { isEscape, isLetter } from './key-bind';
import { KeyboardRules } from './window-keyboard';

const { isTextField, onlyTextFieldIn } = FocusHelper;

/**
 * Whoever types without having chosen a field wants to search the list that has the keyboard, or to write in the
 * conversation that has it, or in the open one if nothing has it, else to search everywhere. But a form keeps all letters,
 * and so does what lies over the page.
 */
@Injectable()
export class TypeToSearch extends InputSelectableService {
  private readonly layout = inject(LayoutManager);
  private readonly keyboard = inject(KeyboardRules);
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
      this.ofPage(all.filter(({ clearInputField }) => clearInputField))?.clearInputField?.();
    } else if (isLetter(event) && !isTextField(document.activeElement)) {
      this.lead(all, event);
    }
  }

  private lead(all: readonly InputSelectable[], letter: KeyboardEvent): void {
    // Letters choose an entry there.
    if (document.activeElement?.closest('.cdk-overlay-container [role=menu]')) return;
    const front = this.keyboard.front();
    const isPopup = front?.matches('[data-area^=Popup]');
    const field = isPopup ? this.ownOf(this.focusedApp(), all) : !front && this.ofPage(all);
    const own = !isPopup && front && onlyTextFieldIn(front);
    if (field) this.keyboard.leadTo(field, letter);
    else if (own) own.focus({ preventScroll: true });
    // Nobody writes in the main menu, where Enter opens what was reached.
    else if (!front?.matches('[data-area=Navigation]')) this.keyboard.wroteNowhere();
  }

  private ofPage(all: readonly InputSelectable[]): InputSelectable | undefined {
    const isStarting = this.layout.onFullyLoaded.value === false;
    // The key for it does nothing yet, and a name that is to be looked for would become a message.
    if (isStarting && !all.some(({ globalPriority }) => globalPriority > 0)) return undefined;
    if (all.length < 2) return all[0];
    const center = untracked(this.layout.centerAppRef);
    const used = this.focusedApp();
    const ofCenter = this.ownOf(center, all);
    // Whoever is elsewhere, such as at a notice that has gone, writes to nobody by accident.
    const isMeant = (!used && !this.keyboard.isLost()) || ofCenter?.clearInputField;
    return (
      this.ownOf(used, all) ??
      (isMeant ? ofCenter : undefined) ??
      (center &&
        all.reduce((best, next) => (next.globalPriority > Math.max(0, best.globalPriority) ? next : best)))
    );
  }

  private focusedApp(): AppRef | undefined {
    const element = document.activeElement as HTMLElement | null;
    return untracked(() => this.layout.getAppRefFromElement(element ?? undefined));
  }

  /** An app inside another one may leave the search to that one. */
  private ownOf(app: AppRef | undefined, all: readonly InputSelectable[]): InputSelectable | undefined {
    if (!app) return undefined;
    const own = all.filter(({ appRef, globalPriority }) => appRef === app && globalPriority <= 0);
    const around = app.inlineApp ? this.layout.getAppRef(app.ownerAppId ?? '') : undefined;
    return own.find(({ clearInputField }) => !clearInputField) ?? own[0] ?? this.ownOf(around, all);
  }
}
