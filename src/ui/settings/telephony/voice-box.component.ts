/*
 * Edits one voice box: its PIN and its greeting, next to a button that opens its messages. Both
 * settings have a binding of their own that starts from the `box` input. Their requests pass the
 * answer through `mustSucceed`, so that an answer without success fails just as a rejected call
 * does. The greeting is handled as a plain id with 0 for none, and whatever the attachment editor
 * emits is brought to that form first.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { AnsweringMachine } from '../../../api/messages/devices';
import { RejectionReason } from '../../../foundation/contract/errors';
import { AttachmentEditComponent, type AttachmentValue } from '../../forms/shared/attachment-edit';
import { TimelineOpenService } from '../../timeline/contract/open';
import { TranslatePipe } from '../../widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { SettingComponent } from '../shared/setting.component';
import { SettingTextComponent } from '../shared/setting-text.component';
import { mayWriteVoiceBox } from './may-write';
import { pinProblem } from './voice-boxes';

/** What callers hear, and with which PIN the messages are fetched by phone. */
@Component({
  selector: 'voice-box',
  imports: [AttachmentEditComponent, SettingComponent, SettingTextComponent, TranslatePipe],
  host: { class: 'settings' },
  template: `
    <ui-setting [text]="name()">
      <button class="btn" type="button" (click)="openMessages()">
        <i class="icon icon-voicemail" aria-hidden="true"></i>{{ 'settings.voiceBox.messages' | translate }}
      </button>
    </ui-setting>
    @if (mayWrite() || box().pin) {
      <setting-text
        label="settings.voiceBox.pin"
        hint="settings.voiceBox.pin.hint"
        [secret]="true"
        [maxLength]="20"
        [check]="pinProblem"
        [binding]="pin"
        [disabled]="!mayWrite()"
      />
    }
    <ui-setting
      label="settings.voiceBox.greeting"
      hint="settings.voiceBox.greeting.hint"
      [problem]="greeting.problem?.()"
    >
      <attachment-edit
        class="greeting"
        singleAttachment
        hideSearchContainer
        accept="audio/*"
        [attachmentClass]="box().messageId || !box().messageSoundFileId ? 'Document' : 'SoundFile'"
        [value]="chosen()"
        [processing]="greeting.processing()"
        [disabled]="!mayWrite()"
        (valueChange)="chooseGreeting($event)"
      />
    </ui-setting>
  `,
  styles: '.greeting { width: min(22rem, 100%); }',
})
export class VoiceBoxComponent {
  readonly box = input.required<AnsweringMachine>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly timelines = inject(TimelineOpenService);
  protected readonly name = computed(() => this.box().name || String(this.box().id));
  /**
   * Governs the PIN field and the greeting alike. Without this permission the PIN field is still
   * shown, though disabled, if the box has a PIN.
   */
  protected readonly mayWrite = mayWriteVoiceBox(this.box);
  protected readonly pinProblem = pinProblem;

  protected readonly pin = bindRequest<string>(
    computed(() => this.box().pin ?? ''),
    async (pin) => mustSucceed(await this.updates.updateAnsweringMachinePin(this.box().id, pin)),
    { errorKey: 'settings.voiceBox.pin.failed' },
  );
  /**
   * A `messageId` takes precedence over a sound file, and the template picks the attachment class
   * in the same order. With no message and sound file 12 this gives 12, shown as 'SoundFile'; with
   * neither it gives 0.
   */
  private readonly stored = computed(() => this.box().messageId || this.box().messageSoundFileId || 0);
  protected readonly greeting = bindRequest<number>(
    this.stored,
    async (id) => mustSucceed(await this.updates.updateAnsweringMachineAnnouncement(this.box().id, id)),
    { errorKey: 'settings.voiceBox.greeting.failed' },
  );
  /**
   * Turns the 0 that stands for no greeting into undefined, so the editor does not take it for an
   * id. It is derived anew whenever the value of the binding changes.
   */
  protected readonly chosen = linkedSignal<AttachmentValue | undefined>(
    () => this.greeting.value() || undefined,
  );

  protected chooseGreeting(value: AttachmentValue | readonly AttachmentValue[] | undefined): void {
    // Brings a single value, a list and nothing to one form. Both 5 and [5] give 5, undefined
    // gives 0, and an empty list leaves `first` undefined.
    const [first] = [value ?? 0].flat() as AttachmentValue[];
    // A number is already the id, an object contributes its `documentId`, and anything else
    // becomes 0, which removes the greeting.
    void this.greeting.set(typeof first === 'number' ? first : (first?.documentId ?? 0));
  }

  protected openMessages(): void {
    void this.timelines.openCallsForDevice(this.box().id);
  }
}

/**
 * The updates can resolve with `success` false. Throwing here makes the request function reject,
 * so the binding does not take such an answer for a stored value.
 */
function mustSucceed({ success }: { readonly success: boolean }): void {
  if (!success) throw RejectionReason.from(undefined, { titleKey: 'generic.save.fail' });
}
