import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import {
  Component,
  computed,
  effect,
  inject,
  input,
  output,
  type Signal,
  signal,
  untracked,
} from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { type Call, ConferenceCallHelper, otherParty } from '#features/calls/contract/call-model';
import { CallMediaService } from '#features/webrtc/contract/media';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { type CallButtonInfo, type CallPanel, callButtons, divideButtons, inOrder } from './call-buttons';
import { CallControlMenu } from './call-control-menu';
import { partnersOf } from './partners';

const { isConferenceCall } = ConferenceCallHelper;

/** Buttons that come and go with every signal of a line would move under the finger. */
const keptMsecs = 600;

/** Something that is wanted seldom enough to wait behind "more". */
export interface MoreItem {
  readonly label: string;
  readonly icon?: string;
  readonly current?: boolean;
  /** Begins a new group. */
  readonly apart?: boolean;
  readonly run: () => unknown;
}

export interface PanelChoice {
  readonly panel: CallPanel;
  /** The button it belongs to. */
  readonly anchor: HTMLElement;
}

/** What can be done with a call now: as many buttons as there is room for, the others in a menu. */
@Component({
  selector: 'call-controls',
  imports: [CdkMenu, CdkMenuItem, CdkMenuTrigger, TranslatePipe],
  template: `
    @for (button of shown().main; track button.type) {
      <button
        #tool
        class="call-tool"
        type="button"
        [disabled]="button.disabled"
        [class.hears]="button.type === 'MuteLocal' && !button.active"
        [attr.aria-pressed]="button.active"
        [attr.aria-expanded]="open() === button.type ? true : null"
        (click)="press(button, tool)"
      >
        <i [class]="'icon icon-' + button.icon" aria-hidden="true"></i>
        <span>{{ button.labelKey | translate }}</span>
      </button>
    }
    @if (shown().more.length || items().length) {
      <button class="call-tool" type="button" #more [cdkMenuTriggerFor]="menu">
        <i class="icon icon-more" aria-hidden="true"></i>
        <span>{{ 'callCard.more' | translate }}</span>
      </button>
      <ng-template #menu>
        <div class="popup menu ink" cdkMenu>
          @for (button of shown().more; track button.type) {
            <button
              class="menu-item"
              type="button"
              cdkMenuItem
              [cdkMenuItemDisabled]="!!button.disabled"
              [attr.aria-current]="button.active || null"
              (cdkMenuItemTriggered)="press(button, more)"
            >
              <i [class]="'icon icon-' + button.icon" aria-hidden="true"></i>{{ button.labelKey | translate }}
            </button>
          }
          @for (item of items(); track $index) {
            @if (item.apart && (shown().more.length || $index)) { <div class="menu-sep"></div> }
            <button
              class="menu-item"
              type="button"
              cdkMenuItem
              [attr.aria-current]="item.current || null"
              (cdkMenuItemTriggered)="actions.run(item.run)"
            >
              @if (item.icon) { <i [class]="'icon icon-' + item.icon" aria-hidden="true"></i> }
              <span class="cut">{{ item.label }}</span>
            </button>
          }
        </div>
      </ng-template>
    }
  `,
  styles: `
    /* The microphone shows that it hears; even a soft voice is well above nothing. */
    .hears > .icon { color: color-mix(in oklab, var(--call-active) calc(min(1, var(--voice, 0) * 4) * 100%), var(--text)); }
  `,
})
export class CallControlsComponent {
  readonly call = input.required<Call>();
  readonly places = input(8);
  readonly items = input<readonly MoreItem[]>([]);
  /** The panel that is open for one of them. */
  readonly open = input<CallPanel>();

  readonly panel = output<PanelChoice>();

  protected readonly actions = inject(CallControlMenu);
  private readonly showsPictures = !!inject(CallMediaService, { optional: true });
  private readonly settings = dataEventToSignal(inject(CallControlSettingsService).callDeviceSettings);
  private readonly mayChat = inject(RightsService).hasRight('XmppSend');
  private readonly calls = dataEventToSignal(this.actions.control.ownActiveCalls);
  private readonly offered = computed(() => {
    const { showsPictures } = this;
    const call = this.call();
    const others = partnersOf(call, this.calls()?.calls);
    return callButtons(call, {
      showsPictures,
      device: this.settings()?.type,
      canConnectWithAnyCall: this.actions.control.canConnect(call, others),
      canCreateConference: others.length > 0,
      canChat: this.mayChat && (isConferenceCall(call) || Number(otherParty(call)?.displayPersonId) > 0),
    });
  });
  private readonly steady = keepForAMoment(
    this.offered,
    computed(() => this.call().callId + this.call().status),
    computed(() => this.call().state === 'Hold'),
  );
  protected readonly shown = computed(() =>
    divideButtons(this.steady(), this.places(), this.items().length > 0),
  );

  protected press({ type }: CallButtonInfo, anchor: HTMLElement): void {
    const panel = this.actions.press(type, this.call());
    if (panel) this.panel.emit({ panel, anchor });
  }
}

/**
 * As long as the call is in the same `phase`: another one has other buttons at once. While it is on hold they wait in
 * their places, so that the one that resumes it is where the one for holding was.
 */
function keepForAMoment(
  offered: Signal<readonly CallButtonInfo[]>,
  phase: Signal<string>,
  onHold: Signal<boolean>,
) {
  const kept = signal<readonly CallButtonInfo[]>([]);
  let before = '';
  effect((onCleanup) => {
    const now = offered();
    const last = before === phase() ? untracked(kept) : [];
    before = phase();
    const gone = last.filter(({ type }) => !now.some((button) => button.type === type));
    const disabled = onHold();
    kept.set(inOrder([...now, ...gone.map((button) => ({ ...button, disabled }))]));
    if (!gone.length || disabled) return;
    const timer = setTimeout(() => kept.set(now), keptMsecs);
    onCleanup(() => clearTimeout(timer));
  });
  return kept;
}
