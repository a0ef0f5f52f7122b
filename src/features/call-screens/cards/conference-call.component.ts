import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslateService } from '#foundation/contract/texts';
import { RightsService } from '#ui/frame/contract/rights';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallControlsComponent, type MoreItem } from '../buttons/call-controls.component';
import { FirstToolComponent } from '../buttons/first-tool.component';
import {
  ConferenceMembersComponent,
  moderates,
  ownConferenceCall,
} from '../conference/conference-members.component';
import { injectCallSigns } from '../facts/call-signs';
import { CallMarksComponent, CallNewsComponent } from '../facts/call-signs.component';
import { CallTimerComponent } from '../facts/call-timer.component';
import { conferenceName } from '../facts/call-title';
import { CallPanelComponent } from '../panels/call-panel.component';
import { OpenPanels } from '../panels/open-panels';
import type { CallPlace } from '../places/call-places';
import { CardList } from '../places/card-list';
import { mostTools } from '../places/card-room';
import { CallTransfers } from '../places/transfers';
import { CardSizeComponent } from './card-size.component';
import { LineButtonsComponent } from './line-buttons.component';

/** A conference: who takes part, and what the user can do in it. Each member has a call of his own. */
@Component({
  selector: 'conference-call',
  imports: [
    CallControlsComponent,
    CallMarksComponent,
    CallNewsComponent,
    CallPanelComponent,
    CallTimerComponent,
    CardSizeComponent,
    ConferenceMembersComponent,
    FirstToolComponent,
    LineButtonsComponent,
    TranslatePipe,
  ],
  host: {
    class: 'call ink',
    role: 'group',
    '[attr.data-call]': "own()?.callId ?? ''",
    '[class]': `isOver() ? 'is-over' : isHeld() ? (passedOn()?.look ?? 'is-hold') : 'is-active'`,
    '[class.is-line]': 'isLine()',
    '[attr.aria-label]': 'name()',
    '(keydown.escape)': 'own() && panels.closeByEscape(own()!, $event)',
  },
  templateUrl: './conference-call.component.html',
  styles: '.call-who { grid-template-columns: minmax(0, 1fr) auto; }',
})
export class ConferenceCallComponent {
  readonly calls = input.required<readonly Call[]>();
  readonly place = input<CallPlace>('Card');
  readonly floating = input(false);

  protected readonly actions = inject(CallControlMenu);
  protected readonly panels = inject(OpenPanels);
  private readonly transfers = inject(CallTransfers);
  private readonly administrator = inject(RightsService).hasRight('Administrator');
  private readonly texts = inject(TranslateService);

  /** Once it is over, the one that the user still writes about. */
  protected readonly own = computed(
    () => ownConferenceCall(this.calls()) ?? this.calls().find((call) => this.panels.panelOf(call)),
  );
  private readonly list = inject(CardList, { optional: true });
  private readonly id = computed(() => this.calls()[0]?.conferenceId ?? '');
  protected readonly tools = computed(() => this.list?.roomOf(this.id()).tools ?? mostTools);
  protected readonly isAtTop = computed(() => this.list?.isAtTop(this.id()) ?? true);
  /** What is open with it takes the place of its buttons. */
  protected readonly isLine = computed(
    () =>
      this.list?.isLarge(this.id()) === false ||
      (this.isAtTop() && this.panels.isOpen({ id: this.id(), calls: this.calls() }, this.place())),
  );
  protected readonly hasPanel = computed(() =>
    this.calls().some((call) => this.panels.panelOf(call, this.place())),
  );
  protected readonly signs = injectCallSigns(() => this.own() ?? this.oldest());
  protected readonly oldest = computed(() =>
    this.calls().reduce((a, b) => (b.openClientTime && b.openClientTime < a.openClientTime ? b : a)),
  );
  protected readonly name = computed(() => conferenceName(this.calls(), this.texts));
  protected readonly isOver = computed(() => this.calls().every(({ status }) => status === 'Closed'));
  protected readonly isHeld = computed(() => this.own()?.state === 'Hold');
  /** The user's place in it waits for somebody else, or is theirs again. */
  protected readonly passedOn = computed(() =>
    this.calls()
      .map((call) => this.transfers.stateOf(call))
      .find(({ key }) => key === 'callCard.forwarding' || key === 'callCard.back'),
  );
  /** Besides leaving it. */
  protected readonly endings = computed((): readonly MoreItem[] => {
    const own = this.own();
    const others = own ? this.actions.endingsOf(own).filter((way) => way !== 'Hangup') : [];
    return others.map((way, i) => ({
      label: this.texts.getTranslation(`activecall.end.${way}`),
      apart: !i,
      run: () => this.actions.end(own!, way),
    }));
  });
  protected readonly endsAll = computed(() => !this.isOver() && moderates(this.calls(), this.administrator));
}
