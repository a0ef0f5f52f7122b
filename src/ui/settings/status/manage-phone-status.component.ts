import { Component, computed, inject } from '@angular/core';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { CallControlService } from '../../calls/contract/calls';
import { writtenMessage } from '../../people/contract/status-messages';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { bindRequest } from '../shared/binding';
import { IncomingDeviceInfoComponent } from '../shared/incoming-device-info.component';
import { phoneMessage } from '../shared/phone-message';
import { SettingChoiceComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';

interface PhoneState {
  readonly dnd: boolean;
  readonly message: string;
}

/** Whether the user's phones ring, with a message for those who see it. */
@Component({
  selector: 'manage-phone-status',
  imports: [IncomingDeviceInfoComponent, SettingChoiceComponent, SettingTextComponent],
  template: `
    <incoming-device-info />
    <setting-choice label="settings.phoneStatus" [options]="options" [binding]="dnd" [disabled]="!mayChange()" />
    <setting-text
      label="settings.statusMessage"
      hint="settings.phoneStatus.message.hint"
      [placeholder]="dnd.value() ? 'profile.placeholder.dnd' : ''"
      [binding]="message"
      [disabled]="!mayChange()"
    />
  `,
})
export class ManagePhoneStatusComponent {
  private readonly calls = inject(CallControlService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly chosen = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);

  protected readonly options = [
    { value: false, labelKey: 'settings.phoneStatus.online' },
    { value: true, labelKey: 'settings.phoneStatus.dnd' },
  ];
  protected readonly mayChange = computed(() => !!this.rights()?.has('EditOwnVoipProfiles'));

  private readonly state = bindRequest<PhoneState>(
    computed(() => this.stateFor(!!this.chosen()?.dnd)),
    ({ dnd, message }) => this.calls.setDnd(dnd, message),
    { errorKey: 'profile.routing.dnd.failed' },
  );
  private readonly common = { processing: this.state.processing, problem: this.state.problem };
  protected readonly dnd = {
    ...this.common,
    value: computed(() => this.state.value()?.dnd),
    set: (dnd: boolean) => this.state.set(this.stateFor(dnd)),
  };
  protected readonly message = {
    ...this.common,
    value: computed(() => writtenMessage(this.state.value()?.message)),
    set: (message: string) => this.state.set({ dnd: !!this.dnd.value(), message }),
  };

  private stateFor(dnd: boolean): PhoneState {
    return { dnd, message: phoneMessage(this.chosen(), dnd) };
  }
}
