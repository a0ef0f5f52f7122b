import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallControlService } from '#features/calls/contract/calls';
import { dndWithoutMessage, writtenMessage } from '#features/people/contract/status-messages';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { bindRequest } from './binding';
import { IncomingDeviceInfoComponent } from './incoming-device-info.component';
import { type OptionSelectChange, OptionSelectComponent, type StatusOption } from './option-select.component';
import { quietLines } from './quiet-lines';
import { SettingNameComponent } from './setting.component';

type PhoneStatus = 'Online' | 'Dnd';

/** Some lines may be silent though the others ring. */
type ChosenStatus = OptionSelectChange<PhoneStatus> & { readonly isPartial?: boolean };

/** Whether the user's phones ring, with a message for those who see it. */
@Component({
  selector: 'manage-phone-status',
  imports: [IncomingDeviceInfoComponent, OptionSelectComponent, SettingNameComponent, TranslatePipe],
  template: `
    <div class="setting" [attr.aria-busy]="status.processing()">
      <setting-name
        label="settings.phoneStatus"
        [hint]="brief() ? undefined : 'settings.phoneStatus.message.hint'"
        [problem]="status.problem?.()"
      />
      <option-select
        [attr.aria-label]="'settings.phoneStatus' | translate"
        [brief]="brief()"
        [options]="options()"
        [value]="status.value()?.selection"
        [refused]="!!status.problem?.()"
        [disabled]="!mayChange()"
        [isPartial]="!!status.value()?.isPartial"
        (valueChange)="status.set($event)"
        (textChange)="prepare($event)"
      />
    </div>
    @if (!brief()) {
      <incoming-device-info />
    }
  `,
  styles: 'option-select { flex: 1 1 22rem; }',
})
export class ManagePhoneStatusComponent {
  /** In a menu that says elsewhere what happens to calls. */
  readonly brief = input(false, { transform: booleanAttribute });

  private readonly calls = inject(CallControlService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  private readonly settings = inject(CallControlSettingsService);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);

  protected readonly mayChange = computed(() => !!this.rights()?.has('EditOwnVoipProfiles'));
  protected readonly status = bindRequest<ChosenStatus>(
    computed(() => {
      const { dnd, dndMessage = '', onlineMessage = '' } = this.chosen() ?? {};
      if (dnd) return { selection: 'Dnd', value: dndMessage };
      const isPartial = quietLines(this.telephony() ?? {}) === 'Some';
      return { selection: 'Online', value: onlineMessage, ...(isPartial && { isPartial }) };
    }),
    ({ selection, value }) =>
      selection === 'Dnd'
        ? this.calls.setDnd(true, value || dndWithoutMessage)
        : this.calls.setDnd(false, value),
    { errorKey: 'profile.routing.dnd.failed' },
  );
  protected readonly options = computed((): readonly StatusOption<PhoneStatus>[] => {
    const { selection, value } = this.status.value() ?? {};
    const messageOf = (status: PhoneStatus, stored: string | undefined) =>
      writtenMessage(selection === status ? value : stored);
    return [
      {
        value: 'Online',
        labelKey: 'phone.status.online',
        iconCssClass: 'presence presence-online',
        type: 'Text',
        editValue: messageOf('Online', this.chosen()?.onlineMessage),
        textEditPlaceholderLabelKey: 'phone.status.message.online.placeholder',
      },
      {
        value: 'Dnd',
        labelKey: 'phone.status.dnd',
        iconCssClass: 'presence presence-dnd',
        type: 'Text',
        editValue: messageOf('Dnd', this.chosen()?.dndMessage),
        textEditPlaceholderLabelKey: 'phone.status.message.dnd.placeholder',
      },
    ];
  });
  private readonly prepared = injectRequest();

  /** Words for another time. */
  protected prepare({ selection, value }: OptionSelectChange<PhoneStatus>): void {
    const name = selection === 'Dnd' ? 'dndMessage' : 'onlineMessage';
    void this.prepared.run(() => this.settings.updateSettings({ [name]: value }), 'settings.notStored');
  }
}
