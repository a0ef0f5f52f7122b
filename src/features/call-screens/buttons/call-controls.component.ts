import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { type ConnectedPosition, STANDARD_DROPDOWN_BELOW_POSITIONS } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { type Call, ConferenceCallHelper, otherParty } from '#features/calls/contract/call-model';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { Conferences } from '../conference/conferences';
import { OpenPanels } from '../panels/open-panels';
import { type CallPlace, CallPlaces } from '../places/call-places';
import { CardList } from '../places/card-list';
import { elementSize } from '../view/element-size';
import {
  asBefore,
  type CallButtonInfo,
  callButtons,
  divideButtons,
  isDialled,
  opensPanel,
  withGone,
} from './call-buttons';
import { CallControlMenu } from './call-control-menu';
import { partnersOf } from './partners';
import { PhoneRimDirective } from './phone-rim.directive';

const { isConferenceCall } = ConferenceCallHelper;
/** Between the menu and the column, in pixels. */
const gap = 12;

/** Something that is wanted seldom enough to wait behind "more". */
export interface MoreItem {
  readonly label: string;
  readonly icon?: string;
  /** In place of an icon. */
  readonly emoji?: string;
  readonly current?: boolean;
  /** Begins a new group. */
  readonly apart?: boolean;
  readonly run: () => unknown;
}

/** What can be done with a call now: as many buttons as there is room for, the others in a menu. */
@Component({
  selector: 'call-controls',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    KeyListDirective,
    KeyListItemDirective,
    PhoneRimDirective,
    TranslatePipe,
  ],
  template: `
    <div class="plain" role="toolbar" ui-key-list="row">
      @for (button of shown().main; track button.type) {
        <button
          class="call-tool"
          type="button"
          ui-key-item
          [phoneRim]="button.type === 'ToggleHold' || button.type === 'MoveDevice'"
          [attr.data-first-stop]="$first && isFirstStop() ? 'running' : null"
          [attr.aria-disabled]="button.disabled || null"
          [class.hears]="button.type === 'MuteLocal' && !button.active && !button.disabled"
          [attr.aria-pressed]="button.active"
          [attr.aria-expanded]="open() === button.type ? true : null"
          (click)="press(button)"
        >
          <i [class]="'icon icon-' + button.icon" aria-hidden="true"></i>
          <span>{{ button.labelKey | translate }}</span>
        </button>
      }
      @if (shown().more.length || items().length) {
        <button
          type="button"
          ui-key-item
          [class]="compact() ? 'btn btn-icon btn-quiet' : 'call-tool'"
          [cdkMenuTriggerFor]="menu"
          [cdkMenuPosition]="menuPlaces()"
          (pointerdown)="lookAround($event)"
          (keydown)="lookAround($event)"
          (cdkMenuOpened)="tellOpen(true)"
          (cdkMenuClosed)="tellOpen(false)"
        >
          <i class="icon icon-more" aria-hidden="true"></i>
          <span [class.visually-hidden]="compact()">{{ 'callCard.more' | translate }}</span>
        </button>
      }
    </div>
    <ng-template #menu>
      <div class="popup menu ink" cdkMenu>
        @for (button of shown().more; track button.type) {
          <button
            class="menu-item"
            type="button"
            cdkMenuItem
            [cdkMenuItemDisabled]="!!button.disabled"
            [attr.aria-current]="button.active || open() === button.type || null"
            (cdkMenuItemTriggered)="press(button)"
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
            @if (item.emoji) { <span class="emoji" aria-hidden="true">{{ item.emoji }}</span> }
            <span class="cut">{{ item.label }}</span>
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    .plain { display: contents; }
    .emoji { flex: none; width: var(--icon); text-align: center; }
    :host:not(:has(button)) { display: none; }
    /* The microphone shows that it hears; even a soft voice is well above nothing. */
    .hears > .icon { color: color-mix(in oklab, var(--call-active) calc(min(1, var(--voice, 0) * 4) * 100%), var(--text)); }
  `,
})
export class CallControlsComponent {
  readonly call = input.required<Call>();
  /** For how many there is room. */
  readonly room = input(8);
  readonly items = input<readonly MoreItem[]>([]);
  /** All of them wait behind one small button. */
  readonly compact = input(false, { transform: booleanAttribute });
  /** Where they stand; what they open belongs there, too. */
  readonly place = input<CallPlace>('Card');

