import { Component, computed, inject, input, linkedSignal, output, signal, viewChild } from '@angular/core';
import type { ForwardAction } from '#api/contract/messages';
import type { Call } from '#features/calls/contract/call-model';
import { backAfterMsecs } from '#features/calls/contract/calls';
import type { NotificationText } from '#ui/frame/contract/notification';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { CallConsultations } from '../places/consultations';
import { beginCall } from './begin-call';
import { FindNumberComponent } from './find-number.component';
import { ForwardOptionsComponent } from './forward-options.component';

/** To whom a call goes instead: somebody who is found by name, a quick dial key, or any number. */
@Component({
  selector: 'call-forward-popup',
  imports: [FindNumberComponent, ForwardOptionsComponent, TranslatePipe],
  host: { class: 'stack' },
  templateUrl: './call-forward-popup.component.html',
  styles: '.btn { flex: 1; }',
})
export class CallForwardPopupComponent {
  readonly call = input.required<Call>();
  readonly done = output();

  protected readonly searchTerm = signal('');
  protected readonly callRinging = computed(() => this.call().status === 'Connecting');
  private readonly finder = viewChild.required(FindNumberComponent);
  private readonly consultations = inject(CallConsultations);
  private readonly actions = inject(CallControlMenu);
  private readonly usual = dataEventToSignal(this.actions.control.callForwardSettings);
  // What the user has set for all calls, until something else is chosen for this one.
  protected readonly selectedForwardAction = linkedSignal<ForwardAction>(
    () => this.usual()?.actionOnBusy ?? 'Continue',
  );
  protected readonly selectedForwardBackOnIdle = linkedSignal(
    () => (this.usual()?.forwardBackOnIdleMsec ?? 1) > 0,
  );
  protected readonly backAfter = computed(() => this.usual()?.forwardBackOnIdleMsec || backAfterMsecs);
  protected readonly voipVipFeaturesAllowed = inject(RightsService).hasRight('VoipVipFeatures');

  protected forwardNow(number = this.searchTerm().trim()): void {
    if (!number) return;
    const rules = this.voipVipFeaturesAllowed && {
      onBusy: this.selectedForwardAction(),
      back: this.selectedForwardBackOnIdle(),
    };
    const [call, options] = [this.call(), { ...rules, name: this.finder().nameOf(number) }];
    const forward = () => this.actions.control.forwardCall(call, { number }, options);
    void this.run(forward, { key: 'call.forward.failed', args: number });
  }

  protected forwardToMachine(): void {
    this.actions.press('AnsweringMachine', this.call());
    this.done.emit();
  }

  /** The user talks to the new one first, and connects both afterwards. */
  protected attended(): void {
    const [call, number] = [this.call(), this.searchTerm().trim()];
    void this.run(async () => {
      const colleague = await beginCall(this.actions.control, number);
      if (colleague) this.consultations.asked(call, colleague);
    });
  }

  private async run(action: () => unknown, failure?: NotificationText): Promise<void> {
    if (await this.actions.once(`Forward ${this.call().callId}`, action, failure)) this.done.emit();
  }
}
