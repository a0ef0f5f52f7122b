import { Component, computed, input } from '@angular/core';
import {
  type ChatStatus,
  getMessageForStatus,
  noStatusMessages,
  type PresenceStatusMessages,
  withMessageForStatus,
} from '../../people/contract/status-messages';
import type { SettingsStorageLocation } from '../contract/sections';
import type { SettingBinding } from '../shared/binding';
import { SettingChoiceComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';

/** A status with the message that goes with it. */
@Component({
  selector: 'status-setting',
  imports: [SettingChoiceComponent, SettingTextComponent],
  host: { class: 'settings' },
  template: `
    <setting-choice [label]="label()" [hint]="hint()" [storage]="storage()" [options]="options()" [binding]="status()" />
    @if (status().value() !== 'Offline') {
      <setting-text label="settings.statusMessage" [storage]="storage()" [maxLength]="200" [binding]="message()" />
    }
  `,
})
export class StatusSettingComponent {
  /** Keys of texts. */
  readonly label = input.required<string>();
  readonly hint = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  readonly binding = input.required<SettingBinding<PresenceStatusMessages>>();

  protected readonly options = computed(() => {
    const chosen = this.binding().value()?.status;
    // Whoever wants no calls has said so elsewhere, and sees it here.
    const offered: readonly ChatStatus[] = [
      'Online',
      'Away',
      ...(chosen === 'Dnd' ? [chosen] : []),
      'Offline',
    ];
    return offered.map((value) => ({ value, labelKey: `ChatStatus.${value}` }));
  });
  protected readonly status = computed(() =>
    this.bindPart(
      ({ status }) => status,
      (messages, status: ChatStatus) => ({ ...messages, status }),
    ),
  );
  protected readonly message = computed(() =>
    this.bindPart(
      (messages) => getMessageForStatus(messages, messages.status),
      (messages, text: string) => withMessageForStatus(messages, messages.status, text),
    ),
  );

  private bindPart<T>(
    read: (messages: PresenceStatusMessages) => T,
    change: (messages: PresenceStatusMessages, part: T) => PresenceStatusMessages,
  ): SettingBinding<T> {
    const binding = this.binding();
    return {
      ...binding,
      value: computed(() => {
        const messages = binding.value();
        return messages && read(messages);
      }),
      set: (part) => binding.set(change(binding.value() ?? noStatusMessages, part)),
    };
  }
}
