import { Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import type { ForwardAction } from '../../../api/contract/messages';
import type { Call } from '../../calls/contract/call-model';
import { PresenceService } from '../../people/contract/presence';
import { dialoutNumberOf, dialoutNumberOfRoute } from '../../people/shared/dialout-number';
import { latestOf } from '../../people/shared/latest-of';
import { PersonRowComponent } from '../../people/shared/person-row.component';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';
import { KeyListDirective } from '../../widgets/key-list';
import { SearchComponent } from '../../widgets/search';
import { TranslatePipe } from '../../widgets/translate';
import { QuickDialListComponent } from '../quick-dial/quick-dial-list.component';
import { CallActions } from '../shared/call-actions';
import { ForwardOptionsComponent } from './forward-options.component';

const mostResults = 8;

/** To whom a call goes instead: somebody who is found by name, a quick dial key, or any number. */
@Component({
  selector: 'call-forward',
  imports: [
    ForwardOptionsComponent,
    KeyListDirective,
    PersonRowComponent,
    QuickDialListComponent,
    SearchComponent,
    TranslatePipe,
  ],
  host: { class: 'stack' },
  templateUrl: './call-forward.component.html',
  styles: `
    .results { max-height: 16rem; overflow-y: auto; margin-inline: calc(-1 * var(--space-2)); }
    .btn { flex: 1; }
  `,
})
export class CallForwardComponent {
  readonly call = input.required<Call>();
  readonly done = output();

  protected readonly term = signal('');
  /** What can be dialled as it stands. */
  protected readonly isNumber = computed(() => /^[+*#\d][-\d\s()/*#]*$/.test(this.term().trim()));
  protected readonly rings = computed(() => this.call().status === 'Connecting');
  private readonly actions = inject(CallActions);
  private readonly usual = dataEventToSignal(this.actions.control.callForwardSettings);
  // What the user has set for all calls, until something else is chosen for this one.
  protected readonly onBusy = linkedSignal<ForwardAction>(() => this.usual()?.actionOnBusy ?? 'Continue');
  protected readonly back = linkedSignal(() => (this.usual()?.forwardBackOnIdleMsec ?? 1) > 0);
  protected readonly mayChoose = inject(RightsService).hasRight('VoipVipFeatures');

  private readonly presences = inject(PresenceService);
  private readonly found = latestOf(() => {
    const searchTerm = this.term().trim();
    const search = { searchTerm, withPhoneNumberOnly: true, maxResults: mostResults };
    return searchTerm ? this.presences.observePresenceList(0, search) : undefined;
  });
  protected readonly persons = computed(() =>
    (this.found()?.presences ?? []).map((person) => ({ person, number: dialoutNumberOf(person) })),
  );
  protected readonly lines = computed(() =>
    (this.found()?.routePresences ?? []).map((line) => ({ line, number: dialoutNumberOfRoute(line) })),
  );

  protected async forward(number = this.term().trim()): Promise<void> {
    if (!number) return;
    const { control } = this.actions;
    const options = this.mayChoose ? { onBusy: this.onBusy(), back: this.back() } : undefined;
    const forwarded = await this.actions.run(() => control.forwardCall(this.call(), { number }, options), {
      key: 'call.forward.failed',
      args: number,
    });
    if (forwarded) this.done.emit();
  }

  /** The user talks to the new one first, and connects both afterwards. */
  protected async ask(): Promise<void> {
    const number = this.term().trim();
    if (await this.actions.run(() => this.actions.control.initiateCall({ number }))) this.done.emit();
  }
}
