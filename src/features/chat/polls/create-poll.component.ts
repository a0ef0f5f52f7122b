import { afterNextRender, Component, computed, effect, Injector, inject } from '@angular/core';
import { environment } from '#foundation/contract/client';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { ChatService } from '../contract/chat';
import { messageBoxOf } from '../shared/message-boxes';
import type { CreatePollSettings } from './create-poll-app';

const minute = 60_000;
const hour = 60 * minute;
const day = 24 * hour;

/** How long a poll can run, with the keys of their names. Developers see polls end while they wait. */
const durations: readonly (readonly [msecs: number, name?: string])[] = [
  ...(environment.production ? [] : ([[10_000], [90_000], [120_000]] as const)),
  [5 * minute, 'minutes5'],
  [10 * minute, 'minutes10'],
  [30 * minute, 'minutes30'],
  [hour, 'hours1'],
  [2 * hour, 'hours2'],
  [4 * hour, 'hours4'],
  [8 * hour, 'hours8'],
  [day, 'days1'],
  [3 * day, 'days3'],
  [7 * day, 'weeks1'],
  [14 * day, 'weeks2'],
];

/** Asks everybody in a conversation. */
@Component({
  selector: 'create-poll',
  imports: [TooltipDirective, TranslatePipe],
  templateUrl: './create-poll.component.html',
  styles: `
    :host {
      display: grid;
      align-content: start;
      gap: var(--space-3);
      padding: 0 var(--space-4) var(--space-4);
    }
  `,
})
export class CreatePollComponent {
  private readonly app = inject<AppRef<CreatePollSettings>>(AppRef);
  /** Several may be open, each with names for its own fields. */
  protected readonly id = `${this.app.appId}-`;
  private readonly chat = inject(ChatService);
  private readonly request = injectRequest();
  private readonly injector = inject(Injector);
  private readonly settings = this.app.appSettings;

  protected readonly durations = durations;
  protected readonly question = computed(() => this.settings().question ?? '');
  protected readonly answers = computed(() => this.settings().answers ?? ['', '']);
  protected readonly allowMultipleAnswers = computed(() => !!this.settings().allowMultipleAnswers);
  /** One that is no longer offered counts as none. */
  protected readonly selectedTimeMs = computed(() => {
    const { selectedTimeMs } = this.settings();
    return durations.find(([msecs]) => msecs === selectedTimeMs)?.[0];
  });
  private readonly options = computed(() =>
    this.answers()
      .map((answer) => answer.trim())
      .filter(Boolean),
  );
  protected readonly begun = computed(() => this.question().trim() !== '' || this.options().length > 0);
  protected readonly valid = computed(
    () => this.question().trim() !== '' && this.options().length > 1 && !this.request.running(),
  );

  constructor() {
    effect(() => this.app.closeProhibited.set(this.begun()));
    this.app.setTitle('poll.create', undefined, 'icon-poll');
    this.app.setLayoutingPreferences({
      sizes: [{ width: 400 }],
      preferPopupPlacement: ['TopLeftAligned', 'BottomLeftAligned'],
    });
  }

  protected cancel(): void {
    this.app.close();
  }

  protected change(fields: Partial<CreatePollSettings>): void {
    this.settings.update((settings) => ({ ...settings, ...fields }));
  }

  protected changeAnswer(index: number, text: string): void {
    this.change({ answers: this.answers().map((answer, i) => (i === index ? text : answer)) });
  }

  protected addAnswer(): void {
    this.change({ answers: [...this.answers(), ''] });
  }

  protected removeAnswer(index: number): void {
    this.change({ answers: this.answers().filter((_, i) => i !== index) });
  }

  protected moveFocus(event: Event, by: number): void {
    const fields = [...this.app.elementRef.nativeElement.querySelectorAll<HTMLElement>('[data-answer]')];
    fields[fields.indexOf(event.target as HTMLElement) + by]?.focus();
    event.preventDefault();
  }

  /** To the next text; after the last one to another answer. */
  protected goOn(event: Event): void {
    const field = event.target as HTMLInputElement;
    const next = () => {
      const fields = [...this.app.elementRef.nativeElement.querySelectorAll<HTMLElement>('input.input')];
      return fields[fields.indexOf(field) + 1];
    };
    if (!next() && field.value.trim()) this.addAnswer();
    afterNextRender(() => next()?.focus(), { injector: this.injector });
  }

  protected async validateAndCreatePoll(): Promise<void> {
    if (!this.valid()) return;
    const { targetJid, groupChat } = this.settings();
    const poll = {
      targetJid,
      groupChat,
      question: this.question().trim(),
      options: this.options(),
      multiselect: this.allowMultipleAnswers(),
      timeoutMsecs: this.selectedTimeMs(),
    };
    if (!(await this.request.run(() => this.chat.createVote(poll)))) return;
    this.settings.set({ targetJid, groupChat });
    const timeline = this.app.layoutManager.getAppRef(this.app.associateOf ?? '');
    this.app.close();
    if (timeline) (await messageBoxOf(timeline)).showNewest();
  }
}
