import { DestroyRef, Injectable, inject } from '@angular/core';
import { FocusHelper } from '#ui/frame/shared/focus-helper';

const { isTextField } = FocusHelper;

/** Whoever presses these goes elsewhere on purpose. */
const leavingKeys = /^(Escape|Tab|F\d+)$/;

/** Knows when a text field goes away under the hands of whoever writes there. */
@Injectable()
export class WrittenField {
  private field: Element | undefined;

  constructor() {
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    document.addEventListener('focusin', ({ target }) => this.focused(target), options);
    document.addEventListener('pointerdown', () => (this.field = undefined), options);
    document.addEventListener('keydown', (event) => this.pressed(event), options);
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  /** What one goes on writing was meant for that field only, and must not land in another one. */
  get isLost(): boolean {
    return !!this.field && !this.field.isConnected;
  }

  private focused(target: EventTarget | null): void {
    if (isTextField(target)) this.field = target;
    else if (!this.isLost) this.field = undefined;
  }

  private pressed({ altKey, ctrlKey, key, metaKey, target }: KeyboardEvent): void {
    // It finishes a line, but not a text of several.
    const finishes = key === 'Enter' && target === this.field && !(target instanceof HTMLTextAreaElement);
    if (finishes || leavingKeys.test(key) || altKey || ctrlKey || metaKey) this.field = undefined;
    else if (isTextField(target)) this.field = target;
  }
}
