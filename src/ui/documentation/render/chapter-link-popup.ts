import { environment } from '../../../foundation/contract/client';
import { MobileNativeHelper } from '../../../foundation/platform/shell';
import type { AppType } from '../../shell/contract/layout';

export interface ChapterLink {
  readonly url: string;
}

export const chapterLinkPopup: AppType<ChapterLink> = {
  name: 'DocuChapterLinkPopup',
  load: () => import('./chapter-link.component').then((file) => file.ChapterLinkComponent),
  createSettings: () => ({ url: '' }),
};
/** Leads to a topic or a chapter from anywhere, such as from a chat message. */
export function chapterLink(
  baseUrl: string,
  file: string,
  headingId?: string,
  production = environment.production,
): string {
  const page = production ? 'frontend/browser/' : 'v2/frontend/index.html';
  const chapter = headingId ? `&chapter=${encodeURIComponent(headingId.replace(/^chapter_/, ''))}` : '';
  return MobileNativeHelper.fixNativeUrls(
    `${baseUrl}${page}?app=Docu&article=${encodeURIComponent(file)}${chapter}`,
  );
}
