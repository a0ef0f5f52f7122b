import { Component, computed, effect, inject, input, output } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import { TranslateService } from '#foundation/contract/texts';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { keepPlaces } from '#ui/widgets/aim';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { partnersOf } from '../buttons/partners';
import { conferenceName } from '../facts/call-title';
import { callName } from '../shared/call-state';

/** With which of several calls this one is to be connected, or to become a conference. */
@Component({
  selector: 'choose-partner',
  imports: [AvatarPictureComponent, TranslatePipe],
  template: `
    <h4 class="group-head">{{ 'callCard.choosePartner.' + way() | translate }}</h4>
    @for (partner of partners(); track partner.callId) {
      <button class="menu-item" type="button" (click)="choose(partner)">
        <ui-avatar [name]="nameOf(partner)" size="s" /><span class="cut">{{ nameOf(partner) }}</span>
      </button>
    }
  `,
})
export class ChoosePartnerComponent {
  readonly call = input.required<Call>();
  readonly way = input.required<'Connect' | 'Conference'>();
  readonly done = output();

  private readonly actions = inject(CallControlMenu);
  private readonly calls = dataEventToSignal(this.actions.control.ownActiveCalls);
  private readonly present = computed(() => partnersOf(this.call(), this.way(), this.calls()?.calls));
  protected readonly partners = keepPlaces(this.present, ({ callId }) => callId);
  private readonly texts = inject(TranslateService);
  protected readonly nameOf = (partner: Call) =>
    partner.conferenceId ? conferenceName([partner], this.texts) : callName(partner);

  constructor() {
    // The others may hang up meanwhile.
    effect(() => {
      if (!this.present().length) this.done.emit();
    });
  }

  protected choose(partner: Call): void {
    const { control } = this.actions;
    void this.actions.run(
      () =>
        this.way() === 'Connect'
          ? this.actions.connect(this.call(), partner)
          : control.joinAdhocConference([this.call(), partner]),
      `call.${this.way()}.failed`,
    );
    this.done.emit();
  }
}
