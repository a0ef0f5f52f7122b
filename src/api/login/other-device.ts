import { catchError, EMPTY, mergeMap, type Observable, of, take } from 'rxjs';
import { ThirdPartyLoginClientService } from '../clients/third-party-login';
import type { ApiClientService } from '../contract/api-client';
import type { ThirdPartyLoginResult } from '../contract/login';
import { ThirdPartyLoginFinishedContent, ThirdPartyLoginQueryContent } from '../messages/login-flow';

/** Waits until another device of the user lets this one in; `onWaiting` hears by what name that device finds it. */
export function askOtherDevice(
  api: ApiClientService,
  rememberMe: boolean,
  onWaiting: (loginUuid: string) => void,
): Observable<ThirdPartyLoginResult> {
  const question = ThirdPartyLoginQueryContent.of({ rememberMe });
  return new ThirdPartyLoginClientService(api).observewaitForLogin(question).pipe(
    mergeMap((answer) => {
      if (answer instanceof ThirdPartyLoginFinishedContent) return of(resultOf(answer));
      onWaiting(answer.loginUuid ?? '');
      return EMPTY;
    }),
    take(1),
    catchError(() => of({ success: false, error: 'SERVER_ERROR' })),
  );
}

function resultOf({ success, loginName, oneTimePassword, errorKey }: ThirdPartyLoginFinishedContent) {
  if (!success || !loginName || !oneTimePassword) return { success: false, error: errorKey ?? 'DECLINED' };
  return { success, credentials: { username: loginName, password: oneTimePassword } };
}
