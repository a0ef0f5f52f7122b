import type { AppType } from '#ui/frame/contract/layout';
import { webPageUrl } from '#ui/frame/shared/web-page';

export interface ChapterLink {
  readonly url: string;
}

export const chapterLinkPopup: AppType<ChapterLink> = {
  name: 'DocuChapterLinkPopup',
  load: () => import('./chapter-link.component').then((file) => file.ChapterLinkComponent),
  createSettings: () => ({ url: '' }),
};
/** Leads to a topic or a chapter from anywhere, such as from a chat message. */
export function chapterLink(baseUrl: string, file: string, headingId?: string): string {
  const chapter = headingId ? `&chapter=${encodeURIComponent(headingId.replace(/^chapter_/, ''))}` : '';
  return `${webPageUrl(baseUrl)}?app=Docu&article=${encodeURIComponent(file)}${chapter}`;
}
