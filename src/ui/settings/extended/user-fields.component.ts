import { Component, inject } from '@angular/core';
import { LoginService } from '../../../api/contract/login';
import type { UserRight } from '../../../api/messages/roles';
import { RightsService } from '../../shell/contract/rights';
import { TranslatePipe } from '../../widgets/translate';
import type { SectionId } from '../contract/sections';
import type { UserSetting } from '../contract/user-settings';
import { bindUserSetting, type SettingBinding } from '../shared/binding';
import { SECTION_ID } from '../shared/setting.component';
import {
  namedOptions,
  SettingChoiceComponent,
  type SettingOption,
  SettingSwitchComponent,
} from '../shared/setting-controls.component';
import { SettingDurationComponent } from '../shared/setting-duration.component';

/** One field of the user's record; with nothing said about it, it is on or off. */
interface UserField {
  readonly name: UserSetting;
  readonly hint?: boolean;
  readonly options?: readonly SettingOption<unknown>[];
  readonly isDuration?: boolean;
  readonly right?: UserRight;
}

const visibility = namedOptions('settings.visibility', 'None', 'InternalBuddies', 'Buddies');
const right = 'VoipVipFeatures';

/** By the section that shows them. */
const groups = {
  names: [{ name: 'sortPersonsByLastName' }, { name: 'sortRoutesByLastName' }],
  presenceMisc: [
    {
      name: 'chatBuddyListType',
      options: namedOptions(
        'chatBuddyListType',
        'OnlyBuddies',
        'Groups',
        'CompanyByGroups',
        'CompanyByLocation',
      ),
    },
    {
      name: 'routeBuddyListType',
      options: namedOptions(
        'routeBuddyListType',
        ...['OnlyBuddies', 'Groups', 'Location', 'CompanyByGroups', 'CompanyByLocation'],
      ),
    },
  ],
  telephonyOptions: [
    { name: 'voipForwardBackOnUnreachable', right },
    {
      name: 'voipForwardActionOnTalkingInt',
      // The server counts them in this order.
      options: ['Continue', 'ForwardBack', 'ForceCallWaiting', 'WaitSilently', 'ForwardBackOnBusy'].map(
        (action, value) => ({ value, labelKey: `settings.forwardAction.${action}` }),
      ),
      right,
    },
    { name: 'voipForwardIgnoreRedirect', right },
    { name: 'voipForwardIgnoreDnd', right },
    { name: 'voipForwardBackOnIdleMsec', isDuration: true, hint: true, right },
    { name: 'voipDialoutWithDialplan', hint: true },
  ],
  chatPrivacy: [
    {
      name: 'chatBuddyListVisibilityType',
      options: namedOptions('settings.findable', 'OnlyBuddies', 'Groups', 'Company'),
    },
    ...(
      [
        'realNameVisibility',
        'photoVisibility',
        'organizationVisibility',
        'addressVisibity',
        'emailVisibility',
        'websiteVisibility',
        'phone1Visibility',
        'phone2Visibility',
        'phone3Visibility',
        'phonePrivateVisibility',
        'mobile1Visibility',
        'mobile2Visibility',
        'mobilePrivateVisibility',
        'faxVisibility',
      ] as const
    ).map((name) => ({ name, options: visibility })),
  ],
} as const satisfies Partial<Record<SectionId, readonly UserField[]>>;

/** Settings that stand in the user's own record, and need nothing but their names. */
@Component({
  selector: 'user-fields-settings',
  host: { class: 'settings' },
  imports: [SettingChoiceComponent, SettingDurationComponent, SettingSwitchComponent, TranslatePipe],
  template: `
    @if (isPrivacy) {
      <p class="setting muted">{{ 'settings.chatPrivacy.info' | translate: name }}</p>
    }
    @for (field of fields; track field.name) {
      @if (field.options) {
        <setting-choice [label]="'settings.' + field.name" [options]="field.options" [binding]="field.choice" />
      } @else if (field.isDuration) {
        <setting-duration
          [label]="'settings.' + field.name"
          [hint]="'settings.' + field.name + '.hint'"
          [min]="0"
          [binding]="field.duration"
        />
      } @else {
        <setting-switch
          [label]="'settings.' + field.name"
          [hint]="field.hint ? 'settings.' + field.name + '.hint' : undefined"
          [binding]="field.toggle"
        />
      }
    }
  `,
})
export class UserFieldsComponent {
  private readonly rights = inject(RightsService);
  private readonly section = inject(SECTION_ID);
  protected readonly isPrivacy = this.section === 'chatPrivacy';
  protected readonly name = inject(LoginService).user.value?.userDisplayName ?? '';
  protected readonly fields = (groups[this.section as keyof typeof groups] as readonly UserField[])
    .filter((field) => !field.right || this.rights.hasRight(field.right))
    .map((field) => {
      const binding = bindUserSetting(field.name) as SettingBinding<never>;
      return {
        ...field,
        choice: binding as SettingBinding<unknown>,
        toggle: binding as SettingBinding<boolean>,
        duration: binding as SettingBinding<number>,
      };
    });
}
