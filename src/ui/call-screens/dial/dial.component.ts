import { Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { PlatformInfo } from '../../../foundation/contract/client';
import { CallInitiationHelper } from '../../calls/contract/call-initiation';
import { dialpadApp, type KeyReceiver } from '../../calls/contract/dial-pad';
import { type AppComponent, AppRef, LayoutManager } from '../../shell/contract/layout';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TooltipDirective } from '../../widgets/tooltip';
import { TranslatePipe } from '../../widgets/translate';

const padId = 'app.dialpad';

/** A number, and a button that calls it. */
@Component({
  selector: 'dial-field',
  host: { '[class.ink]': 'inTopBar', '[attr.small-ui-tour-step]': `inTopBar ? null : 'DialApp'` },
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <form class="line" (submit)="dial($event)">
      @if (inTopBar) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [attr.aria-pressed]="padOpen()"
          [text-tooltip]="'app.dialpad' | translate"
          (click)="togglePad()"
        >
          <i class="icon icon-keypad" aria-hidden="true"></i>
        </button>
      }
      <label class="with-icon search grow">
        <i class="icon icon-phone" aria-hidden="true"></i>
        <input
          #field
          class="input"
          type="tel"
          autocomplete="off"
          [attr.aria-label]="'dial.number' | translate"
          [placeholder]="'dial.number' | translate"
          [value]="number()"
          (input)="number.set($any($event.target).value)"
        />
      </label>
      <button
        class="btn btn-icon btn-solid tone-success"
        type="submit"
        [attr.aria-busy]="!!waiting()"
        [disabled]="!number().trim() || !!waiting()"
        [text-tooltip]="'dial.call' | translate"
      >
        <i class="icon icon-phone" aria-hidden="true"></i>
      </button>
    </form>
  `,
  styles: ':host { display: grid; align-content: center; padding: var(--space-2) var(--space-4); }',
})
export class DialComponent implements AppComponent, KeyReceiver {
  private readonly calls = inject(CallInitiationHelper);
  protected readonly waiting = dataEventToSignal(this.calls.waiting.onChange);
  protected readonly number = signal('');

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  private readonly layout = inject(LayoutManager);
  protected readonly padOpen = computed(() => !!this.layout.getAppRef(padId));

  private readonly app = inject(AppRef);
  protected readonly inTopBar = this.app.createdInArea === 'TopBar';

  constructor() {
    this.app.setTitle('dial.title', undefined, 'icon-keypad');
    // A small window has a place of its own for it.
    if (this.inTopBar)
      this.app.setLayoutingPreferences({ sizes: [{ width: 280 }], layoutOn: ['Large', 'Medium'] });
  }

  focus(): void {
    // A phone would cover half of itself with its keyboard.
    if (!PlatformInfo.isTouch()) this.field().nativeElement.focus();
  }

  insertAtCursor(text: string, isTyped: boolean): void {
    if (!isTyped) return;
    const field = this.field().nativeElement;
    field.setRangeText(text, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end');
    this.number.set(field.value);
  }

  protected togglePad(): void {
    if (this.padOpen()) this.layout.remove(padId);
    else void this.layout.openApp('LeftBar', padId, dialpadApp);
  }

  protected dial(event: Event): void {
    event.preventDefault();
    this.calls.call(this.number(), { success: () => this.number.set('') });
  }
}
