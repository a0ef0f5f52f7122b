import { app, dialog } from 'electron';

const texts = {
  de: {
    message: 'Die Verbindung zum Server ist abgebrochen.',
    detail: 'Laufende Gespräche gehen weiter. Starten Sie die Anwendung danach neu.',
    buttons: ['Jetzt neu starten', 'Später'],
  },
  en: {
    message: 'The connection to the server has ended.',
    detail: 'Calls that are running go on. Restart the application afterwards.',
    buttons: ['Restart now', 'Later'],
  },
};

/** The page that held the connection has crashed; opening it anew would take running calls along. */
export async function offerRestart(language: 'de' | 'en' | undefined): Promise<void> {
  const german = app.getLocale().startsWith('de');
  const { response } = await dialog.showMessageBox({
    type: 'warning',
    title: app.name,
    cancelId: 1,
    ...texts[language ?? (german ? 'de' : 'en')],
  });
  if (response !== 0) return;
  app.relaunch();
  app.quit();
}
