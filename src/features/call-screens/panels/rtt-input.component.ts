import { Component, computed, DestroyRef, inject, input, linkedSignal, output, signal } from '@angular/core';
import { scan } from 'rxjs';
import type { Call } from '#features/calls/contract/call-model';
import { type ActiveCallParticipants, ActiveCallService } from '#features/webrtc/contract/active-call';
import { type RttMessageEntry, updateMessageList } from '#features/webrtc/contract/webrtc';
import { getLogger } from '#foundation/contract/logging';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { CallControlMenu } from '../buttons/call-control-menu';
import { nameOfParticipant } from '../conference/participants';
import { followCall } from '../facts/follow';

const log = getLogger('CallText');
const nothing: readonly RttMessageEntry[] = [];
const longestText = 20_000;
/** Whoever pauses has finished a thought. */
const readMessageTimeoutMs = 30_000;

/** People in a call write to each other, and read every word while it is being written. */
@Component({
  selector: 'rtt-input',
  imports: [TooltipDirective, TranslatePipe],
  host: { class: 'stack' },
  template: `
    <div class="texts">
      <div role="log">
        @for (entry of rttMessages(); track entry.uniqueId) {
          <p><b>{{ entry.sender ? nameOf(entry.sender) : ('activecall.you' | translate) }}</b> {{ entry.text }}</p>
        }
      </div>
    </div>
    @if (isOver()) {
      <div class="line">
        <p class="muted" role="status">{{ 'callCard.ended.normal' | translate }}</p>
        <button class="btn push" type="button" (click)="done.emit()">{{ 'generic.close' | translate }}</button>
      </div>
    } @else {
      <form class="line" (submit)="closeMessage($event)">
        <input
          #field
          class="input grow"
          [maxLength]="longest"
          [disabled]="!call().callActionInfo.canSendRtt"
          [placeholder]="'activecall.rtt.hint' | translate"
          [attr.aria-label]="'callCard.tool.RttChat' | translate"
          [value]="currentMessage()"
          (input)="onInput(field.value)"
        />
        <button
          class="btn btn-icon btn-solid"
          type="submit"
          [disabled]="!currentMessage() || !call().callActionInfo.canSendRtt"
          [text-tooltip]="'generic.send' | translate"
        >
          <i class="icon icon-send" aria-hidden="true"></i>
        </button>
      </form>
    }
  `,
  styles: `
    /* It grows from below, so that the latest stays in sight until somebody scrolls up. */
    .texts { display: flex; flex-direction: column-reverse; max-height: 16rem; overflow-y: auto; }
    .texts > div { display: grid; gap: var(--space-1); }
    p { overflow-wrap: anywhere; }
  `,
})
export class RttInputComponent {
  readonly call = input.required<Call>();
  readonly done = output();

  protected readonly isOver = computed(() => this.call().status === 'Closed');

  protected readonly longest = longestText;
  protected readonly currentMessage = signal('');
  /** By when a text was begun, the others know it from the next one. */
  private currentMessageOpenTimestamp = 0;
  private pause?: ReturnType<typeof setTimeout>;

  private readonly control = inject(CallControlMenu).control;
  private readonly service = inject(ActiveCallService);
  private readonly callId = computed(() => this.call().callId);
  private readonly participants = followCall<ActiveCallParticipants>(
    this.callId,
    (id) => this.service.observeActiveCallParticipantsNoStream(id),
    { others: [] },
  );
  /** Whoever has left the conference has still written what stands here. */
  private readonly names = linkedSignal<ActiveCallParticipants, ReadonlyMap<number | undefined, string>>({
    source: this.participants,
    computation: ({ others }, last) =>
      new Map([
        ...(last?.value ?? []),
        ...others.map((one) => [one.dataChannelTargetId, nameOfParticipant(one)] as const),
      ]),
  });
  private readonly entries = followCall<readonly RttMessageEntry[]>(
    this.callId,
    (id) =>
      this.service
        .observeRttMessages(id)
        .pipe(scan((list, entry) => updateMessageList(entry, list), nothing)),
    nothing,
  );
  /** What was deleted leaves an empty text behind; of a text without a sender, nobody in a conference knows whose it is. */
  protected readonly rttMessages = computed(() =>
    this.entries().filter(({ text, sender }) => text && !(sender < 0 && this.call().conferenceId)),
  );

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.pause));
  }

  protected nameOf(sender: number): string {
    const [other, another] = this.participants().others;
    return this.names().get(sender) ?? (other && !another ? nameOfParticipant(other) : '');
  }

  protected onInput(text: string): void {
    clearTimeout(this.pause);
    this.pause = setTimeout(() => this.closeMessage(), readMessageTimeoutMs);
    this.currentMessageOpenTimestamp ||= Date.now();
    this.currentMessage.set(text.slice(0, longestText));
    this.sendRttMessageDataChannelMessage(false);
  }

  protected closeMessage(event?: Event): void {
    event?.preventDefault();
    clearTimeout(this.pause);
    if (this.currentMessage()) this.sendRttMessageDataChannelMessage(true);
    this.currentMessageOpenTimestamp = 0;
    this.currentMessage.set('');
  }

  /** Always all of it, so that the next key mends what was lost. */
  private sendRttMessageDataChannelMessage(finished: boolean): void {
    const sent = this.control.sendRttMessage(
      this.callId(),
      this.currentMessageOpenTimestamp,
      finished,
      this.currentMessage(),
    );
    log.reason('RTT error', sent)();
  }
}
