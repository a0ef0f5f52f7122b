import { Component, inject, signal } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { catchError, concat, map, type Observable, of, switchMap, throwError } from 'rxjs';
import { ApiClientService, isText } from '#api/contract/api-client';
import { QueryBuilder } from '#api/contract/envelope';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';

const unknown = '-- : -- : --';
const intervalMs = 1000;

/** The server's time, from the first click to the next. */
@Component({
  selector: 'clock',
  imports: [TranslatePipe],
  template: `
    <button
      class="btn btn-quiet num"
      type="button"
      [attr.aria-label]="'app.clock' | translate"
      [attr.aria-pressed]="enabled()"
      (click)="enabled.set(!enabled())"
    >
      {{ timeStr() }}
    </button>
  `,
})
export class ClockComponent {
  private readonly api = inject(ApiClientService);
  protected readonly enabled = signal(false);
  protected readonly timeStr = toSignal(
    toObservable(this.enabled).pipe(switchMap((enabled) => (enabled ? this.observe() : of(unknown)))),
    { initialValue: unknown },
  );

  constructor() {
    const app = inject(AppRef);
    app.setTitle('app.clock', undefined, 'icon-clock');
    app.setLayoutingPreferences({ sizes: [{ width: 100, height: 30 }] });
  }

  private observe(): Observable<string> {
    return this.api.permanentSubscription(() =>
      this.api.simpleObserveSingleResponse(isText, QueryBuilder.subscribe('/clock', intervalMs)).pipe(
        map((time) => time.replace(/\.\d+$/, '').replaceAll(':', ' : ')),
        // Old time is worse than none.
        catchError((error) =>
          concat(
            of(unknown),
            throwError(() => error),
          ),
        ),
      ),
    );
  }
}
