import type { Clock } from '#foundation/clock';
import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { PromiseHelper } from '#foundation/contract/promises';
import { IdGenerator } from '#foundation/format/ids';
import type { AppNotification } from '#ui/frame/contract/notification';
import { type NewNotification, NotificationService } from '#ui/frame/contract/notifications';
import { createNotification } from '#ui/frame/notification';
import type { ButtonPress, NotificationChange, NotificationList } from './notification-list';

/** What is said within this time travels together. */
const gatherMsecs = 1;
/** A window that hangs must not silence this one for ever. */
const answerMsecs = 10_000;

type ButtonCallback = (index: number) => void;

const log = getLogger('NotificationService');

/** Hands this window's changes to the list, and runs what was registered here when a button is pressed anywhere. */
export class NotificationServiceImpl extends NotificationService {
  readonly onChanged;
  readonly onRemoved;

  private queue: NotificationChange[] = [];
  private publishing = false;
  private readonly callbacks = new Map<string, readonly ButtonCallback[]>();
  private readonly unanswered = new Map<string, () => void>();
  private readonly removers: readonly Remover[];

  constructor(
    private readonly list: NotificationList,
    private readonly windowId: number,
    private readonly clock: Clock,
  ) {
    super();
    this.onChanged = list.onChanged;
    this.onRemoved = list.onRemoved;
    this.removers = [
      list.onButtonTriggered.on((press) => this.buttonPressed(press)),
      list.onRemoved.on(({ id }) => this.forget(id)),
    ];
  }

  getById(id: string): AppNotification | undefined {
    return this.onChanged.value?.find((notification) => notification.id === id);
  }

  publishNotification(given: NewNotification): string {
    const { buttons = [], onUnanswered } = given;
    const id = given.id ?? `${this.windowId}_${IdGenerator.createId()}`;
    if (this.getById(id)) return id;
    // One with a fixed id may be on its way already, and does not act twice.
    this.callbacks.delete(id);
    if (buttons.some(({ run }) => run)) this.registerButtonCallback(id, (index) => buttons[index]?.run?.());
    if (onUnanswered) this.unanswered.set(id, onUnanswered);
    this.enqueue({ add: createNotification(given, id, this.clock.now()) });
    return id;
  }

  publishChange(id: string, given: NewNotification): void {
    this.enqueue({ update: createNotification(given, id, this.clock.now()) });
  }

  updateNotification(update: AppNotification): void {
    this.enqueue({ update });
  }

  remove(id: string): void {
    this.enqueue({ remove: id });
  }

  removeMatches(matches: (notification: AppNotification) => boolean): void {
    for (const notification of this.onChanged.value ?? [])
      if (matches(notification)) this.remove(notification.id);
  }

  forgetUser(): void {
    this.enqueue({ forgetUser: true });
  }

  markDisplayed(ids: readonly string[]): void {
    this.list.markDisplayed(ids);
  }

  registerButtonCallback(id: string, callback: ButtonCallback): Remover {
    this.callbacks.set(id, [...(this.callbacks.get(id) ?? []), callback]);
    return () => {
      const left = (this.callbacks.get(id) ?? []).filter((other) => other !== callback);
      if (left.length) this.callbacks.set(id, left);
      else this.callbacks.delete(id);
    };
  }

  triggerButtonByIndex(id: string, index: number): void {
    this.list.pressButton({ id, index });
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private enqueue(change: NotificationChange): void {
    this.queue.push(change);
    if (this.publishing) return;
    this.publishing = true;
    this.clock.after(gatherMsecs, () => void this.publishQueue());
  }

  /** One batch after the other, or a later one could overtake. */
  private async publishQueue(): Promise<void> {
    while (this.queue.length) {
      const changes = this.queue;
      this.queue = [];
      const answer = this.list.publishNotificationIpc(changes);
      await PromiseHelper.timeoutPromise(answer, answerMsecs).catch((error) =>
        log.reason('Notifications were lost', error)(),
      );
    }
    this.publishing = false;
  }

  private buttonPressed({ id, index }: ButtonPress): void {
    this.unanswered.delete(id);
    for (const callback of this.callbacks.get(id) ?? []) {
      try {
        callback(index);
      } catch (error) {
        log.reason('A button of a notification', error)();
      }
    }
  }

  private forget(id: string): void {
    this.callbacks.delete(id);
    const unanswered = this.unanswered.get(id);
    this.unanswered.delete(id);
    unanswered?.();
  }
}
