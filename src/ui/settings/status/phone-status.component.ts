import { Component, computed, inject } from '@angular/core';
import { CallControlSettingsService } from '../../calls/contract/call-control-settings';
import { CallControlService } from '../../calls/contract/calls';
import { StatusAppService } from '../../chat/contract/own-status';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { TranslatePipe } from '../../widgets/translate';
import { bindRequest } from '../shared/binding';
import { SettingChoiceComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';

interface PhoneState {
  readonly dnd: boolean;
  readonly message: string;
}

/** Whether the user's phones ring, with a message for those who see it. */
@Component({
  selector: 'phone-status-settings',
  imports: [SettingChoiceComponent, SettingTextComponent, TranslatePipe],
  template: `
    @if (isUnreachable()) {
      <div class="setting tone-warning" role="status">
        <div class="line">
          <i class="icon icon-warning" aria-hidden="true"></i>
          <span>{{ 'settings.phone.unreachable' | translate }}</span>
        </div>
      </div>
    }
    <setting-choice label="settings.phoneStatus" [options]="options" [binding]="dnd" [disabled]="!mayChange()" />
    <setting-text
      label="settings.statusMessage"
      hint="settings.phoneStatus.message.hint"
      [placeholder]="dnd.value() ? 'profile.placeholder.dnd' : ''"
      [binding]="message"
      [disabled]="!mayChange()"
    />
  `,
  styles: '.icon { color: var(--tone); }',
})
export class PhoneStatusComponent {
  private readonly calls = inject(CallControlService);
  private readonly settings = inject(CallControlSettingsService);
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly phone = dataEventToSignal(inject(StatusAppService).currentPhoneStatus);

  protected readonly options = [
    { value: false, labelKey: 'settings.phoneStatus.online' },
    { value: true, labelKey: 'settings.phoneStatus.dnd' },
  ];
  protected readonly mayChange = computed(() => !!this.rights()?.has('EditOwnVoipProfiles'));
  protected readonly isUnreachable = computed(
    () => ['Offline', 'Unknown'].includes(this.phone() ?? '') && !!this.available()?.sipPhones.length,
  );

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
    value: computed(() => this.state.value()?.message),
    set: (message: string) => this.state.set({ dnd: !!this.dnd.value(), message }),
  };

  /** Each of the two has a message of its own. */
  private stateFor(dnd: boolean): PhoneState {
    const { dndMessage = '', onlineMessage = '' } = this.chosen() ?? {};
    return { dnd, message: dnd ? dndMessage : onlineMessage };
  }
}
