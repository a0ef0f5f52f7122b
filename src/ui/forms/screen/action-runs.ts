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
import { NotificationService } from '#ui/frame/contract/notifications';
import type { ActionError, EntityAction } from '../contract/entity-screen';
import type { FormState } from '../contract/form-state';
import { EntityScreenContext } from './screen-context';

const log = getLogger('EntityActions');

interface ActionRun {
  readonly ids: readonly EntityId[];
  readonly action: string;
  /** One line for each entity with which it did not work; nothing while the server is at work. */
  readonly errors?: readonly string[];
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
  readonly isRunning = computed(() => !!this.shown() && !this.shown()?.errors);
  readonly outcome = computed(() => {
    const { action, errors } = this.shown() ?? {};
    return action !== undefined && errors ? { action, errors } : undefined;
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.isClosed = true;
    });
  }

  async start(action: EntityAction, ids: readonly EntityId[], form: FormState, values = {}): Promise<void> {
    if (this.runs().some((run) => !run.errors && EqualityHelper.equals(run.ids, ids))) return;
    const started: ActionRun = { ids, action: this.textOf(action.labelKey) };
    this.replace(ids, started);
    try {
      const failures = await runInInjectionContext(this.injector, () =>
        action.run(this.context.api, ids, form, values),
      );
      const errors = failures.map((failure) => this.lineFor(failure));
      this.replace(ids, { ...started, errors });
      const isSeen = !this.isClosed && this.outcome()?.errors === errors;
      if (errors.length && !isSeen)
        this.notifications.publishWarn([started.action, ...errors].map((msg) => ({ msg })));
    } catch (error) {
      log.reason(action.labelKey, error)();
      this.replace(ids);
      this.notifications.publishError(error, { key: action.labelKey });
    }
  }

  forget(): void {
    const shown = this.shown();
    this.runs.update((runs) => runs.filter((run) => run !== shown));
  }

  private replace(ids: readonly EntityId[], run?: ActionRun): void {
    const others = this.runs().filter((other) => !EqualityHelper.equals(other.ids, ids));
    this.runs.set(run ? [...others, run] : others);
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
