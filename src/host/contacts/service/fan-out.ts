import { catchError, concat, defer, EMPTY, merge, type Observable, throwError } from 'rxjs';
import { FindError } from '../../contract/local-addressbook-service';

/** Tells what all of them find; when one fails, the others go on, and the failures come at the end. */
export function askAll<Question, Result>(
  questions: ReadonlyMap<string, Question>,
  ask: (question: Question, sourceId: string) => Observable<Result>,
): Observable<Result> {
  return defer(() => {
    const errors = new Map<string, unknown>();
    const answers = Array.from(questions, ([id, question]) =>
      defer(() => ask(question, id)).pipe(
        catchError((error: unknown) => {
          errors.set(id, error ?? 'Unknown error');
          return EMPTY;
        }),
      ),
    );
    const failures = defer(() => (errors.size ? throwError(() => new FindError(errors)) : EMPTY));
    return concat(merge(...answers), failures);
  });
}

/** The first that knows something wins; a failure counts only when nobody does. */
export function firstAnswer<T>(answers: readonly Promise<T | undefined>[]): Promise<T | undefined> {
  return new Promise((resolve, reject) => {
    const known = answers.map(async (answer) => {
      const value = await answer;
      if (value !== undefined) resolve(value);
    });
    void Promise.allSettled(known).then((ends) => {
      const failure = ends.findLast((end) => end.status === 'rejected');
      if (failure) reject(failure.reason);
      else resolve(undefined);
    });
  });
}
