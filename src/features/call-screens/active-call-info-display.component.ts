import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import type { ParticipantStatuses } from '#features/webrtc/contract/active-call';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { connectionTrouble } from './connection-trouble';
import { CallTimerComponent } from './shared/call-timer.component';
import { injectCallTitle } from './shared/call-title';
import { CallTransfers } from './shared/transfers';

/** In one line, with whom the user talks and how the call stands. */
@Component({
  selector: 'active-call-info-display',
  imports: [CallTimerComponent, TooltipDirective, TranslatePipe],
  host: { '[class]': `'line ' + state().look` },
  template: `
    <h2 class="title cut" [title]="title()">{{ title() }}</h2>
    <span class="call-state live">
      <call-timer [call]="call()" />
      @if (state().key !== 'callCard.open') { <span class="cut" role="status">{{ state().key | translate: state().name }}</span> }
    </span>
    @if (call().callActionInfo.recording) {
      <span class="chip tone-danger"><i class="icon icon-record" aria-hidden="true"></i>{{ 'activecall.recording' | translate }}</span>
    }
    @if (call().callActionInfo.muteRemote) {
      <span class="chip"><i class="icon icon-speaker-off" aria-hidden="true"></i>{{ 'activecall.remoteMuted' | translate }}</span>
    }
    @if (call().callActionInfo.requestingAttention) {
      <span class="chip tone-warning"><i class="icon icon-attention" aria-hidden="true"></i>{{ 'activecall.attentionOwn' | translate }}</span>
    }
    @if (attention(); as count) {
      <span class="chip tone-warning" [text-tooltip]="'activecall.attentionCount' | translate: count">
        <i class="icon icon-attention" aria-hidden="true"></i>{{ count }}
      </span>
    }
    @if (trouble(); as trouble) {
      <span class="chip tone-danger" role="alert">
        <i class="icon icon-warning" aria-hidden="true"></i>{{ 'activecall.' + trouble | translate }}
      </span>
    }
  `,
  styles: `
    :host { --gap: var(--space-3); min-width: 0; }
    /* How the call stands gives way to who it is, but not the time. */
    .title { flex: none; max-width: calc(100% - 4.5rem); }
    .call-state { min-width: 3.5rem; }
    .chip { flex: none; }
  `,
})
export class ActiveCallInfoDisplayComponent {
  readonly call = input.required<Call>();
  readonly statuses = input<ParticipantStatuses>(new Map());

  private readonly transfers = inject(CallTransfers);
  protected readonly state = computed(() => this.transfers.stateOf(this.call()));
  protected readonly title = injectCallTitle(this.call);
  protected readonly attention = computed(
    () => [...this.statuses()].filter(([id, { attention }]) => id !== '0' && attention).length,
  );
  protected readonly trouble = computed(() =>
    this.call().state === 'Open' ? connectionTrouble(this.statuses()) : undefined,
  );
}
