import { CdkMenu, CdkMenuItem } from '@angular/cdk/menu';
import { Component, computed, inject, input, output } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { dialCardApp, type VcardPhoneNumber } from '#features/people/contract/dial-card';
import type { ActiveCallParticipant } from '#features/webrtc/contract/active-call';
import {
  type ActiveCallParticipantStatus,
  WebRtcCallControllerService,
} from '#features/webrtc/contract/webrtc';
import { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { keepAsOpened } from '#ui/widgets/kept-menu';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { moderates } from '../conference/conference-members.component';
import { isSameConference } from '../conference/other-members';
import {
  isTurnedDown,
  nameOfParticipant,
  picturesOf,
  volumeOverrideDefaultValue,
} from '../conference/participants';
import { contactOf, numberToShow } from '../shared/call-state';

/** What the user can do with somebody else in a call. */
@Component({
  selector: 'participant-menu',
  imports: [CdkMenu, CdkMenuItem, TranslatePipe],
  template: `
    <div class="popup menu ink" cdkMenu>
      <p><b>{{ name() }}</b><br /><span class="muted num">{{ number() }}</span></p>
      @for (item of items(); track item.label) {
        <button
          class="menu-item"
          type="button"
          cdkMenuItem
          [attr.aria-current]="item.current || null"
          (cdkMenuItemTriggered)="actions.run(item.run)"
        >
          <i [class]="'icon icon-' + item.icon" aria-hidden="true"></i>{{ item.label | translate }}
        </button>
      }
      @if (canTurnDown()) {
        <label class="menu-item">
          <i class="icon icon-speaker" aria-hidden="true"></i>
          <!-- The arrow keys are its own. -->
          <input
            #slider
            type="range"
            min="0"
            [max]="loudest"
            [attr.aria-label]="'callCard.volume' | translate"
            [value]="status()?.volumeOverwrite ?? loudest"
            (keydown)="$event.key !== 'Escape' && $event.stopPropagation()"
            (input)="setVolume(slider.valueAsNumber)"
          />
        </label>
      }
    </div>
  `,
  styles: 'p { padding: var(--space-2); } input { flex: 1; min-width: 0; }',
})
export class ParticipantMenuComponent {
  readonly call = input.required<Call>();
  readonly participant = input.required<ActiveCallParticipant>();
  readonly status = input<ActiveCallParticipantStatus>();
  readonly allowFocus = input(false);
  /** What comes back when the participant may be heard again. */
  readonly audibleVolume = input(volumeOverrideDefaultValue);
  /** Where what it opens belongs. */
  readonly anchor = input.required<HTMLElement>();

  readonly focusSelection = output();
  readonly videoFocusChange = output();

  protected readonly actions = inject(CallControlMenu);
  private readonly app = inject(AppRef);
  private readonly calls = dataEventToSignal(this.actions.control.ownGroupCalls);
  private readonly administrator = inject(RightsService).hasRight('Administrator');
  private readonly controller = inject(WebRtcCallControllerService, { optional: true });
  private readonly phoneCalls = this.controller && dataEventToSignal(this.controller.calls);
  private readonly borrowed = this.controller && dataEventToSignal(this.controller.borrowedPointer);

  protected readonly name = computed(() => nameOfParticipant(this.participant()));
  protected readonly number = computed(() => numberToShow(this.participant().callParty));
  protected readonly items = computed(() => {
    const { displayPersonId: personId = 0, internal } = this.participant().callParty;
    const contact = contactOf(this.participant().callParty);
    const membership = this.membership();
    return [
      this.allowFocus() && this.item('focus', 'expand', () => this.focusSelection.emit()),
      picturesOf(this.participant()).length > 1 &&
        this.item('participant.video.switch', 'screen', () => this.videoFocusChange.emit()),
      personId > 0 &&
        this.item(internal ? 'participant.chat' : 'participant.history', internal ? 'chat' : 'clock', () =>
          this.actions.chat(this.call(), personId),
        ),
      !!contact && this.item('participant.card', 'person', () => this.openCard(contact)),
      this.canAskForControl() && this.item('control.request', 'screen', () => this.askForControl()),
      this.canTurnDown() && {
        ...this.item('turnDown', 'speaker-off', () =>
          this.setVolume(isTurnedDown(this.status()) ? this.audibleVolume() : 0),
        ),
        current: isTurnedDown(this.status()),
      },
      !!membership &&
        this.item('removeMember', 'close', () =>
          this.actions.control.removeFromConference(membership, this.participant().callParty.caller),
        ),
    ].filter((item) => !!item);
  });

  protected readonly loudest = volumeOverrideDefaultValue;
  /** For the user alone. */
  protected readonly canTurnDown = computed(
    () =>
      this.participant().dataChannelTargetId !== undefined &&
      this.call().callActionInfo.canSendVolumeOverride,
  );

  /** The call through which somebody takes part in the user's conference. */
  private readonly membership = computed(() => {
    const { callId } = this.participant().callParty;
    const members = this.calls()?.calls.filter((call) => isSameConference(call, this.call()));
    const mayRemove = !!members && moderates(members, this.administrator);
    return mayRemove && callId ? members.find((call) => call.callId === callId) : undefined;
  });

  constructor() {
    keepAsOpened();
  }

  private canAskForControl(): boolean {
    const { webrtcCallId } = this.call();
    const isHere = (one?: { readonly webrtcCallId: number }) => !!one && one.webrtcCallId === webrtcCallId;
    const showsScreen = picturesOf(this.participant()).some(({ kind }) => kind === 'Screen');
    const lends = this.phoneCalls?.()?.find(isHere)?.canRequestRemoteControl;
    return showsScreen && !!lends && !isHere(this.borrowed?.());
  }

  private item(label: string, icon: string, run: () => unknown) {
    return { label: `activecall.${label}`, icon, run, current: false };
  }

  private openCard(contact: VcardPhoneNumber): void {
    const id = contact.personId ?? contact.companyId ?? contact.phoneNumber;
    void this.app.openAssociatePopup(this.anchor(), `card-${id}`, dialCardApp, contact);
  }

  private askForControl(): boolean | undefined {
    const { dataChannelTargetId = -1 } = this.participant();
    return this.controller?.requestRemoteControl(this.call().webrtcCallId ?? 0, dataChannelTargetId);
  }

  protected setVolume(volume: number): Promise<boolean> {
    const { dataChannelTargetId = -1 } = this.participant();
    return this.actions.control.sendOverwriteParticipantLocalVolume(
      this.call().callId,
      dataChannelTargetId,
      volume,
    );
  }
}
