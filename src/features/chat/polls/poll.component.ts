import { Component, computed, effect, inject, input, signal } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { ChatMessageVote } from '#api/messages/chat-messages';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { systemClock } from '#foundation/clock';
import { shownName } from '#foundation/contract/formats';
import { JidHelper } from '#foundation/contract/jids';
import { TranslateService } from '#foundation/contract/texts';
import { injectRequest } from '#ui/frame/shared/request';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import type { ChatMessageData } from '../contract/chat-message';
import { EntryActions } from '../entries/entry-actions';
import { NamesPipe } from '../shared/names.pipe';
import { countVotes, untilNextTick } from './votes';

const minute = 60_000;
const coarse = { days: true, hours: true, minutes: true, seconds: true, largestValueOnly: true };

/** A poll in a conversation: first a choice, then what everybody has chosen. */
@Component({
  selector: 'entry-chat-poll',
  imports: [NamesPipe, AvatarComponent, TranslatePipe],
  host: { class: 'card' },
  templateUrl: './poll.component.html',
  styleUrl: './poll.component.css',
})
export class PollComponent {
  readonly message = input.required<ChatMessageData>();
  readonly vote = input.required<Data<ChatMessageVote>>();

  protected readonly shownName = shownName;
  protected readonly question = computed(() => shownName(this.message().text));

  private readonly chat = inject(ChatService);
  private readonly texts = inject(TranslateService);
  private readonly actions = inject(EntryActions);
  private readonly now = signal(systemClock.now());

  private readonly selectedAnswersBefore = computed<ReadonlySet<number>>(() => {
    const { options = [] } = this.vote();
    const isOwn = (jid?: string) => JidHelper.bareJidEquals(jid, this.actions.ownJid);
    return new Set(options.flatMap(({ voterJids }, index) => (voterJids?.some(isOwn) ? index : [])));
  });
  private readonly begun = computed(() => this.actions.begunVotes().get(this.message().stableId ?? ''));
  protected readonly selectedAnswersCurrent = computed(() => this.begun() ?? this.selectedAnswersBefore());
  protected readonly userVoted = computed(() => this.selectedAnswersBefore().size > 0);
  protected readonly pollEnded = computed(() => {
    const { timeout } = this.vote();
    return !!timeout && timeout <= this.now();
  });
  /** Whoever hasn't voted wants to see what the others have chosen. */
  protected readonly showsResult = signal(false);
  protected readonly userVoting = computed(
    () => !this.pollEnded() && !this.showsResult() && (!!this.begun() || !this.userVoted()),
  );
  protected readonly results = computed(() => countVotes(this.vote().options ?? []));
  protected readonly request = injectRequest();

  protected readonly endLabel = computed(() => {
    const { timeout } = this.vote();
    if (!timeout) return '';
    if (this.pollEnded()) return this.texts.getTranslation('poll.vote.end');
    const left = timeout - this.now();
    const duration = this.texts.getDurationLocaleString(
      left,
      left > minute ? coarse : { seconds: true, displayZeroValues: true },
    );
    return this.texts.getTranslation('poll.vote.end.in', [duration]);
  });

  constructor() {
    effect((onCleanup) => {
      const { timeout } = this.vote();
      const wait = timeout ? untilNextTick(timeout - this.now()) : undefined;
      if (wait) onCleanup(systemClock.after(wait, () => this.now.set(systemClock.now())));
    });
  }

  private choose(chosen: ReadonlySet<number> | undefined): void {
    const { stableId = '' } = this.message();
    this.actions.begunVotes.update((known) => {
      const begun = new Map(known);
      if (chosen) begun.set(stableId, chosen);
      else begun.delete(stableId);
      return begun;
    });
  }

  protected toggle(index: number): void {
    const chosen = this.selectedAnswersCurrent();
    const others = this.vote().multiselect ? [...chosen].filter((one) => one !== index) : [];
    this.choose(new Set(chosen.has(index) ? others : [...others, index]));
  }

  protected changeVote(): void {
    this.showsResult.set(false);
    if (this.userVoted()) this.choose(this.selectedAnswersCurrent());
  }

  protected submitVote(): Promise<void> {
    return this.send(this.selectedAnswersCurrent());
  }

  protected removeVote(): Promise<void> {
    return this.send(new Set());
  }

  private async send(chosen: ReadonlySet<number>): Promise<void> {
    const before = this.selectedAnswersBefore();
    const added = [...chosen].filter((index) => !before.has(index));
    const removed = [...before].filter((index) => !chosen.has(index));
    const { stableId = '', groupChat } = this.message();
    const isDone = await this.request.run(async () => {
      if (added.length || removed.length) await this.chat.updateVotes(stableId, groupChat, added, removed);
    });
    if (isDone) this.choose(undefined);
  }
}
