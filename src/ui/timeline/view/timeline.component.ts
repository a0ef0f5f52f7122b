import { Component, inject } from '@angular/core';
import { AppRef } from '../../shell/contract/layout';
import type { TimelineSettings, TimelineView } from '../contract/open';

/** What happened with the user, a person or a room, in the order of time. */
@Component({ selector: 'app-timeline', template: '' })
export class TimelineComponent implements TimelineView {
  protected readonly app = inject<AppRef<TimelineSettings>>(AppRef);
  readonly afterInitDone = Promise.resolve();

  scrollToReferenceId(_referenceId: string): void {}
  animateHighlightReferenceId(_referenceId: string, _msecs: number): void {}
}
