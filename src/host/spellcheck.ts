import type { Session } from 'electron';
import type { IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Spellcheck');

const languages = ['de-DE', 'en-US'];

/**
 * Text is checked in both languages at once, as people mix them. The platform fetches its dictionaries at the first
 * use: the German ones come under licences that our installers can't take along. Where the company's network leads to
 * no other server, its own may have them.
 */
export function checkSpelling(
  session: Pick<Session, 'on' | 'setSpellCheckerDictionaryDownloadURL' | 'setSpellCheckerLanguages'>,
  serverUrl: () => Promise<string>,
  online: IDataEvent<boolean>,
): void {
  let waits = false;
  let askedServer = false;
  const load = () => {
    try {
      session.setSpellCheckerLanguages(languages);
    } catch (error) {
      log.reason('No spell checking', error, { logErrorAsWarn: true })();
    }
  };
  session.on('spellcheck-dictionary-download-failure', async (_event, language) => {
    log.w(`No dictionary for ${language} could be fetched`)();
    if (waits || askedServer) return;
    if (online.value) {
      askedServer = true;
      const folder = new URL('frontend/application/dictionaries/', await serverUrl());
      session.setSpellCheckerDictionaryDownloadURL(folder.href);
    } else {
      // This computer may have no network at all yet.
      waits = true;
      await online.awaitValue(true);
      waits = false;
    }
    session.setSpellCheckerLanguages([]); // or nothing would be fetched again
    load();
  });
  load();
}
