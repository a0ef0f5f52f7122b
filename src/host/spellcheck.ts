import type { Session } from 'electron';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Spellcheck');

/**
 * Text is checked in both languages at once, as people mix them. The dictionaries are those of the platform: the
 * German ones come under licences that our installers can't take along.
 */
export function checkSpelling(session: Pick<Session, 'setSpellCheckerLanguages'>): void {
  try {
    session.setSpellCheckerLanguages(['de-DE', 'en-US']);
  } catch (error) {
    log.reason('No spell checking', error, { logErrorAsWarn: true })();
  }
}
