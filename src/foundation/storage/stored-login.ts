import { browserPage } from './page';

/** Begins the key of everything that belongs to a login. */
export const loginPrefix = 'store:';

/** Whoever has worked in this browser before is probably still logged in. */
export function hasStoredLogin({ localStorage } = browserPage()): boolean {
  const count = localStorage?.length ?? 0;
  return Array.from({ length: count }, (_, index) => localStorage?.key(index)).some((key) =>
    key?.startsWith(loginPrefix),
  );
}
