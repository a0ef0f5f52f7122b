import { Component, computed, inject } from '@angular/core';
import { VcardAddress, VcardPerson } from '#api/messages/presence';
import { CallDisplayComponent } from '#features/call-screens/shared/cards';
import { ownStatusApp, presenceMenuApp, statusPanelApp } from '#features/people/contract/apps';
import { dialCardApp, type VcardPhoneNumber } from '#features/people/contract/dial-card';
import { PersonRowComponent } from '#features/people/shared/person-row.component';
import { examplePerson } from '#features/tour/shared/examples';
import { TranslateService } from '#foundation/contract/texts';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import { AvatarPictureComponent, type PresenceSign } from '#ui/widgets/avatar';
import { KeyListDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';
import { createDocuCallData } from './sample-calls';

const signs: readonly PresenceSign[] = [
  'online',
  'chat',
  'redirected',
  'away',
  'phone',
  'ringing',
  'busy',
  'dnd',
  'offline',
];

/** What the sign at somebody's picture says. */
@Component({
  selector: 'presence-signs',
  imports: [AvatarPictureComponent, TranslatePipe],
  template: `
    @for (sign of signs; track sign) {
      <div class="line"><ui-avatar [name]="person" [presence]="sign" />{{ 'presence.' + sign | translate }}</div>
    }
  `,
  styles: `
    :host { display: grid; grid-template-columns: repeat(auto-fill, minmax(11rem, 1fr)); gap: var(--space-3); }
  `,
})
export class PresenceSignsComponent extends ExampleComponent {
  protected readonly signs = signs;
  protected readonly person = inject(TranslateService).getTranslation('tour.person.name');
}

/** What the card's menu can hold, by the parameter with which a page shows it. */
const cardMenu = [
  { parameter: 'forward', icon: 'icon-forward', label: 'people.forwardHere' },
  { parameter: 'addContact', icon: 'icon-plus', label: 'app.dial-card.add-to-contact' },
  { parameter: 'showInviteControls', icon: 'icon-plus', label: 'people.invite' },
  { parameter: 'pendingOut', icon: 'icon-clock', label: 'people.invite.sent' },
] as const;

/** The card of a person, or of a number that nobody has saved yet. */
@Component({
  selector: 'dial-card-example',
  imports: [InlineAppComponent, TranslatePipe],
  template: `
    <inline-app [appType]="app" [appSettings]="settings()" />
    @if (parameters()['showCallJustification']) {
      <input class="input" [placeholder]="'app.dial-card.call-justification' | translate" />
    }
    @if (menu().length) {
      <div class="popup menu">
        @for (entry of menu(); track entry.label) {
          <span class="menu-item">
            <i [class]="'icon ' + entry.icon" aria-hidden="true"></i>{{ entry.label | translate: caller }}
          </span>
        }
      </div>
    }
  `,
  styles: '.menu { width: fit-content; margin: var(--space-2) 0 0 auto; }',
})
export class DialCardExampleComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly app = dialCardApp;
  protected readonly caller = this.texts.getTranslation('tour.person.extra.name.2');
  protected readonly menu = computed(() => cardMenu.filter(({ parameter }) => this.parameters()[parameter]));
  protected readonly settings = computed((): VcardPhoneNumber => {
    const { notBuddy } = this.parameters();
    const options = { noOneClickDial: true };
    if (this.name() === 'dial-number') return { phoneNumber: '+49 221 5550123', options };
    const fullName = this.texts.getTranslation(notBuddy ? 'tour.person.extra.name' : 'tour.person.name');
    const [firstName, ...lastNames] = fullName.split(' ');
    const personAddress = VcardAddress.of({
      phone1: '+49 1234567890',
      email: this.texts.getTranslation('tour.person.jid'),
    });
    return {
      vcard: VcardPerson.of({
        fullDisplay: fullName,
        firstName,
        lastName: lastNames.join(' '),
        personAddress,
      }),
      options,
    };
  });
}

@Component({
  selector: 'invitation-example',
  imports: [AvatarPictureComponent, TranslatePipe],
  template: `
    <h4 class="title">{{ 'app.presence.buddy.add' | translate }}</h4>
    <input class="input" [placeholder]="'people.search.contact' | translate" />
    @for (person of people; track person) {
      @let name = 'tour.person.' + person | translate;
      <div class="row"><ui-avatar [name]="name" /><span class="row-main row-name">{{ name }}</span></div>
    }
  `,
})
export class InvitationExampleComponent extends ExampleComponent {
  protected readonly people = ['name', 'female.name', 'extra.name'];
}

@Component({
  selector: 'presence-menu-example',
  imports: [InlineAppComponent, TranslatePipe],
  template: `
    <h4 class="title">{{ 'app.presence.menu' | translate }}</h4>
    <inline-app [appType]="app" />
  `,
})
export class PresenceMenuExampleComponent extends ExampleComponent {
  protected readonly app = presenceMenuApp;
}

/** Somebody who is being called, and the call. */
@Component({
  selector: 'person-with-call',
  imports: [CallDisplayComponent, KeyListDirective, PersonRowComponent],
  template: `
    <div ui-key-list><person-row [person]="person" /></div>
    <hr />
    <call-display [call]="call" [floating]="false" />
  `,
  styles: 'hr { margin-block: var(--space-3); border: 0; border-top: 1px solid var(--border); }',
})
export class PersonWithCallComponent extends ExampleComponent {
  private readonly texts = inject(TranslateService);
  protected readonly person = examplePerson((key) => this.texts.getTranslation(key));
  protected readonly call = createDocuCallData(this.texts);
}

/** The reader's own status, as it stands in the top bar, and on request what opens there. */
@Component({
  selector: 'own-status-example',
  imports: [InlineAppComponent],
  template: `
    <inline-app class="ink" [appType]="app" />
    @if (parameters()['showProfile']) { <inline-app [appType]="panel" /> }
  `,
  styles: '.ink { display: block; padding: var(--space-2); border-radius: var(--radius-m); }',
})
export class OwnStatusExampleComponent extends ExampleComponent {
  protected readonly app = ownStatusApp;
  protected readonly panel = statusPanelApp;
}
