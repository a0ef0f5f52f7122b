import { DatePipe, NgComponentOutlet } from '@angular/common';
import { Component, forwardRef, input, signal } from '@angular/core';
import { chatEntryViews } from '../../chat/shared/timeline';
import { AvatarComponent } from '../../widgets/avatar';
import type { TimelineEntry } from '../contract/entries';
import { type EntryViews, TimelineEntryListInteractions } from '../contract/entry-view';
import { ownEntryViews } from '../entry-views/entry-views';

const views: EntryViews = { ...ownEntryViews, ...chatEntryViews };

/** Entries that never happened, drawn like all others; there is nothing to do with them. */
@Component({
  selector: 'sample-history',
  imports: [AvatarComponent, DatePipe, NgComponentOutlet],
  providers: [
    { provide: TimelineEntryListInteractions, useExisting: forwardRef(() => SampleHistoryComponent) },
  ],
  template: `
    @for (entry of entries(); track entry.referenceId) {
      @if (entry.type === 'Chat') {
        <div class="group">
          <ui-avatar [name]="name()" />
          <div>
            <div class="group-by"><strong>{{ name() }}</strong><time>{{ entry.date | date: 'HH:mm' }}</time></div>
            <ng-container *ngComponentOutlet="views[entry.type]!; inputs: { timelineEntry: entry }" />
          </div>
        </div>
      } @else {
        <ng-container *ngComponentOutlet="views[entry.type]!; inputs: { timelineEntry: entry }" />
      }
    }
  `,
})
export class SampleHistoryComponent extends TimelineEntryListInteractions {
  readonly entries = input.required<readonly TimelineEntry[]>();
  readonly name = input('');

  protected readonly views = views;
  readonly jid = signal(undefined);
  readonly personId = signal(undefined);
  readonly groupChat = signal(false);
  readonly ownTimeline = signal(true);
  readonly chatRoomDeleteAllowed = signal(false);
  readonly unreadStableIds = signal<ReadonlySet<string>>(new Set());
  readonly readUntil = signal(0);
  readonly flagged = signal<ReadonlySet<string>>(new Set());

  highlightReferenceId(): () => void {
    return () => {};
  }
  scrollToReferenceId(): void {}
  startDelete(): void {}
  toggleFlag(): void {}
}
