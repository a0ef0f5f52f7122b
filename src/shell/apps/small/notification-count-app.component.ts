import { Component, computed, inject } from '@angular/core';
import { ChatService } from '#features/chat/contract/chat';
import { TimelineOpenService } from '#features/timeline/contract/open';
import { AppRef } from '#ui/frame/contract/layout';
import { NotificationService } from '#ui/frame/contract/notifications';
import { dataEventToSignal } from '#ui/frame/contract/signals';

/** Shows nothing itself: it counts for whoever reads its `instance`. */
@Component({ selector: 'notification-count-app', template: '' })
export class NotificationCountAppComponent {
  private readonly app = inject(AppRef);
  private readonly timelines = inject(TimelineOpenService);
  private readonly notifications = dataEventToSignal(inject(NotificationService).onChanged);
  private readonly space = computed(() => this.app.layoutInfo().calculatedSpace);

  readonly chatCount = dataEventToSignal(inject(ChatService).onGlobalUnreadMessageCount, { initialValue: 0 });
  /** Messages and calls have counts of their own. */
  readonly othersCount = computed(
    () =>
      this.notifications()?.filter(({ notificationType }) => notificationType === 'ChatOnline').length ?? 0,
  );
  readonly callCount = 0;
  readonly fullCount = computed(() => this.chatCount() + this.othersCount() + this.callCount);

  readonly showLogo = computed(() => (this.space()?.width ?? 0) >= 280);
  readonly showAllIcons = computed(() => (this.space()?.width ?? 0) >= 180);
  readonly height = computed(() => this.space()?.height);

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [280, 180, 60].map((width) => ({ width, height: 0 })),
      stretchable: false,
      tabable: false,
      minimized: false,
      layoutOn: ['Large', 'Medium'],
    });
  }

  openOwnTimeline(): void {
    void this.timelines.openMyTimeline();
  }
}
