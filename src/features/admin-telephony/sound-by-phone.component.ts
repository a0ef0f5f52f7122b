import { Component, computed, inject } from '@angular/core';
import type { SoundFile } from '#api/messages/sound-files';
import { PhoneNumberDisplayComponent } from '#features/people/shared/phone-number.component';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { TranslatePipe } from '#ui/widgets/translate';

/** Calls the announcement, to hear it as callers do. */
@Component({
  selector: 'sound-by-phone',
  imports: [PhoneNumberDisplayComponent, TranslatePipe],
  template: `
    @if (id(); as id) {
      <phone-number [value]="'MediaFile' + id" [displayValue]="'soundFile.listenByPhone' | translate" />
    }
  `,
})
export class SoundByPhoneComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly id = computed(() => {
    const [sound, other] = this.form().objects() as readonly SoundFile[];
    return this.form().modify() || other || !sound?.mimeDocuments?.length ? 0 : sound.id;
  });
}
