import { app, dialog } from 'electron';
import type { HostTexts } from './texts';

/** The page that holds the connection crashes again and again. */
export async function offerRestart({ connectionLost }: HostTexts): Promise<void> {
  const { response } = await dialog.showMessageBox({
    type: 'warning',
    title: app.name,
    cancelId: 1,
    ...connectionLost,
    buttons: [...connectionLost.buttons],
  });
  if (response !== 0) return;
  app.relaunch();
  app.quit();
}
