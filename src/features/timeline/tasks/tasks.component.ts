import { Component, computed, DestroyRef, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LoginService } from '#api/contract/login';
import { claimReaction } from '#features/chat/contract/chat-message';
import { mediaPreviewApp } from '#features/chat/contract/media-preview';
import { ChatOutbox } from '#features/chat/contract/outbox';
import { RoomService } from '#features/chat/contract/rooms';
import { injectMayWrite } from '#features/chat/shared/may-write';
import { NamesPipe } from '#features/chat/shared/names.pipe';
import { react } from '#features/chat/shared/reactions';
import { TaskBoxDirective } from '#features/chat/shared/task-box';
import { AvatarComponent } from '#features/people/shared/avatar.component';
import { DateHelper } from '#foundation/contract/dates';
import { JidHelper } from '#foundation/contract/jids';
import { AppRef } from '#ui/frame/contract/layout';
import { latestOf } from '#ui/frame/contract/signals';
import { injectRequest } from '#ui/frame/shared/request';
import { SideBarContentDirective } from '#ui/frame/shared/side-bar-content';
import { keepPlaces } from '#ui/widgets/aim';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { TasksSettings } from '../contract/apps';
import { TimelineOpenService } from '../contract/open';
import { TimelineService } from '../contract/timeline';
import { TimelineQuickFilter } from '../filter/quick-filter';
import { rememberTasks } from './show-tasks';
import { type Task, tasksOf } from './task-list';

/** Tasks are few, so that more of the past is worth a look. */
const historyCount = 200;

/** What is to be done in a conversation, and what has been done. */
@Component({
  selector: 'timeline-tasks',
  imports: [
    AvatarComponent,
    NamesPipe,
    SideBarContentDirective,
    TaskBoxDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './tasks.component.html',
  styleUrl: './tasks.component.css',
})
export class TasksAppComponent {
  private readonly app = inject<AppRef<TasksSettings>>(AppRef);
  private readonly outbox = inject(ChatOutbox);
  private readonly timelines = inject(TimelineOpenService);
  protected readonly mayWrite = injectMayWrite();
  private readonly request = injectRequest();
  private readonly ownJid = inject(LoginService).user.value?.userChatId;

  private readonly subscription = this.subscribe();
  private readonly result = toSignal(this.subscription.results);
  protected readonly waiting = computed(() => this.result()?.waitingForFirstServerResponse ?? true);
  protected readonly isUnknown = computed(() =>
    [...(this.result()?.sources.values() ?? [])].some(({ failed }) => failed),
  );
  private readonly rooms = inject(RoomService);
  private readonly room = latestOf(() => {
    const { jid, isChatRoom } = this.app.appSettings();
    return isChatRoom ? this.rooms.observeChatRoomPresence(0, jid) : undefined;
  });
  /** What is to be done in a room is for those who are in it. */
  protected readonly isOutside = computed(() => this.app.appSettings().isChatRoom && !this.room()?.joined);
  protected readonly tasks = keepPlaces(
    () => (this.isOutside() ? [] : tasksOf(this.result()?.values ?? [])),
    ({ referenceId }) => referenceId,
  );

  constructor() {
    this.app.setTitle('app.tasks', undefined, 'icon-task');
    this.app.setLayoutingPreferences({ sizes: [{ width: 280, height: 120 }], stretchable: true });
    inject(DestroyRef).onDestroy(() => this.subscription.unsubscribe());
    rememberTasks();
  }

  protected openPicture({ pictures: images }: Task, selectedIndex: number): void {
    void this.app.openAssociatePopup(undefined, 'media', mediaPreviewApp, { images, selectedIndex });
  }

  protected toggleClaim({ message }: Task): void {
    const claim = { reaction: claimReaction };
    void this.request.run(() => react(this.outbox, message, this.ownJid, claim));
  }

  protected isMine({ handsRaisedJid }: Task): boolean {
    return handsRaisedJid.some((jid) => JidHelper.bareJidEquals(jid, this.ownJid));
  }

  /** As long as it is to be done, the button tells that the user alone has taken it. */
  protected namesClaimers(task: Task): boolean {
    const { length } = task.handsRaisedJid;
    return length > 1 || (length === 1 && (task.done || !this.isMine(task)));
  }

  protected moveToTodo({ referenceId }: Task): void {
    const { jid, isChatRoom } = this.app.appSettings();
    const timeline = isChatRoom
      ? this.timelines.getRoomTimelineForJid(jid)
      : this.timelines.getPersonTimelineForJid(jid);
    timeline?.instance.scrollToReferenceId(referenceId);
  }

  protected dateOf(time: number | undefined): string {
    return DateHelper.formatDateTime(time);
  }

  private subscribe() {
    const { jid, isChatRoom: groupChat } = this.app.appSettings();
    const quickFilters = new Set(['Task', 'TaskRecent'] as const);
    return inject(TimelineService).subscription(
      new TimelineQuickFilter({ jid, groupChat, quickFilters, historyCount }),
    );
  }
}
