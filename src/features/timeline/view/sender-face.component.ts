import { Component, input } from '@angular/core';
import { NamesPipe } from '#features/chat/shared/names.pipe';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import type { TimelineEntryGroup } from '../contract/timeline';

/** Leads from what somebody has written to their numbers. */
@Component({
  selector: 'sender-face',
  imports: [AvatarComponent, NamesPipe, PopupAnchorDirective, TranslatePipe],
  template: `
    <button type="button" tabindex="-1" [clickPopup]="card">
      <avatar
        avatarSize="Medium"
        [contactId]="group().personPresence?.personId"
        [jid]="jid()"
        [name]="group().displayText"
      />
      <span class="visually-hidden">{{ 'people.details' | translate }}: {{ group().displayText || ([jid()] | names) }}</span>
    </button>
  `,
  styles: 'button { display: block; cursor: pointer; }',
})
export class SenderFaceComponent {
  readonly group = input.required<TimelineEntryGroup>();

  protected readonly card = popupForDialCard(() => ({
    jid: this.jid(),
    personId: this.group().personPresence?.personId,
  }));

  protected jid(): string | undefined {
    const { jid, personPresence } = this.group();
    return personPresence?.jid ?? jid;
  }
}
