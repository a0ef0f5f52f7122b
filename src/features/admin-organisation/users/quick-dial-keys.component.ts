import { Component, computed, inject, signal } from '@angular/core';
import { DaoUpdateResponse } from '#api/contract/entities';
import { QuickDialKeySetting } from '#api/messages/users';
import { QuickDialComponent } from '#features/call-screens/shared/quick-dial';
import type { QuickDial, QuickDialKeys } from '#features/calls/contract/quick-dial';
import { popupForQuickDial } from '#features/settings/contract/apps';
import { FormFieldBase } from '#ui/forms/fields/form-field';
import { FieldNotesComponent, LabelComponent } from '#ui/forms/fields/parts';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';

/** The quick dial keys of the user in the form, as they look to that user; stored with the form. */
@Component({
  selector: 'quick-dial-keys',
  imports: [FieldNotesComponent, LabelComponent, PopupAnchorDirective, QuickDialComponent, TranslatePipe],
  template: `
    <span class="line">
      <c-label class="grow" [labelData]="this" />
      @if (isOpen()) {
        <button class="btn btn-quiet btn-s" type="button" [clickPopup]="create">
          <i class="icon icon-plus" aria-hidden="true"></i>{{ 'generic.add' | translate }}
        </button>
      }
    </span>
    @if (keys().length) { <quick-dial [others]="staged" [showEditControls]="isOpen()" /> }
    <field-notes [of]="this" />
  `,
})
export class QuickDialKeysComponent extends FormFieldBase<readonly QuickDial[]> {
  private readonly pending = inject(PendingInput);
  protected readonly keys = computed(() => this.current() ?? []);
  protected readonly isOpen = computed(() => this.editing() && !this.isDisabled());

  protected readonly staged: QuickDialKeys = {
    keys: this.keys,
    saving: signal(false),
    save: async (change) => {
      this.setValue(change(this.keys()).map((key) => QuickDialKeySetting.of(key)));
      return true;
    },
    waitFor: (giveUp) => this.pending.waitFor(giveUp),
    update: async (change) => DaoUpdateResponse.of({ success: await this.staged.save(change) }),
  };
  protected readonly create = popupForQuickDial({ others: this.staged });
}
