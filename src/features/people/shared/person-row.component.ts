import { Component, computed, inject, input, output } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { TranslateService } from '#foundation/contract/texts';
import { UsedLanguage } from '#ui/frame/contract/language';
import type { PopupSettings } from '#ui/frame/contract/popup';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import type { PersonPresence } from '../contract/presence';
import { AvatarComponent } from './avatar.component';
import { presenceSignOf } from './presence-sign';
import { describePresence } from './presence-text';
import { RowPictureComponent } from './row-picture.component';

/** Somebody in a list; what is put inside stands at the end of the row. The list around it is a `ui-key-list`. */
@Component({
  selector: 'person-row',
  imports: [KeyListItemDirective, AvatarComponent, RowPictureComponent],
  host: {
    class: 'row',
    '[class.row-ringing]': `person().ringingStatus === 'RingingIncoming'`,
    '[class.is-unread]': 'person().numberOfUnreadMessages > 0',
    '[attr.aria-current]': 'selected() || null',
  },
  template: `
    <row-picture [popup]="card()">
      <avatar
        showIndicator
        [contactId]="person().personId"
        [jid]="person().jid"
        [name]="person().displayName"
        [person]="person()"
      />
    </row-picture>
    <button
      type="button"
      ui-key-item
      class="row-main"
      (click)="open.emit($event)"
      (dblclick)="openTwice.emit($event)"
    >
      <span class="row-name" [title]="person().displayName">{{ person().displayName }}</span>
      <span class="visually-hidden">&ngsp;{{ state() }}</span>
      @if (secondLine(); as line) {
        <small [title]="line">{{ line }}</small>
      }
    </button>
    <span class="row-end"><ng-content /></span>
  `,
})
export class PersonRowComponent {
  readonly person = input.required<PersonPresence>();
  /** In place of what the person is doing. */
  readonly detail = input<string>();
  readonly selected = input(false);
  /** Everything about the person. */
  readonly card = input<PopupSettings>();
  readonly open = output<MouseEvent>();
  readonly openTwice = output<MouseEvent>();

  private readonly texts = inject(TranslateService);
  private readonly language = inject(UsedLanguage);
  private readonly user = dataEventToSignal(inject(LoginService).user);

  /** What sign and number beside the name show; whoever hears the row gets them with it. */
  protected readonly state = computed(() => {
    this.language();
    const { numberOfUnreadMessages: unread } = this.person();
    const sign = presenceSignOf(this.person());
    const state = sign && this.texts.getTranslation(`presence.${sign}`);
    // As in "On a call with Ruth".
    const isSaid = !!state && this.secondLine().includes(state);
    const news = unread && this.texts.getTranslation('people.unread', [`${unread}`]);
    return [!isSaid && state, news].filter(Boolean).join(', ');
  });

  protected readonly secondLine = computed(() => {
    this.language();
    return this.detail() ?? describePresence(this.person(), this.texts, this.user()?.userPersonId);
  });
}
