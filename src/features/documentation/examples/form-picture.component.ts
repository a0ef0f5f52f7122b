import { Component, computed, inject } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';
import { type FormPicture, formPictures, type PictureField } from './form-pictures';

/** A form as it looks, with sample values in it; it stores nothing. */
@Component({
  selector: 'form-picture',
  imports: [TranslatePipe],
  template: `
    @let form = picture();
    @if (form.title) { <h4 class="title">{{ form.title | translate }}</h4> }
    @if (form.caption) { <p>{{ form.caption | translate }}</p> }
    @for (field of form.fields; track $index) {
      @switch (field.kind) {
        @case ('switch') {
          <label class="setting">
            <span>
              {{ field.label | translate }}
              @if (field.hint) { <small>{{ field.hint | translate }}</small> }
            </span>
            <input class="switch" type="checkbox" role="switch" [checked]="!!field.on" />
          </label>
        }
        @case ('button') {
          <button class="btn" type="button">{{ field.label | translate }}</button>
        }
        @case ('options') {
          <div class="field">
            <span class="label">{{ field.label | translate }}</span>
            <div class="line">
              @for (option of field.values; track option) {
                <button class="btn btn-s" type="button" [attr.aria-pressed]="$index === field.on">{{ option | translate }}</button>
              }
            </div>
          </div>
        }
        @default {
          <label class="field">
            <span class="label">{{ field.label | translate }}</span>
            @if (field.kind === 'area') {
              <textarea class="input" rows="3" readonly>{{ textIn(field) }}</textarea>
            } @else {
              <span [class.select]="field.kind !== 'text'">
                <input class="input" readonly [value]="textIn(field)" />
                @if (field.kind !== 'text') { <i class="icon icon-chevron-down" aria-hidden="true"></i> }
              </span>
            }
            @if (field.hint) { <span class="hint">{{ field.hint | translate }}</span> }
          </label>
        }
      }
    }
  `,
  styles: `
    :host { display: grid; gap: var(--space-3); justify-items: start; width: 28rem; max-width: 100%; }
    :host > :not(button) { width: 100%; }
    .line { flex-wrap: wrap; }
  `,
})
export class FormPictureComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly picture = computed((): FormPicture => formPictures[this.name()] ?? { fields: [] });

  protected textIn({ values, text = '' }: PictureField): string {
    return values?.map((key) => this.texts.getTranslation(key, text)).join(', ') ?? text;
  }
}
