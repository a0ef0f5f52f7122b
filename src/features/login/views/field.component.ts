import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  model,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '#ui/widgets/translate';
import type { ErrorPlace } from '../login-errors';
import { LoginPage } from '../login-page';

let count = 0;

/** A text field of the login with its label, and with the failures that belong to it. */
@Component({
  selector: 'login-field',
  imports: [TranslatePipe],
  host: { class: 'field' },
  template: `
    <label [for]="id">{{ label() | translate }}</label>
    <span class="with-icon">
      <input
        #field
        class="input"
        autocapitalize="off"
        spellcheck="false"
        [id]="id"
        [type]="shown() ? 'text' : type()"
        [autocomplete]="autocomplete()"
        [value]="value()"
        [readOnly]="page.processing()"
        [attr.aria-invalid]="errors().length > 0"
        [attr.aria-describedby]="errors().length ? id + '-error' : hint() ? id + '-hint' : null"
        (input)="value.set(field.value)"
      />
      @if (type() === 'password') {
        <button
          class="btn btn-icon btn-quiet end"
          type="button"
          [attr.aria-label]="(shown() ? 'login.hidePassword' : 'login.showPassword') | translate"
          (click)="shown.set(!shown())"
        >
          <i [class]="'icon ' + (shown() ? 'icon-eye-off' : 'icon-eye')" aria-hidden="true"></i>
        </button>
      }
    </span>
    @if (errors().length) {
      <div [id]="id + '-error'" role="alert">
        @for (error of errors(); track error.key) {
          <p class="error">
            <i class="icon icon-error" aria-hidden="true"></i>{{ error.key | translate: error.args }}
          </p>
        }
      </div>
    } @else if (hint(); as hint) {
      <small class="muted" [id]="id + '-hint'">{{ hint | translate }}</small>
    }
  `,
})
export class LoginFieldComponent {
  readonly label = input.required<string>();
  readonly type = input<'text' | 'password' | 'url'>('text');
  readonly autocomplete = input('off');
  readonly place = input<ErrorPlace>();
  /** The key of a text for whoever does not know what to enter. */
  readonly hint = input<string>();
  readonly value = model.required<string>();

  protected readonly page = inject(LoginPage);
  protected readonly id = `login-field-${count++}`;
  protected readonly shown = signal(false);
  protected readonly errors = computed(() => {
    const place = this.place();
    return place ? this.page.errorsAt(place) : [];
  });

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    // What was wrong is most often typed anew.
    afterRenderEffect(() => {
      const field = this.field().nativeElement;
      if (this.errors().length && field === document.activeElement) field.select();
    });
  }

  focus(): void {
    this.field().nativeElement.focus();
  }
}
