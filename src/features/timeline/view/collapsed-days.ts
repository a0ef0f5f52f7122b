import { signal } from '@angular/core';
import type { TimelineContainer } from '../contract/timeline';
import { entriesOf } from '../service/containers';

const countOf = (day: TimelineContainer) => entriesOf([day]).length;

/** Days that the user has put away. Whatever comes to one opens it again, so that nothing new is hidden. */
export class CollapsedDays {
  /** With how much there was on each of them. */
  private readonly counts = signal<ReadonlyMap<string, number>>(new Map());

  readonly has = (day: TimelineContainer): boolean => {
    const count = this.counts().get(day.id);
    return count !== undefined && count === countOf(day);
  };

  toggle(day: TimelineContainer): void {
    const counts = new Map(this.counts());
    if (this.has(day)) counts.delete(day.id);
    else counts.set(day.id, countOf(day));
    this.counts.set(counts);
  }

  openAll(): void {
    this.counts.set(new Map());
  }
}
