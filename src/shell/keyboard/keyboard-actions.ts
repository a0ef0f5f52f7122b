import { DestroyRef, Injectable, inject, untracked } from '@angular/core';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import {
  type KeyboardAction,
  KeyboardActionService,
  type KeyboardActionType,
} from '#ui/frame/contract/keyboard';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { matchesKey, takesText } from './key-bind';

const log = getLogger('KeyboardActionService');

@Injectable()
export class WindowKeyboardActions extends KeyboardActionService {
  readonly onKeyboardActionRegister = new DataEventDispatcher<readonly KeyboardAction[]>([]);
  private readonly layout = inject(LayoutManager);

  constructor() {
    super();
    const listening = new AbortController();
    for (const type of ['keydown', 'keyup'] as const) {
      addEventListener(type, (event) => this.run(type, event), { signal: listening.signal });
    }
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  register(action: KeyboardAction): Remover {
    const list = this.onKeyboardActionRegister;
    list.trigger([...this.actions, action].toSorted((a, b) => a.priority - b.priority));
    const remove = () => list.trigger(this.actions.filter((other) => other !== action));
    action.app?.onClose(remove);
    return remove;
  }

  private get actions(): readonly KeyboardAction[] {
    return this.onKeyboardActionRegister.value ?? [];
  }

  private run(type: KeyboardActionType, event: KeyboardEvent): void {
    const { activeElement } = document;
    const onInput = takesText(activeElement) || activeElement instanceof HTMLButtonElement;
    const found = this.actions.find(
      (action) =>
        action.actionType === type &&
        (action.enableOnInput || !onInput) &&
        matchesKey(action.keyBind, event) &&
        (action.scope === 'Global' || this.hasFocus(action)) &&
        (action.enabled?.() ?? true),
    );
    try {
      found?.action(event);
    } catch (error) {
      log.reason('Perform keyboard action', error)();
    }
  }

  /** An app inside another one shares its focus. */
  private hasFocus({ app }: KeyboardAction): boolean {
    const focused = untracked(() => this.layout.getAppRefsSortedByFocus()[0]);
    const around = (inner?: AppRef): AppRef | undefined =>
      inner?.inlineApp ? around(this.layout.getAppRef(inner.ownerAppId ?? '')) : inner;
    return !!focused && around(app) === focused;
  }
}
