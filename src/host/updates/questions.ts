import { app, dialog } from 'electron';
import type { AutoUpdateService } from '../contract/auto-update';
import type { TranslationImpl } from '../texts';

/** Asks in boxes of the system while no window can: a version that is too old may not even get through the login. */
export function activateUpdateViaDialog(
  updates: AutoUpdateService,
  texts: TranslationImpl,
  isNeeded: () => boolean,
  /** Administrators may install new versions themselves. */
  mayOffer: () => boolean,
): void {
  const ask = async (message: string, buttons: readonly string[]) => {
    const options = { title: app.name, message, buttons: [...buttons], defaultId: 0, cancelId: 1 };
    return (await dialog.showMessageBox(options)).response === 0;
  };
  updates.updateAvailable.on(async (version) => {
    // The server may answer before the first window has said in which language it speaks.
    await texts.onLanguageChange.awaitDefined();
    if (!isNeeded() || !mayOffer()) return;
    const question = /\d+\.\d+\.\d+/.test(version)
      ? texts.getText('autoupdate.updateAvailableQuestionWithVersion', version)
      : texts.keys.autoupdate.updateAvailableQuestion;
    if (await ask(question, texts.keys.autoupdate.updateAvailableButtons)) updates.startDownload();
    else updates.declineDownload('the user said no');
  });
  updates.updateDownloaded.on(async () => {
    if (!isNeeded()) return;
    const { updateDownloadedQuestion, updateDownloadedButtons } = texts.keys.autoupdate;
    if (await ask(updateDownloadedQuestion, updateDownloadedButtons)) await updates.installUpdate();
  });
  updates.updateInfo.on((message) => {
    if (isNeeded()) void dialog.showMessageBox({ title: app.name, message });
  });
}
