import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  inject,
  input,
  numberAttribute,
  output,
  signal,
} from '@angular/core';
import { PlatformInfo } from '#foundation/contract/client';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ContentLink, linkTypeOf } from '../contract/content-link';
import { StringFieldType } from '../contract/field-types';
import { FormFieldBase } from './form-field';
import { FieldNotesComponent, LabelComponent } from './parts';

/** A text of one line or several, or a password. */
@Component({
  selector: 'text-edit',
  imports: [FieldNotesComponent, LabelComponent, NgComponentOutlet, TooltipDirective, TranslatePipe],
  template: `
    <c-label [labelData]="this" />
    @if (!editing() && linkType(); as type) {
      <p class="address"><ng-container *ngComponentOutlet="contentLink!; inputs: { type, value: current() }" /></p>
    } @else if (!editing()) {
      <p class="text" [class.muted]="!shownText()" [class.code]="monospaced()">{{ password() && shownText() ? '•••••••••' : shownText() || '–' }}</p>
    } @else if (multiline()) {
      <textarea
        #area
        class="input"
        [class.code]="monospaced()"
        [id]="id"
        [rows]="multilineRowCount()"
        [value]="current() ?? ''"
        [placeholder]="placeholder() || placeholderText()"
        [disabled]="isDisabled()"
        [attr.aria-invalid]="hasErrors() || null"
        (input)="write(area.value)"
        (focus)="enter()"
        (blur)="leave()"
      ></textarea>
    } @else {
      <span class="with-icon">
        <input
          #input
          class="input"
          [class.code]="monospaced()"
          [id]="id"
          [type]="password() && !showPassword() ? 'password' : 'text'"
          [autocomplete]="password() ? 'new-password' : 'off'"
          [value]="current() ?? ''"
          [placeholder]="placeholder() || placeholderText()"
          [disabled]="isDisabled()"
          [attr.list]="suggestions().length ? id + '-suggestions' : null"
          [attr.aria-invalid]="hasErrors() || null"
          (input)="write(input.value)"
          (focus)="enter()"
          (blur)="leave()"
          (keyup.enter)="onEnter.emit()"
        />
        @if (password()) {
          <button
            class="btn btn-icon btn-quiet btn-s end"
            type="button"
            [text-tooltip]="(showPassword() ? 'form.password.hide' : 'form.password.show') | translate"
            (click)="showPassword.set(!showPassword())"
          >
            <i [class]="'icon icon-eye' + (showPassword() ? '-off' : '')" aria-hidden="true"></i>
          </button>
        }
        @if (suggestions().length) {
          <datalist [id]="id + '-suggestions'">
            @for (text of suggestions(); track text) { <option [value]="text"></option> }
          </datalist>
        }
      </span>
    }
    <field-notes [of]="this" />
  `,
  styles: `
    .text { white-space: pre-wrap; }
    .address { overflow-wrap: anywhere; }
    .code { font-family: monospace; }
  `,
})
export class TextEditComponent extends FormFieldBase<string> {
  readonly multiline = input(false, { transform: booleanAttribute });
  readonly multilineRowCount = input(4, { transform: numberAttribute });
  readonly password = input(false, { transform: booleanAttribute });
  readonly monospaced = input(false, { transform: booleanAttribute });
  readonly placeholder = input('');
  readonly suggestions = input<readonly string[]>([]);
  /** Written to read it more easily, and no part of the value, such as the colons of a hardware address. */
  readonly ignored = input<RegExp>();
  readonly minLength = input<number>();
  readonly maxLength = input<number>();

  readonly onEnter = output();
  /** The text, when the field is left after a change. */
  readonly valueChangeOnBlur = output<string>();

  /** Only for a finger: with a mouse, people mark an address to copy it. */
  protected readonly contentLink = PlatformInfo.isTouch() ? inject(ContentLink, { optional: true }) : null;
  protected readonly linkType = computed(() => {
    const type = this.type();
    const isOne = !!this.current() && this.shownText() === this.current();
    return this.contentLink && isOne && type instanceof StringFieldType
      ? linkTypeOf(type.content?.contentType)
      : undefined;
  });

  protected readonly showPassword = signal(false);
  private atFocus?: string;

  protected write(written: string): void {
    const text = written.replaceAll(this.ignored() ?? '', '');
    if (this.keepsAll(!text)) return;
    const type = this.type();
    // Where the server takes no blank text, it is nothing.
    const isNothing = !text && type instanceof StringFieldType && type.nullAllowed && !type.allowEmptyString;
    this.setValue(isNothing ? undefined : text);
    const [min = 0, max = Number.POSITIVE_INFINITY] = [this.minLength(), this.maxLength()];
    if (text.length > max) this.refuse({ maxlength: { requiredLength: max, actualLength: text.length } });
    if (text.length < min) this.refuse({ minlength: { requiredLength: min, actualLength: text.length } });
  }

  protected enter(): void {
    this.atFocus = this.current();
  }

  protected leave(): void {
    const text = this.current() ?? '';
    if (text !== (this.atFocus ?? '')) this.valueChangeOnBlur.emit(text);
  }
}
