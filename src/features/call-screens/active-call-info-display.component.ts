import { Component, computed, inject, input } from '@angular/core';
import type { Call } from '#features/calls/contract/call-model';
import type { ParticipantStatuses } from '#features/webrtc/contract/active-call';
import { TranslatePipe } from '#ui/widgets/translate';
import { connectionTrouble } from './connection-trouble';
import { CallTimerComponent } from './shared/call-timer.component';
import { injectCallTitle } from './shared/call-title';
import { CallTransfers } from './shared/transfers';

/** In one line, with whom the user talks and how the call stands. */
@Component({
  selector: 'active-call-info-display',
  imports: [CallTimerComponent, TranslatePipe],
  host: { '[class]': `'line ' + state().look` },
  template: `
    <h2 class="title cut" [title]="title()">{{ title() }}</h2>
    <span class="call-state live">
      <call-timer [call]="call()" />
      @if (state().key !== 'callCard.open') { <span class="cut" role="status">{{ state().key | translate: state().name }}</span> }
    </span>
    @for (badge of badges(); track badge.text) {
      <span [class]="'chip tone-' + badge.tone" [attr.role]="badge.tone === 'danger' ? 'status' : null" [title]="badge.text | translate: badge.count">
        <i [class]="'icon icon-' + badge.icon" aria-hidden="true"></i>
        @if (badge.count) { {{ badge.count }} }
        <span class="words" [class.visually-hidden]="badge.count">{{ badge.text | translate: badge.count }}</span>
      </span>
    }
  `,
  styles: `
    :host { --gap: var(--space-3); min-width: 0; container-type: inline-size; }
    /* How the call stands gives way to who it is, but not the time. */
    .title { flex: none; max-width: calc(100% - 4.5rem); }
    .call-state { min-width: 3.5rem; }
    .chip { flex: none; }
    /* Beside the buttons of a small window, only the signs have room. */
    @container (width < 26rem) { .words { position: absolute; clip-path: inset(50%); } }
  `,
})
export class ActiveCallInfoDisplayComponent {
  readonly call = input.required<Call>();
  readonly statuses = input<ParticipantStatuses>(new Map());

  private readonly transfers = inject(CallTransfers);
  protected readonly state = computed(() => this.transfers.stateOf(this.call()));
  protected readonly title = injectCallTitle(this.call);
  protected readonly badges = computed((): readonly Badge[] => {
    const { callActionInfo: info, state } = this.call();
    const hands = [...this.statuses()].filter(([id, { attention }]) => id !== '0' && attention).length;
    const trouble = state === 'Open' && connectionTrouble(this.statuses());
    const badges: readonly (Badge | false)[] = [
      info.recording && { icon: 'record', tone: 'danger', text: 'activecall.recording' },
      info.muteRemote && { icon: 'speaker-off', tone: 'accent', text: 'activecall.remoteMuted' },
      info.requestingAttention && { icon: 'attention', tone: 'warning', text: 'activecall.attentionOwn' },
      hands > 0 && { icon: 'attention', tone: 'warning', text: 'activecall.attentionCount', count: hands },
      !!trouble && { icon: 'warning', tone: 'danger', text: `activecall.${trouble}` },
    ];
    return badges.filter((badge) => !!badge);
  });
}

/** Something about the call that nobody is to overlook. */
interface Badge {
  readonly icon: string;
  readonly tone: 'accent' | 'warning' | 'danger';
  readonly text: string;
  readonly count?: number;
}
