import { booleanAttribute, Component, input, output } from '@angular/core';

/** Only whoever rests on a key means its second character. */
const holdMsecs = 1000;

/** The keys of a telephone. */
@Component({
  selector: 'dialpad',
  template: `
    @for (key of keys; track key) {
      <button
        class="btn"
        type="button"
        (pointerdown)="pressedAt = $event.timeStamp"
        (contextmenu)="$event.preventDefault()"
        (click)="enter(key, $event)"
      >
        {{ key }}
        @if (key === '0' && withPlus()) {
          <small class="muted" aria-hidden="true">+</small>
        }
      </button>
    }
  `,
  styles: ':host { display: grid; grid-template-columns: repeat(3, 1fr); gap: var(--space-2); }',
})
export class DialpadComponent {
  /** Numbers abroad begin with a plus, which the 0 gives when it is held. */
  readonly withPlus = input(false, { transform: booleanAttribute });
  readonly onEntry = output<string>();
  protected readonly keys = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '*', '0', '#'];
  protected pressedAt = 0;

  protected enter(key: string, { detail, timeStamp }: MouseEvent): void {
    // The keyboard clicks, too, but presses nothing.
    const isHeld = detail > 0 && timeStamp - this.pressedAt > holdMsecs;
    this.onEntry.emit(isHeld && key === '0' && this.withPlus() ? '+' : key);
  }
}
