import {
  computed,
  DestroyRef,
  Injectable,
  Injector,
  inject,
  runInInjectionContext,
  signal,
} from '@angular/core';
import type { EntityId } from '#api/messages/envelope';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import { lineText } from '#ui/frame/contract/notification';
import { errorLines, NotificationService } from '#ui/frame/contract/notifications';
import type { ActionError, EntityAction } from '../contract/entity-screen';
import type { FormState } from '../contract/form-state';
import { EntityScreenContext } from './screen-context';

const log = getLogger('EntityActions');

interface ActionRun {
  readonly ids: readonly EntityId[];
  readonly action: EntityAction;
  /** What had been filled in for it. */
  readonly values: object;
  /** Nothing while the server is at work. */
  readonly outcome?: ActionOutcome;
  readonly isRead?: boolean;
}

interface ActionOutcome {
  readonly hasFailed: boolean;
  /** The name of the action, and one line for each entity with which it did not work. */
  readonly lines: readonly string[];
}

/** What has been started for entities, and how it ended: each belongs to those it was started for, whatever is shown. */
@Injectable()
export class ActionRuns {
  private readonly context = inject(EntityScreenContext);
  private readonly notifications = inject(NotificationService);
  private readonly injector = inject(Injector);
  private readonly runs = signal<readonly ActionRun[]>([]);
  private isClosed = false;

  private readonly shown = computed(() =>
    this.runs().find(({ ids }) => EqualityHelper.equals(ids, this.context.settings().selectedIds)),
  );
  readonly isRunning = computed(() => !!this.shown() && !this.shown()?.outcome);
  readonly outcome = computed(() => (this.shown()?.isRead ? undefined : this.shown()?.outcome));

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.isClosed = true;
    });
  }

  async start(
    action: EntityAction,
    ids: readonly EntityId[],
    form: FormState,
    values: object = {},
  ): Promise<void> {
    if (this.runs().some((run) => !run.outcome && EqualityHelper.equals(run.ids, ids))) return;
    const started: ActionRun = { ids, action, values };
    const name = this.textOf(action.labelKey);
    this.replace(started);
    try {
      const failures = await runInInjectionContext(this.injector, () =>
        action.run(this.context.api, ids, form, values),
      );
      const failed = new Set(failures.flatMap(({ id }) => (id === undefined ? [] : String(id))));
      const done = failed.size ? ids.length - failed.size : 0;
      const partly =
        done > 0 ? [this.context.words.texts.getTranslation('form.action.partly', [done, failed.size])] : [];
      const lines = [name, ...partly, ...failures.map((failure) => this.lineFor(failure))];
      const isSeen = this.end(started, { hasFailed: failures.length > 0, lines });
      if (failures.length && !isSeen) this.notifications.publishWarn(lines.map((msg) => ({ msg })));
    } catch (error) {
      log.reason(action.labelKey, error)();
      const reasons = errorLines(error).map((line) => lineText(this.context.words.texts, line));
      const isSeen = this.end(started, { hasFailed: true, lines: [name, ...reasons] });
      if (!isSeen) this.notifications.publishError(error, { key: action.labelKey });
    }
  }

  /** Answers whether it is shown where it was begun. */
  private end(started: ActionRun, outcome: ActionOutcome): boolean {
    this.replace({ ...started, outcome });
    return !this.isClosed && this.outcome() === outcome;
  }

  /** What had been filled in for an action that failed, so that it can be tried again. */
  triedWith({ labelKey }: Pick<EntityAction, 'labelKey'>): object | undefined {
    const run = this.shown();
    return run?.outcome?.hasFailed && run.action.labelKey === labelKey ? run.values : undefined;
  }

  markAsRead(): void {
    const shown = this.shown();
    if (shown) this.replace({ ...shown, isRead: true });
  }

  private replace(run: ActionRun): void {
    this.runs.update((runs) => [...runs.filter(({ ids }) => !EqualityHelper.equals(ids, run.ids)), run]);
  }

  private textOf(key: string): string {
    return this.context.words.texts.getTranslationIfExists(key);
  }

  private lineFor({ id, messageKey, subject }: ActionError): string {
    const { displays } = this.context.words;
    const message = this.textOf(messageKey);
    if (id === undefined) return subject ? `${subject}: ${message}` : message;
    return `${displays?.get(this.context.screen.entityName, id)?.fullDisplay ?? id}: ${message}`;
  }
}
