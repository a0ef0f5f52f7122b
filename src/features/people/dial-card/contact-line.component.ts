/*
 * Shows one way to reach somebody and decides by its type what a click does. A phone number is
 * handed to the parent, a chat address or fax number runs an action, an e-mail address or web
 * address becomes a link, and the rest is plain text. The template tries these in that order and
 * takes the first that applies. Actions tell the parent through onLeave that the user has moved
 * on.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { RoomService } from '#features/chat/contract/rooms';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { NotificationService } from '#ui/frame/contract/notifications';
import { KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { linkTo } from '../shared/links';
import { OpenPersonService } from '../shared/open-person';
import { injectSendFax } from '../shared/send-fax';
import type { ContactLine } from './card-lines';

/** One line of a dial card. A number is chosen by a click; whatever it is can be copied. */
@Component({
  selector: 'contact-line',
  imports: [KeyListItemDirective, ClipboardButtonComponent, TranslatePipe],
  host: { class: 'row', '[attr.aria-current]': 'selected() || null' },
  template: `
    <i [class]="'icon icon-' + data().icon + ' ' + (tone() ?? 'muted')" aria-hidden="true"></i>
    @if (data().type === 'PhoneNumber') {
      <button
        ui-key-item
        class="row-main"
        type="button"
        [attr.aria-pressed]="selected()"
        (click)="onPhoneNumberSelect.emit(data().value)"
      >
        <span class="num cut" [title]="data().value">{{ data().value }}</span>
        <small>{{ data().label || (data().labelKey | translate) }}{{ note() && ' · ' + note() }}</small>
      </button>
    } @else if (action(); as act) {
      <button ui-key-item class="row-main" type="button" (click)="act()">
        <span class="num cut" [title]="data().value">{{ data().value }}</span>
        <small>{{ data().labelKey | translate }}</small>
      </button>
    } @else if (link(); as url) {
      <a ui-key-item class="row-main" rel="noopener noreferrer" target="_blank" [href]="url">
        <span class="cut" [title]="data().value">{{ data().value }}</span>
        <small>{{ data().labelKey | translate }}</small>
      </a>
    } @else {
      <div class="row-main">
        <span class="num cut" [title]="data().value">{{ data().value }}</span>
        <small>{{ data().labelKey | translate }}</small>
      </div>
    }
    <span class="row-end">
      <ng-content />
      <span class="row-actions">
        <clipboard-button [text]="data().value" (onError)="reportCopyFailure($event)" />
      </span>
    </span>
  `,
  styles: `
    .icon[class*='tone-'] { color: var(--tone); }
    a.row-main { color: inherit; text-decoration: none; }
    a.row-main::after { content: ''; position: absolute; inset: 0; }
  `,
})
export class ContactLineComponent {
  /**
   * Its type drives both the template and the computed signals below.
   */
  readonly data = input.required<ContactLine>();
  /** As in "tone-success": whether the telephone can be reached. */
  readonly tone = input<string>();
  /** What else there is to know about the number. */
  readonly note = input('');
  /** The number that the card calls. */
  readonly selected = input(false);
  /**
   * The line does not remember the choice; the parent has to hand it back through selected.
   */
  readonly onPhoneNumberSelect = output<string>();
  /** The user goes on elsewhere. */
  readonly onLeave = output();

  private readonly login = inject(LoginService);
  /**
   * Null where no timeline is provided, hence the ?. at its use; the same goes for rooms.
   */
  private readonly timelines = inject(TimelineOpenService, { optional: true });
  private readonly rooms = inject(RoomService, { optional: true });
  private readonly opening = inject(OpenPersonService);
  private readonly sendFax = injectSendFax();
  private readonly notifications = inject(NotificationService);
  /**
   * Undefined for other types, which sends the template on to its last branch.
   */
  protected readonly link = computed(() => {
    const { type, value } = this.data();
    return type === 'Email' || type === 'Url' ? linkTo[type](value, this.login.baseUrl) : undefined;
  });

  /** What a click does where it leads to no page. */
  protected readonly action = computed(() => {
    const { type, value } = this.data();
    // Returns a function and runs nothing yet; the template calls it on the click.
    if (type === 'Jid') return () => this.openChat(value);
    // The local constant keeps its narrowed type inside the function below, which a property of
    // this would lose.
    const { sendFax } = this;
    // A fax number without a way to send faxes gets no action, and as link has nothing for it
    // either, it stays plain text.
    if (type !== 'FaxNumber' || !sendFax) return undefined;
    return () => {
      sendFax(value);
      this.onLeave.emit();
    };
  });

  /**
   * An address for which the room service has no presence at hand is opened as a person, as is any
   * address where there is no room service.
   */
  private openChat(jid: string): void {
    const isRoom = this.rooms?.getChatRoomPresenceCached(jid);
    if (isRoom) void this.timelines?.openForRoom(jid);
    else void this.opening.openPerson({ jid });
    // Sent at once, without waiting for the chat to open.
    this.onLeave.emit();
  }

  /**
   * The clipboard button only reports its error, so the message for the user comes from here.
   */
  protected reportCopyFailure(error: unknown): void {
    this.notifications.publishError(error, { key: 'app.clipboard.copy.failed' });
  }
}
