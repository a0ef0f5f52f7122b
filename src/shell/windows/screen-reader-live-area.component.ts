import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { delay, scan } from 'rxjs';
import { ScreenReaderAnnouncerService } from '#ui/frame/contract/screen-reader-announcer';

/** Where screen readers find what is announced; they read it after what they are saying. */
@Component({
  selector: 'screen-reader-live-area',
  host: { class: 'visually-hidden', role: 'status', 'aria-live': 'polite', 'aria-hidden': 'false' },
  template: '{{ text() }}',
})
export class ScreenReaderLiveAreaComponent {
  protected readonly text = toSignal(
    inject(ScreenReaderAnnouncerService)
      .asObservable()
      .pipe(
        // Only a change is read, so the same text comes back with a blank that nobody hears.
        scan((shown, text) => (text && text === shown ? `${text}\u00a0` : text), ''),
        delay(0),
      ),
  );
}
