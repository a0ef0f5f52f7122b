import type { AppRef, OpenedApp } from '#ui/frame/contract/layout';
import { type CallPanelSettings, callPanelApp } from '../contract/apps';
import type { PanelChoice } from '../shared/call-controls.component';

/** Opens a panel above its button, or closes it when it is open. */
export async function togglePanel(
  app: AppRef,
  callId: string,
  { panel, anchor }: PanelChoice,
): Promise<OpenedApp<CallPanelSettings>> {
  const subId = `${panel}-${callId}`;
  const open = app.getAssociateAppRef(subId);
  if (!open) return app.openAssociatePopup(anchor, subId, callPanelApp, { callId, panel });
  open.close();
  return undefined;
}

/** Somebody may still be writing, though the call is over. */
export const outlivesCall = (panel: string | undefined) => panel === 'Journal' || panel === 'RttChat';

export const isWriting = (app: AppRef): boolean =>
  app
    .getAssociateAppRefs()
    .some(({ appSettings }) => outlivesCall((appSettings() as Partial<CallPanelSettings>)?.panel));
