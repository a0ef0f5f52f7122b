import { untracked } from '@angular/core';
import type { AppRef, AppType, LayoutManager, OpenedApp } from '../../shell/contract/layout';

export interface DocumentationSettings {
  /** A topic, as the index names it; without one, the overview is shown. */
  readonly selectedFile?: string;
  /** The heading to begin at. */
  readonly chapter?: string;
}

/** The handbook. Links name it "Docu", with the parameters "article" and "chapter". */
export const documentationApp: AppType<DocumentationSettings> = {
  name: 'Docu',
  load: () => import('../viewer/documentation.component').then((file) => file.DocumentationComponent),
  createSettings: () => ({}),
};

/** Opens the handbook at a topic; one that is open already turns to it, and can go back. */
export async function openDocumentation(
  layout: LayoutManager,
  selectedFile?: string,
  chapter?: string,
): Promise<OpenedApp<DocumentationSettings>> {
  const settings = { selectedFile, chapter };
  const open = untracked(() => layout.getAppRefsByType(documentationApp).find((app) => !app.inlineApp));
  if (!open) return layout.openApp('Center', 'app.documentation', documentationApp, settings);
  open.appSettings.set(settings);
  open.focus();
  return open;
}

/** Whether what stands in this app is an example in the handbook: it shows sample data, and changes nothing. */
export function isDocuAssociate(app: AppRef | null | undefined): boolean {
  if (!app) return false;
  if (app.appType.name === documentationApp.name) return true;
  const owner = app.ownerAppId ?? app.associateOf;
  return !!owner && isDocuAssociate(app.layoutManager.getAppRef(owner));
}
