import { Component, computed, inject, resource } from '@angular/core';
import { PersonalIvrConfigurationSoundFileClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/messages/data-access';
import type { DeviceDetails } from '#api/messages/device-administration';
import { AnsweringMachine } from '#api/messages/devices';
import {
  type PersonalIvrConfigurationSoundFile,
  PersonalIvrConfigurationSoundFileRequest,
} from '#api/messages/voice-menus';
import type { Validator } from '#ui/forms/contract/form-state';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { LookupEditComponent } from '#ui/forms/fields/lookup-edit.component';
import { OptionEditComponent } from '#ui/forms/fields/option-edit.component';
import { TextEditComponent } from '#ui/forms/fields/text-edit.component';
import { TranslatePipe } from '#ui/widgets/translate';

const menuKeys = [...'1234567890*#'];

/** What a key can lead to; a number is named beside it. */
const targets = ['DigitTargetNumber', 'DigitTargetAnsweringMachine', 'DigitTargetCallbackRequest'];

const greetings = [
  ['greetingSoundFile', 'Greeting'],
  ['answeringMachineMessage', 'AnsweringMachineMessage'],
  ['callbackRequestConfirmation', 'CallbackRequestConfirmation'],
] as const;

/** Where a key leads is never reached unless the key does something; asked for one key, or for all of them. */
export const targetNeedsKey: Validator<DeviceDetails> = (_, { device }, path) => {
  if (!(device instanceof AnsweringMachine)) return undefined;
  const { digits, digitTargets } = device;
  const keys = menuKeys.filter((key) => path.endsWith(`[${key}]`) || !path.endsWith(']'));
  const isUnreachable = keys.some((key) => digitTargets?.get(key)?.trim() && !digits?.get(key)?.trim());
  return isUnreachable ? 'app.device.answeringMachine.ivr.targetWithoutDigit' : undefined;
};

/** The menu that callers of a voice mail hear: its announcements, and where each key leads. */
@Component({
  selector: 'voice-menu',
  imports: [LookupEditComponent, OptionEditComponent, TextEditComponent, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <lookup-edit field="device.personalIvrConfigurationId" />
    @if (menuId()) {
      @for (greeting of greetings(); track greeting.field) {
        @if (greeting.options.length) {
          <option-edit [field]="greeting.field" [options]="greeting.options" />
        } @else {
          <text-edit [field]="greeting.field" />
        }
      }
      @for (key of keys; track key) {
        <option-edit
          [field]="'device.digits[' + key + ']'"
          [label]="'app.device.answeringMachine.ivr.key' | translate: key"
          [options]="targets"
        />
        @if (form().value('device.digits[' + key + ']') || form().value('device.digitTargets[' + key + ']')) {
          <text-edit
            [field]="'device.digitTargets[' + key + ']'"
            [label]="'app.device.answeringMachine.ivr.target' | translate: key"
          />
        }
      }
    }
  `,
})
export class VoiceMenuComponent {
  protected readonly form = inject(FormStateDirective).state;
  private readonly api = inject(ApiClientService);
  protected readonly keys = menuKeys;
  protected readonly targets = targets.map((value) => ({
    value,
    labelKey: `app.device.answeringMachine.ivr.${value}`,
  }));
  protected readonly menuId = computed(() => this.form().value<number>('device.personalIvrConfigurationId'));

  private readonly sounds = resource({
    params: () => this.menuId() || undefined,
    loader: async ({ params: personalIvrConfigurationId }) => {
      const request = PersonalIvrConfigurationSoundFileRequest.of({ personalIvrConfigurationId });
      const service = new PersonalIvrConfigurationSoundFileClientService(this.api);
      const { full = [] } = await service.query(DaoQueryRequest.of({ request }));
      return full as unknown as readonly PersonalIvrConfigurationSoundFile[];
    },
  });
  protected readonly greetings = computed(() => {
    const sounds = this.sounds.hasValue() ? this.sounds.value() : [];
    return greetings.map(([name, type]) => ({
      field: `device.${name}`,
      options: sounds
        .filter((sound) => sound.type === type)
        .map((sound) => ({ value: sound.name, label: sound.name })),
    }));
  });
}
