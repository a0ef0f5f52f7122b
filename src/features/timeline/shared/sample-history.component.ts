import { NgComponentOutlet } from '@angular/common';
import { Component, computed, forwardRef, inject, input, signal } from '@angular/core';
import { chatEntryProviders, chatEntryViews } from '#features/chat/shared/timeline';
import { TODAY } from '#features/people/shared/today';
import { AvatarPictureComponent } from '#ui/widgets/avatar';
import type { TimelineEntry } from '../contract/entries';
import { type EntryViews, TimelineEntryListInteractions } from '../contract/entry-view';
import { ownEntryViews } from '../entry-views/entry-views';
import { DayPipe, TimeOfDayPipe } from '../view/day.pipe';

const views: EntryViews = { ...ownEntryViews, ...chatEntryViews };

/** Entries that never happened, drawn like all others; there is nothing to do with them. */
@Component({
  selector: 'sample-history',
  imports: [AvatarPictureComponent, DayPipe, NgComponentOutlet, TimeOfDayPipe],
  providers: [
    chatEntryProviders,
    { provide: TimelineEntryListInteractions, useExisting: forwardRef(() => SampleHistoryComponent) },
  ],
  template: `
    @for (row of rows(); track row.entry.referenceId) {
      @if (row.day; as day) { <h4 class="day">{{ day | day: today() }}</h4> }
      @let view = views[row.entry.type]!;
      @if (row.entry.type === 'Chat') {
        <div class="group">
          <ui-avatar [name]="name()" />
          <div>
            <div class="group-by">
              <strong>{{ name() }}</strong>
              @if (row.entry.date; as date) { <time>{{ date | timeOfDay }}</time> }
            </div>
            <ng-container *ngComponentOutlet="view; inputs: { timelineEntry: row.entry }" />
          </div>
        </div>
      } @else {
        <ng-container *ngComponentOutlet="view; inputs: { timelineEntry: row.entry }" />
      }
    }
  `,
  styles: `
    /* Entries take whatever width there is, and ask for none. */
    :host { display: block; width: 30rem; max-width: 100%; }
    .day { position: static; background: none; }
    .group > ui-avatar { align-self: start; }
  `,
})
export class SampleHistoryComponent extends TimelineEntryListInteractions {
  readonly entries = input.required<readonly TimelineEntry[]>();
  readonly name = input('');

  protected readonly views = views;
  protected readonly today = inject(TODAY);
  /** Each with its day, unless the one before has the same. */
  protected readonly rows = computed(() =>
    this.entries().map((entry, index, all) => {
      const [day, before] = [entry, all[index - 1]].map((other) => other?.date && startOfDay(other.date));
      return { entry, day: day && day !== before ? new Date(day) : undefined };
    }),
  );
  readonly jid = signal(undefined);
  readonly personId = signal(undefined);
  readonly groupChat = signal(false);
  readonly ownTimeline = signal(true);
  readonly chatRoomDeleteAllowed = signal(false);
  readonly unreadStableIds = signal<ReadonlySet<string>>(new Set());
  readonly readUntil = signal<ReadonlyMap<string, number>>(new Map());
  readonly flagged = signal<ReadonlySet<string>>(new Set());

  highlightReferenceId(): () => void {
    return () => {};
  }
  scrollToReferenceId(): void {}
  startMultiDelete(): void {}
  toggleFlag(): void {}
}

const startOfDay = (date: Date) => new Date(date).setHours(0, 0, 0, 0);
