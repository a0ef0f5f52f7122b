import { catchError, EMPTY, filter, firstValueFrom, type Observable, takeUntil, timer } from 'rxjs';
import { EqualityHelper } from '#foundation/contract/equality';

/** By then the server has told what holds after a change, unless that is the same as before. */
const newsMsecs = 2000;

/** Waits for what the server tells after it has made a change. Until then, all that is known is what held before. */
export async function newsSince<T>(state: Observable<T>, before: T): Promise<void> {
  const news = state.pipe(
    filter((now) => !EqualityHelper.equals(now, before)),
    takeUntil(timer(newsMsecs)),
    catchError(() => EMPTY),
  );
  await firstValueFrom(news, { defaultValue: before });
}
