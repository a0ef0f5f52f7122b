import { untracked } from '@angular/core';
import type { AppRef, AppType, LayoutManager, OpenedApp } from '#ui/frame/contract/layout';
import type { DocumentationReader } from '../viewer/reader';

export interface DocumentationSettings {
  /** A topic, as the index names it; without one, the overview is shown. */
  readonly selectedFile?: string;
  /** The heading to begin at. */
  readonly chapter?: string;
}

/** What an open handbook does for others. */
export interface DocumentationView {
  readonly reader: DocumentationReader;
  open(file?: string, chapter?: string): void;
}

/** The handbook. Links name it "Docu", with the parameters "article" and "chapter". */
export const documentationApp: AppType<DocumentationSettings, DocumentationView> = {
  name: 'Docu',
  load: () => import('../viewer/documentation.component').then((file) => file.DocumentationComponent),
  createSettings: () => ({}),
};

/** The chapters of the open topic, in a side bar. */
export const documentationTocApp: AppType = {
  name: 'DocuToc',
  load: () => import('../viewer/toc-app.component').then((file) => file.TocAppComponent),
  createSettings: () => ({}),
};

/** Opens the handbook at a topic; one that is open already turns to it, and can go back. */
export async function openDocumentation(
  layout: LayoutManager,
  selectedFile?: string,
  chapter?: string,
): Promise<OpenedApp<DocumentationSettings, DocumentationView>> {
  const open = untracked(() => layout.getAppRefsByType(documentationApp).find((app) => !app.inlineApp));
  if (!open)
    return layout.openApp('Center', 'app.documentation', documentationApp, { selectedFile, chapter });
  open.focus();
  open.onAfterInitialized(() => open.instance.open(selectedFile, chapter));
  return open;
}

/** Whether what stands in this app is an example in the handbook: it shows sample data, and changes nothing. */
export function isDocuAssociate(app: AppRef | null | undefined): boolean {
  if (!app) return false;
  if (app.appType.name === documentationApp.name) return true;
  const owner = app.ownerAppId ?? app.associateOf;
  return !!owner && isDocuAssociate(app.layoutManager.getAppRef(owner));
}