  protected readonly actions = inject(CallControlMenu);
  private readonly places = inject(CallPlaces);
  private readonly panels = inject(OpenPanels);
  private readonly conferences = inject(Conferences);
  private readonly settings = inject(CallControlSettingsService);
  private readonly chosen = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly mayChat = inject(RightsService).hasRight('XmppSend');
  private readonly prefersSpeakers = dataEventToSignal(this.actions.view.preferSpeakers);
  private readonly offered = computed(() => {
    const call = this.call();
    const calls = this.places.calls();
    return callButtons(call, {
      mediaTypes: this.available()?.webRtcTypes,
      isAnswering: this.actions.isAnswering(call),
      recorded: this.conferences.keptOf(call, 'recording'),
      transcribed: this.conferences.keptOf(call, 'transcribing'),
      device: this.chosen()?.type,
      canConnectWithAnyCall: this.actions.canConnect(call, calls),
      canCreateConference: partnersOf(call, 'Conference', calls).length > 0,
      partnerComes: call.status === 'Open' && calls.some(isDialled),
      prefersSpeakers: this.place() === 'Screen' ? !!this.prefersSpeakers() : undefined,
      canChat: this.mayChat && (isConferenceCall(call) || Number(otherParty(call)?.displayPersonId) > 0),
    });
  });
  private readonly list = inject(CardList, { optional: true });
  private readonly menuOpen = signal(false);
  /** A call has the same row for as long as it runs on the same device. */
  private readonly steady = linkedSignal<OfferedButtons, OfferedButtons>({
    source: () => {
      const call = this.call();
      const isBegun = call.status === 'Open' || this.actions.isAnswering(call);
      const phase = [call.callId, isBegun || call.status, call.onThisDevice].join();
      return { phase, buttons: this.offered() };
    },
    computation: (now, last) => {
      if (!last) return now;
      const { phase, buttons } = last.value;
      // Nothing in an open menu moves from under the pointer.
      if (this.menuOpen()) return { phase, buttons: asBefore(now.buttons, buttons) };
      return phase === now.phase ? { phase, buttons: withGone(now.buttons, buttons) } : now;
    },
  });
  /** With room for all of them, an open menu would go. */
  private readonly keptRoom = linkedSignal<{ room: number; menuOpen: boolean }, number>({
    source: () => ({ room: this.compact() ? 0 : this.room(), menuOpen: this.menuOpen() }),
    computation: ({ room, menuOpen }, last) => (menuOpen && last ? last.value : room),
  });
  protected readonly shown = computed(() =>
    divideButtons(this.steady().buttons, this.keptRoom(), this.items().length > 0),
  );
  protected readonly open = computed(() => this.panels.panelOf(this.call()));
  /** While somebody waits for an answer, that comes first. */
  protected readonly isFirstStop = computed(
    () =>
      this.call().state !== 'Ended' &&
      (!this.call().callActionInfo.canAccept || this.actions.isAnswering(this.call())),
  );

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const size = elementSize();
    // Before anybody sees that some are cut off.
    afterRenderEffect(() => {
      if (!this.list?.room() || this.compact() || this.menuOpen() || !(size() && this.shown())) return;
      const tools = [...element.querySelectorAll('.call-tool')];
      const end = element.getBoundingClientRect().bottom + 1;
      const seen = tools.filter((tool) => tool.getBoundingClientRect().bottom <= end).length;
      if (seen < tools.length) this.list.showTools(seen);
    });
    // When the card takes another form, its menu goes with it.
    inject(DestroyRef).onDestroy(() => this.menuOpen() && this.tellOpen(false));
  }

  protected readonly menuPlaces = signal(STANDARD_DROPDOWN_BELOW_POSITIONS);

  /** The menu stands beside the column, where it covers no other call. */
  protected lookAround({ currentTarget }: Event): void {
    // Each card is as wide as the column.
    const column = (currentTarget as Element).closest('call-column [data-call]');
    this.menuPlaces.set(
      column ? besideColumn(currentTarget as Element, column) : STANDARD_DROPDOWN_BELOW_POSITIONS,
    );
  }

  protected tellOpen(isOpen: boolean): void {
    this.menuOpen.set(isOpen);
    this.list?.menuOpen.set(isOpen);
  }

  protected press({ disabled, type }: CallButtonInfo): void {
    if (disabled) return;
    if (opensPanel(type) && this.list?.unfold(this.call(), type)) this.actions.opensField();
    else this.actions.press(type, this.call());
  }
}

function besideColumn(button: Element, column: Element): ConnectedPosition[] {
  const [from, to] = [button.getBoundingClientRect(), column.getBoundingClientRect()];
  const left = { originX: 'start', overlayX: 'end', offsetX: to.left - from.left - gap } as const;
  const right = { originX: 'end', overlayX: 'start', offsetX: to.right - from.right + gap } as const;
  const beside = [left, right].flatMap((side): ConnectedPosition[] => [
    { ...side, originY: 'top', overlayY: 'top' },
    { ...side, originY: 'bottom', overlayY: 'bottom' },
  ]);
  return [...beside, ...STANDARD_DROPDOWN_BELOW_POSITIONS];
}

interface OfferedButtons {
  readonly phase: string;
  readonly buttons: readonly CallButtonInfo[];
}
