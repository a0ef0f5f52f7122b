import { afterRenderEffect, Component, computed, ElementRef, inject, input } from '@angular/core';
import { type Call, callType, otherParty, ownParty } from '#features/calls/contract/call-model';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { TranslateService } from '#foundation/contract/texts';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { isDialled } from '../buttons/call-buttons';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallControlsComponent } from '../buttons/call-controls.component';
import { FirstToolComponent } from '../buttons/first-tool.component';
import { PhoneRimDirective } from '../buttons/phone-rim.directive';
import { CallWhenFreeComponent } from '../callbacks/call-when-free.component';
import { CallContextComponent } from '../facts/call-context.component';
import { injectCallSigns } from '../facts/call-signs';
import { CallMarksComponent, CallNewsComponent } from '../facts/call-signs.component';
import { CallTimerComponent } from '../facts/call-timer.component';
import { injectCallTitle } from '../facts/call-title';
import { injectCompany } from '../facts/company';
import { CallPanelComponent } from '../panels/call-panel.component';
import { OpenPanels } from '../panels/open-panels';
import type { CallPlace } from '../places/call-places';
import { CardList } from '../places/card-list';
import { mostTools } from '../places/card-room';
import { CallConsultations } from '../places/consultations';
import { CallTransfers } from '../places/transfers';
import { callName, numberToShow, partyName } from '../shared/call-state';
import { CallPictureComponent } from './call-picture.component';
import { CardSizeComponent } from './card-size.component';
import { LineButtonsComponent } from './line-buttons.component';

/** One call: who it is, how it stands, and what can be done with it. */
@Component({
  selector: 'call-display',
  imports: [
    AvatarComponent,
    CallControlsComponent,
    CallContextComponent,
    CallMarksComponent,
    CallNewsComponent,
    CallPanelComponent,
    CallPictureComponent,
    CallTimerComponent,
    CallWhenFreeComponent,
    CardSizeComponent,
    FirstToolComponent,
    LineButtonsComponent,
    PhoneRimDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './call-display.component.html',
  styleUrl: './call-display.component.css',
  host: {
    role: 'group',
    '[attr.data-call]': 'call().callId',
    '[class]': `'call ink ' + state().look`,
    '[class.is-line]': 'isLine()',
    '[attr.aria-label]': 'title()',
    '(keydown.escape)': 'panels.closeByEscape(call(), $event)',
  },
})
export class CallDisplayComponent {
  readonly call = input.required<Call>();
  /** It lies above something else, so it can be made small. */
  readonly floating = input(true);
  readonly place = input<CallPlace>('Card');

  protected readonly actions = inject(CallControlMenu);
  protected readonly panels = inject(OpenPanels);
  private readonly transfers = inject(CallTransfers);
  private readonly consultations = inject(CallConsultations);
  private readonly keyboard = inject(WindowKeyboard);

  protected readonly state = computed(() => this.transfers.stateOf(this.call()));
  /** Half of it would say something else. */
  protected readonly isWhole = computed(
    () => !!this.state().name || this.state().key === 'callCard.remoteHeld',
  );
  protected readonly signs = injectCallSigns(this.call);
  protected readonly dials = computed(() => isDialled(this.call()));
  protected readonly rings = computed(
    () => this.call().state === 'Ringing' && !this.dials() && !this.actions.isAnswering(this.call()),
  );
  protected readonly canAnswer = computed(() => this.rings() && this.call().callActionInfo.canAccept);
  /** Whoever can't see the card has to hear at once who it is. */
  protected readonly isAlert = computed(
    () => this.call().state === 'Ringing' && callType(this.call()) === 'Incoming',
  );
  protected readonly other = computed(() => otherParty(this.call()));
  /** Some may also see the calls of others. */
  protected readonly isOwn = computed(() => !!ownParty(this.call()));
  protected readonly partyName = partyName;
  protected readonly title = injectCallTitle(this.call);
  protected readonly number = computed(() => numberToShow(this.other()));
  private readonly texts = inject(TranslateService);
  private readonly anonymous = this.texts.getTranslation('callCard.anonymous');
  /** Before and behind the name, which alone is cut. */
  protected readonly connectWith = this.texts.getTranslation('callCard.connectWith', ['|']).split('|');
  protected readonly company = injectCompany(this.other);
  /** About whom the user has asked this one. */
  protected readonly waiting = computed(() => {
    const other = this.consultations.otherOf(this.call());
    return other?.state === 'Hold' && !other.conferenceId ? callName(other) || this.anonymous : undefined;
  });
  private readonly list = inject(CardList, { optional: true });
  private readonly room = computed(() => this.list?.roomOf(this.call().callId));
  protected readonly tools = computed(() => this.room()?.tools ?? mostTools);
  protected readonly hasCompany = computed(() => !!this.company() && this.room()?.company !== false);
  protected readonly isAtTop = computed(() => this.list?.isAtTop(this.call().callId) ?? true);
  /** What is open with the call takes the place of its buttons. */
  protected readonly isLine = computed(
    () =>
      this.list?.isLarge(this.call().callId) === false ||
      (this.isAtTop() && !!this.panels.panelOf(this.call(), this.place())),
  );
  protected readonly isOver = computed(() => this.call().state === 'Ended');
  protected readonly canTakeBack = computed(() => this.transfers.canTakeBack(this.call()));
  protected readonly opensScreen = computed(() => this.isOwn() && !this.rings() && !this.isOver());

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    afterRenderEffect(() => {
      const stop =
        this.consultations.takesKeyboard(this.call()) &&
        element.querySelector<HTMLElement>('[data-first-stop]');
      if (!stop) return;
      this.consultations.hasKeyboard();
      this.keyboard.offer(stop);
    });
  }
}
