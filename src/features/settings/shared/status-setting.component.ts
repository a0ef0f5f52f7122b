import { booleanAttribute, Component, computed, input } from '@angular/core';
import {
  type ChatStatus,
  getMessageForStatus,
  noStatusMessages,
  type PresenceStatusMessages,
  withMessageForStatus,
} from '#features/people/contract/status-messages';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingsStorageLocation } from '../contract/sections';
import type { SettingBinding } from './binding';
import { type OptionSelectChange, OptionSelectComponent, type StatusOption } from './option-select.component';
import { SettingNameComponent } from './setting.component';

const signs: Partial<Record<ChatStatus, string>> = { Online: 'online', Away: 'away', Dnd: 'dnd' };

/** A chat status with the message that goes with it. */
@Component({
  selector: 'status-setting',
  imports: [OptionSelectComponent, SettingNameComponent, TranslatePipe],
  host: { class: 'setting', '[attr.aria-busy]': 'binding().processing()' },
  template: `
    <setting-name [label]="label()" [hint]="hint()" [storage]="storage()" [problem]="binding().problem?.()" />
    <option-select
      [attr.aria-label]="label() | translate"
      [brief]="brief()"
      [options]="options()"
      [value]="binding().value()?.status"
      [refused]="!!binding().problem?.()"
      (valueChange)="change($event)"
      (textChange)="prepare($event)"
    />
  `,
  styles: 'option-select { flex: 1 1 22rem; }',
})
export class StatusSettingComponent {
  /** Keys of texts. */
  readonly label = input.required<string>();
  readonly hint = input<string>();
  readonly storage = input<SettingsStorageLocation>();
  /** Elsewhere it is only there for those who have it. */
  readonly offersDnd = input(false, { transform: booleanAttribute });
  readonly brief = input(false, { transform: booleanAttribute });
  readonly binding = input.required<SettingBinding<PresenceStatusMessages>>();

  protected readonly options = computed(() => {
    const messages = this.binding().value() ?? noStatusMessages;
    const isDnd = this.offersDnd() || messages.status === 'Dnd';
    const offered: readonly ChatStatus[] = ['Online', 'Away', ...(isDnd ? ['Dnd' as const] : []), 'Offline'];
    return offered.map((value): StatusOption<ChatStatus> => {
      const isOffline = value === 'Offline';
      return {
        value,
        labelKey: `ChatStatus.${value}`,
        iconCssClass: `presence presence-${signs[value] ?? 'offline'}`,
        type: isOffline ? 'None' : 'Text',
        editValue: isOffline ? '' : getMessageForStatus(messages, value),
        textEditPlaceholderLabelKey: `status.message.placeholder${isOffline ? '.offline' : ''}`,
        noteKey: value === 'Dnd' ? 'status.chat.dnd.note' : undefined,
      };
    });
  });

  protected change({ selection, value }: OptionSelectChange<ChatStatus>): void {
    const binding = this.binding();
    const messages = { ...(binding.value() ?? noStatusMessages), status: selection };
    void binding.set(withMessageForStatus(messages, selection, value));
  }

  /** Words for another time; those that others would see now wait until their status is chosen. */
  protected prepare({ selection, value }: OptionSelectChange<ChatStatus>): void {
    const binding = this.binding();
    const messages = binding.value();
    if (!messages) return;
    const changed = withMessageForStatus(messages, selection, value);
    const { status } = messages;
    if (getMessageForStatus(changed, status) === getMessageForStatus(messages, status))
      void binding.set(changed);
  }
}
