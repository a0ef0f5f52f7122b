import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { RoomService } from '#features/chat/contract/rooms';
import { type JoinError, joinErrorOf } from '#features/chat/shared/join-error';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import { WindowKeyboard } from '#ui/frame/contract/keyboard';
import { dataEventToSignal, latestOf } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { TimelineModel } from './timeline-model';

const log = getLogger('TimelineRoom');

/** Brings the user into the room whose timeline they open, and asks for what the room wants to know first. */
@Component({
  selector: 'timeline-room-access',
  imports: [TranslatePipe],
  template: `
    @if (deleted()) {
      <p class="card muted" role="alert">{{ 'room.RoomRemoved' | translate }}</p>
    } @else if (chatRoomLeft()) {
      <form #form class="card stack" (submit)="retryJoin($event)">
        <p role="alert">{{ error()?.key ?? 'timeline.room.left' | translate: name() : error()?.details }}</p>
        <label class="field">
          <span class="label">{{ 'timeline.room.nickname' | translate }}</span>
          <input #nickname class="input" [value]="chatRoomNick()" (input)="chatRoomNick.set(nickname.value)" />
        </label>
        @if (hadPasswordError()) {
          <label class="field">
            <span class="label">{{ 'timeline.room.password' | translate }}</span>
            <input
              #secret
              class="input"
              type="password"
              autocomplete="off"
              [value]="chatRoomPassword()"
              (input)="chatRoomPassword.set(secret.value)"
            />
          </label>
        }
        <button class="btn btn-solid push" type="submit" [disabled]="joiningRoom()">
          {{ 'app.room.participant.join' | translate }}
        </button>
      </form>
    }
  `,
  styles: '.card { max-width: 26rem; margin: var(--space-4) auto; }',
})
export class RoomAccessComponent {
  private readonly chat = inject(ChatService);
  private readonly rooms = inject(RoomService);
  private readonly model = inject(TimelineModel);
  private readonly jid = computed(() => this.model.filter().jid ?? '');
  private readonly room = latestOf(() => this.rooms.observeChatRoomPresence(0, this.jid()));
  private readonly list = dataEventToSignal(this.rooms.onRoomList);
  /**
   * Some rooms show themselves only to those who are in them, such as one that the user was invited to. Before the
   * server has told its rooms, nobody knows.
   */
  private readonly isListed = computed(() =>
    this.list()?.rooms.some(({ jId }) => JidHelper.bareJidEquals(jId, this.jid())),
  );

  protected readonly chatRoomNick = signal('');
  protected readonly chatRoomPassword = signal('');
  /** The room has asked for its password, and will again. */
  protected readonly hadPasswordError = signal(false);
  readonly joiningRoom = signal(false);
  /** Whoever was outside at the last start stays there until they press the button. */
  private readonly joinRoomTried = signal(!!untracked(this.model.settings).chatRoomLeft);
  protected readonly error = signal<JoinError | undefined>(undefined);
  protected readonly name = computed(
    () => this.room()?.name ?? this.model.settings().deletedRoom ?? JidHelper.getAccount(this.jid()),
  );
  /** Also when somebody has removed the user, or they have left elsewhere. */
  readonly chatRoomLeft = computed(() => {
    const room = this.room();
    const isOutside = !!this.error() || this.joiningRoom() || !!this.model.settings().chatRoomLeft;
    return this.joinRoomTried() && (room ? !room.joined : isOutside);
  });

  private readonly members = latestOf(() => this.rooms.observeChatRoomMemberList(0, this.jid()));
  /** Nobody can come back to it, unless somebody makes it anew. */
  protected readonly deleted = computed(
    () =>
      this.chatRoomLeft() &&
      !this.isListed() &&
      (!!this.model.settings().deletedRoom ||
        this.error()?.reason === 'roomUnavailable' ||
        !!this.members()?.removedUsers.some(({ reason }) => reason === 'RoomRemoved')),
  );

  private readonly form = viewChild<ElementRef<HTMLElement>>('form');
  private readonly password = viewChild<ElementRef<HTMLElement>>('secret');
  private readonly keyboard = inject(WindowKeyboard);

  constructor() {
    this.followRefusals();
    // It stands below the newest message, and grows with what the room asks for.
    afterRenderEffect(() => {
      this.error();
      this.form()?.nativeElement.scrollIntoView({ block: 'nearest' });
      this.keyboard.offer(this.password()?.nativeElement);
    });
    effect(() => {
      const left = this.chatRoomLeft();
      const deletedRoom = this.deleted() ? this.name() : undefined;
      untracked(() => this.model.rememberRoomLeft(left, deletedRoom));
    });
    effect(() => {
      const room = this.room();
      if ((!room && this.isListed() !== false) || untracked(() => this.joinRoomTried() || this.joiningRoom()))
        return;
      if (room?.joined) this.joinRoomTried.set(true);
      else untracked(() => void this.join());
    });
  }

  /** Elsewhere, the user has accepted an invitation. */
  private followRefusals(): void {
    const stop = this.chat.onJoinRefused.on(({ jid, error }) => {
      if (!this.joiningRoom() && JidHelper.bareJidEquals(jid, this.jid())) this.refuse(error);
    });
    inject(DestroyRef).onDestroy(stop);
  }

  protected retryJoin(event: Event): void {
    event.preventDefault();
    void this.join();
  }

  private async join(): Promise<void> {
    const nick = this.chatRoomNick().trim() || undefined;
    const password = this.chatRoomPassword() || undefined;
    this.joiningRoom.set(true);
    this.error.set(undefined);
    try {
      if (await this.chat.join(this.jid(), { autoJoin: true, nick, password }))
        this.model.rememberRoomLeft(false);
      else this.error.set(joinErrorOf(undefined));
    } catch (error) {
      log.reason('Joining a room', error)();
      this.refuse(joinErrorOf(error), password);
    } finally {
      this.joinRoomTried.set(true);
      this.joiningRoom.set(false);
    }
  }

  private refuse(error: JoinError, password?: string): void {
    this.error.set(error);
    if (error.nickname) this.chatRoomNick.set(error.nickname);
    if (error.reason !== 'passwordRequired') return;
    this.hadPasswordError.set(true);
    if (!password) return;
    this.error.set({ key: 'timeline.room.wrongPassword' });
    // Nobody sees it to correct it.
    this.chatRoomPassword.set('');
  }
}
