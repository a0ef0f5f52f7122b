import { Component, computed } from '@angular/core';
import { TranslatePipe } from '../../widgets/translate';
import { ExampleComponent } from './example';
import { type FormPicture, formPictures } from './form-pictures';

/** A form as it looks, with sample values in it; it stores nothing. */
@Component({
  selector: 'form-picture',
  imports: [TranslatePipe],
  template: `
    @let form = picture();
    @if (form.title) { <h4 class="title">{{ form.title | translate }}</h4> }
    @for (field of form.fields; track $index) {
      @switch (field.kind) {
        @case ('switch') {
          <label class="setting">
            <span>{{ field.label | translate }}</span>
            <input class="switch" type="checkbox" role="switch" [checked]="!!field.on" />
          </label>
        }
        @case ('button') {
          <button class="btn" type="button">{{ field.label | translate }}</button>
        }
        @case ('area') {
          <label class="field"><span class="label">{{ field.label | translate }}</span><textarea class="input" rows="3"></textarea></label>
        }
        @default {
          <label class="field">
            <span class="label">{{ field.label | translate }}</span>
            <span [class.select]="field.kind === 'choice' || field.kind === 'lookup'">
              <input class="input" readonly [value]="field.text ?? (field.value ? (field.value | translate) : '')" />
              @if (field.kind === 'choice' || field.kind === 'lookup') {
                <i class="icon icon-chevron-down" aria-hidden="true"></i>
              }
            </span>
          </label>
        }
      }
    }
  `,
  styles:
    ':host { display: grid; gap: var(--space-3); justify-items: start; } :host > :not(button) { width: 100%; max-width: 28rem; }',
})
export class FormPictureComponent extends ExampleComponent {
  protected readonly picture = computed((): FormPicture => formPictures[this.name()] ?? { fields: [] });
}
