import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import type { AnsweringMachine } from '#api/messages/devices';
import type { VoipSettingsUpdateResponse } from '#api/messages/telephony-settings-updates';
import { popupForDialCard } from '#features/people/contract/dial-card';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { AttachmentEditComponent, type AttachmentValue } from '#ui/forms/shared/attachment-edit';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { TranslatePipe } from '#ui/widgets/translate';
import { VoipSettingsUpdateService } from '../contract/voip-settings-update';
import { bindRequest } from '../shared/binding';
import { guardInput } from '../shared/guard-input';
import { SettingComponent } from '../shared/setting.component';
import { SettingTextComponent } from '../shared/setting-text.component';
import { mayWriteVoiceBox } from './may-write-voice-box';
import { pinProblem } from './voice-boxes';

const options = { autoFocus: 'DialoutButton' } as const;

/** What callers hear, and with which PIN the messages are fetched by phone. */
@Component({
  selector: 'voice-box',
  imports: [
    AttachmentEditComponent,
    PopupAnchorDirective,
    SettingComponent,
    SettingTextComponent,
    TranslatePipe,
  ],
  host: { class: 'settings' },
  template: `
    <ui-setting [text]="name()">
      <span class="line">
        <button class="btn" type="button" (click)="openMessages()">
          <i class="icon icon-voicemail" aria-hidden="true"></i>{{ 'settings.voiceBox.messages' | translate }}
        </button>
        <button class="btn" type="button" [clickPopup]="listen">
          <i class="icon icon-speaker" aria-hidden="true"></i>{{ 'device.listen' | translate }}
        </button>
      </span>
    </ui-setting>
    @if (mayWrite() || box().pin) {
      <setting-text
        label="settings.voiceBox.pin"
        hint="settings.voiceBox.pin.hint"
        confirms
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
      <div class="greeting stack">
      @if (mayWrite()) {
        <button class="btn" type="button" [clickPopup]="record">
          <i class="icon icon-record" aria-hidden="true"></i>{{ 'device.record' | translate }}
        </button>
      }
      <attachment-edit
        singleAttachment
        hideSearchContainer
        accept="audio/*"
        [attachmentClass]="box().messageId || !box().messageSoundFileId ? 'Document' : 'SoundFile'"
        [value]="chosen()"
        [processing]="greeting.processing()"
        [disabled]="!mayWrite()"
        (valueChange)="chosen.set(firstOf($event))"
      />
      @if (mayWrite() && isNewGreeting()) {
        <button
          class="btn btn-solid"
          type="button"
          [disabled]="greeting.processing()"
          (click)="greeting.set(idOf(chosen()))"
        >
          {{ 'settings.voiceBox.greeting.save' | translate }}
        </button>
        <button
          class="btn"
          type="button"
          [disabled]="greeting.processing()"
          (click)="giveUp()"
        >
          {{ 'generic.cancel' | translate }}
        </button>
      }
      </div>
    </ui-setting>
  `,
  styles: `
    .greeting { width: min(22rem, 100%); --gap: var(--space-2); }
    .line { flex-wrap: wrap; }
  `,
})
export class VoiceBoxComponent {
  readonly box = input.required<AnsweringMachine>();

  private readonly updates = inject(VoipSettingsUpdateService);
  private readonly timelines = inject(TimelineOpenService);
  /** The voice box is a phone that answers; what it does depends on the number. */
  protected readonly listen = popupForDialCard(() => ({ phoneNumber: `listen${this.box().id}`, options }));
  protected readonly record = popupForDialCard(() => ({ phoneNumber: `record${this.box().id}`, options }));
  protected readonly name = computed(() => this.box().name || String(this.box().id));
  protected readonly mayWrite = mayWriteVoiceBox(this.box);
  protected readonly pinProblem = pinProblem;

  protected readonly pin = bindRequest<string>(
    computed(() => this.box().pin ?? ''),
    async (pin) => mustSucceed(await this.updates.updateAnsweringMachinePin(this.box().id, pin)),
    { errorKey: 'settings.voiceBox.pin.failed' },
  );
  protected readonly stored = computed(() => this.box().messageId || this.box().messageSoundFileId || 0);
  protected readonly greeting = bindRequest<number>(
    this.stored,
    async (id) => mustSucceed(await this.updates.updateAnsweringMachineAnnouncement(this.box().id, id)),
    { errorKey: 'settings.voiceBox.greeting.failed' },
  );
  protected readonly chosen = linkedSignal<AttachmentValue | undefined>(() => this.stored() || undefined);

  protected readonly isNewGreeting = computed(() => idOf(this.chosen()) !== this.stored());
  protected readonly idOf = idOf;

  constructor() {
    guardInput({
      isUnsaved: this.isNewGreeting,
      isSaving: this.greeting.processing,
      save: () => this.greeting.set(idOf(this.chosen())),
      undo: () => this.giveUp(),
    });
  }

  protected giveUp(): void {
    this.chosen.set(this.stored() || undefined);
  }

  protected firstOf(
    value: AttachmentValue | readonly AttachmentValue[] | undefined,
  ): AttachmentValue | undefined {
    return [value ?? []].flat()[0] as AttachmentValue | undefined;
  }

  protected openMessages(): void {
    void this.timelines.openCallsForDevice(this.box().id);
  }
}

const idOf = (value: AttachmentValue | undefined) =>
  typeof value === 'number' ? value : (value?.documentId ?? 0);

function mustSucceed(answer: VoipSettingsUpdateResponse): void {
  if (!answer.success) throw answer;
}
