import type { UserClientService } from '#api/clients/entities';
import type { LoginService } from '#api/contract/login';
import { DaoUpdateRequest, type DaoUpdateResponse } from '#api/messages/data-access';
import { Settings, User } from '#api/messages/users';
import type { Clock } from '#foundation/clock';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type Remover } from '#foundation/contract/events';
import type { RightsService } from '#ui/frame/contract/rights';
import { type UserSetting, UserSettingsPersistService } from '../contract/user-settings';
import { refusal } from '../shared/refusal';

/** Who sets up several things gets along with few requests. */
const gatherMsecs = 500;

interface Change {
  readonly value: unknown;
  readonly done: PromiseWithResolvers<void>;
}
type Changes = ReadonlyMap<UserSetting, Change>;

export class UserSettingsPersistServiceImpl extends UserSettingsPersistService {
  readonly userSettings = new DataEventDispatcher<Settings>();
  private waiting = new Map<UserSetting, Change>();
  private writing = false;
  private cancel?: () => void;
  private readonly stop: Remover;

  constructor(
    private readonly users: Pick<UserClientService, 'update'>,
    private readonly login: Pick<LoginService, 'user'>,
    rights: Pick<RightsService, 'onUser'>,
    private readonly clock: Clock,
  ) {
    super();
    this.stop = rights.onUser.on(({ settings }) => {
      this.userSettings.triggerIfChanged(settings ?? new Settings());
    });
  }

  destroy(): void {
    this.stop();
    this.persist();
  }

  /** Writes at once what still waits, as nobody may be there to do it later. */
  persist(): void {
    this.cancel?.();
    this.cancel = undefined;
    void this.write();
  }

  schedulePersist<K extends UserSetting>(name: K, value: Settings[K]): Promise<void> {
    // Whoever chose before hears of it with the later choice.
    const done = this.waiting.get(name)?.done ?? Promise.withResolvers<void>();
    this.waiting.set(name, { value, done });
    this.schedule();
    return done.promise;
  }

  private schedule(): void {
    this.cancel ??= this.clock.after(gatherMsecs, () => {
      this.cancel = undefined;
      if (this.writing) this.schedule();
      else void this.write();
    });
  }

  private async write(): Promise<void> {
    const stored = this.userSettings.value;
    const changes = this.waiting;
    this.waiting = new Map();
    for (const [name, { value, done }] of changes) {
      if (!stored || !EqualityHelper.equals(stored[name], value)) continue;
      done.resolve();
      changes.delete(name);
    }
    if (!changes.size) return;
    this.writing = true;
    try {
      this.finish(changes, await this.users.update(this.requestFor(changes)));
    } catch (error) {
      for (const { done } of changes.values()) done.reject(error);
    } finally {
      this.writing = false;
    }
  }

  private requestFor(changes: Changes): DaoUpdateRequest {
    const settings = Settings.of(valuesOf(changes));
    return DaoUpdateRequest.of({
      requestType: 'Update',
      ids: [this.login.user.value?.userId ?? 0],
      updateData: User.of({ settings }),
      updateFields: [...changes.keys()].map((name) => `settings.${name}`),
    });
  }

  private finish(changes: Changes, answer: DaoUpdateResponse): void {
    const wrong = new Map(
      [...(answer.fieldErrors?.values() ?? [])].flatMap(({ fieldErrors }) => [...(fieldErrors ?? [])]),
    );
    const errorsOf = (name: string) => wrong.get(`settings.${name}`) ?? wrong.get(name);
    const isOneWrong = [...changes.keys()].some(errorsOf);
    if (answer.success) {
      const stored = { ...this.userSettings.value, ...valuesOf(changes) };
      this.userSettings.triggerIfChanged(Settings.of(stored));
    }
    for (const [name, change] of changes) {
      const [error] = errorsOf(name)?.errors ?? answer.globalErrors?.errors ?? [];
      if (answer.success) change.done.resolve();
      else if (error || !isOneWrong) change.done.reject(refusal(error));
      // One wrong value must not cost the others that went with it.
      else if (this.waiting.has(name))
        this.waiting.get(name)!.done.promise.then(change.done.resolve, change.done.reject);
      else this.waiting.set(name, change);
    }
    if (this.waiting.size) this.schedule();
  }
}

const valuesOf = (changes: Changes): Partial<Settings> =>
  Object.fromEntries([...changes].map(([name, { value }]) => [name, value]));
