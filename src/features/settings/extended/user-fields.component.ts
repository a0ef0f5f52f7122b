import { Component, inject, input } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { UserRight } from '#api/messages/roles';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SectionId } from '../contract/sections';
import type { UserSetting } from '../contract/user-settings';
import { SettingDurationComponent } from '../setting-duration.component';
import { SettingMoreComponent } from '../setting-more.component';
import { bindUserSetting, type SettingBinding } from '../shared/binding';
import { SECTION_ID } from '../shared/setting.component';
import {
  namedOptions,
  SettingChoiceComponent,
  type SettingOption,
  SettingSwitchComponent,
} from '../shared/setting-controls.component';

/** One field of the user's record; with nothing said about it, it is on or off. */
interface UserField {
  readonly name: UserSetting;
  readonly hint?: boolean;
  readonly options?: readonly SettingOption<unknown>[];
  readonly isDuration?: boolean;
  readonly right?: UserRight;
  readonly isRare?: boolean;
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
        'emailVisibility',
        'phone1Visibility',
        'mobile1Visibility',
      ] as const
    ).map((name) => ({ name, options: visibility })),
    ...(
      [
        'addressVisibity',
        'websiteVisibility',
        'phone2Visibility',
        'phone3Visibility',
        'phonePrivateVisibility',
        'mobile2Visibility',
        'mobilePrivateVisibility',
        'faxVisibility',
      ] as const
    ).map((name) => ({ name, options: visibility, isRare: true })),
  ],
} as const satisfies Partial<Record<SectionId, readonly UserField[]>>;

/** With what its control changes, which depends on the kind. */
interface BoundField extends UserField {
  readonly choice: SettingBinding<unknown>;
  readonly toggle: SettingBinding<boolean>;
  readonly duration: SettingBinding<number>;
}

@Component({
  selector: 'user-field',
  host: { class: 'settings' },
  imports: [SettingChoiceComponent, SettingDurationComponent, SettingSwitchComponent],
  template: `
    @let label = 'settings.' + field().name;
    @let hint = field().hint ? label + '.hint' : undefined;
    @if (field().options; as options) {
      <setting-choice [asList]="true" [label]="label" [hint]="hint" [options]="options" [binding]="field().choice" />
    } @else if (field().isDuration) {
      <setting-duration [label]="label" [hint]="hint" [min]="0" [binding]="field().duration" />
    } @else {
      <setting-switch [label]="label" [hint]="hint" [binding]="field().toggle" />
    }
  `,
})
class UserFieldComponent {
  readonly field = input.required<BoundField>();
}

/** Settings that stand in the user's own record, and need nothing but their names. */
@Component({
  selector: 'user-fields-settings',
  host: { class: 'settings' },
  imports: [EntityDisplayComponent, SettingMoreComponent, TranslatePipe, UserFieldComponent],
  template: `
    @if (isPrivacy) {
      <div class="setting muted">
        <p>
          {{ 'settings.chatPrivacy.info' | translate }}
          {{ 'settings.chatPrivacy.source' | translate }}
          <entity-display
            className="User"
            [id]="user()?.userId ?? 0"
            [showIcon]="true"
            [fallback]="user()?.userDisplayName ?? ''"
          />
        </p>
      </div>
    }
    @for (field of usual; track field.name) { <user-field [field]="field" /> }
    @if (rare.length) {
      <setting-more>
        @for (field of rare; track field.name) { <user-field [field]="field" /> }
      </setting-more>
    }
  `,
})
export class UserFieldsComponent {
  private readonly rights = inject(RightsService);
  private readonly section = inject(SECTION_ID);
  protected readonly isPrivacy = this.section === 'chatPrivacy';
  protected readonly user = dataEventToSignal(inject(LoginService).user);
  private readonly fields = (groups[this.section as keyof typeof groups] as readonly UserField[])
    .filter((field) => !field.right || this.rights.hasRight(field.right))
    .map((field): BoundField => {
      const binding = bindUserSetting(field.name) as SettingBinding<never>;
      return { ...field, choice: binding as SettingBinding<unknown>, toggle: binding, duration: binding };
    });
  protected readonly usual = this.fields.filter(({ isRare }) => !isRare);
  protected readonly rare = this.fields.filter(({ isRare }) => isRare);
}
