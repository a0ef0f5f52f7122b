import {
  afterRenderEffect,
  computed,
  DestroyRef,
  Injectable,
  inject,
  signal,
  untracked,
} from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import type { DocumentationSettings } from '../contract/documentation-app';
import { DocumentationService } from '../contract/documentation-service';
import type { MarkdownNode } from '../contract/markdown';
import { asChapterMark } from '../markdown/text';
import { loadArticle } from './article';
import {
  addToHistory,
  canGoBackInHistory,
  canGoForwardInHistory,
  type DocuHistoryItem,
  emptyHistory,
  leavePlace,
  moveInHistory,
} from './history';
import { Matches } from './matches';
import { OverviewSearch } from './overview-search';
import {
  type ChapterPositions,
  chapterAt,
  determineChapterPositions,
  flattenToc,
  generateHeaderContents,
  type ShownHeading,
  type TocEntry,
} from './toc';

/** Where a topic is to begin; at its top, unless said otherwise. */
interface Start {
  readonly chapterElId?: string;
  readonly node?: MarkdownNode;
  readonly latestScrollPosition?: number;
}

const headingSelector = '.documentationHeader';

const chapterElement = (chapter: string | undefined) =>
  chapter ? `chapter_${asChapterMark(chapter)}` : undefined;

/** What the viewer shows and where in it the reader is. */
@Injectable()
export class DocumentationReader {
  private readonly app = inject<AppRef<DocumentationSettings>>(AppRef);
  private readonly service = inject(DocumentationService);
  private readonly viewer = this.app.elementRef.nativeElement;

  readonly isReady = dataEventToSignal(this.service.onInitDone);
  readonly selectedFile = computed(() => this.app.appSettings().selectedFile);
  readonly article = loadArticle(this.selectedFile, this.isReady);
  readonly term = computed(() => this.app.searchTerm().trim());
  readonly search = new OverviewSearch(
    computed(() => (this.isReady() && !this.selectedFile() ? this.term() : '')),
  );
  readonly matches = new Matches();

  readonly toc = signal<readonly TocEntry[]>([]);
  readonly selectedChapter = signal<TocEntry | undefined>(undefined);
  private positions: ChapterPositions = new Map();

  private readonly history = signal(emptyHistory);
  readonly canGoBackInHistory = computed(() => canGoBackInHistory(this.history()));
  readonly canGoForwardInHistory = computed(() => canGoForwardInHistory(this.history()));

  /** Held until the reader scrolls, as examples on the page may still grow. */
  private start: Start | undefined;

  constructor() {
    this.start = { chapterElId: chapterElement(untracked(this.app.appSettings).chapter) };
    afterRenderEffect(() => {
      const article = this.article();
      untracked(() => (article?.tree ? this.readHeadings() : this.forgetHeadings()));
    });
    afterRenderEffect(() => {
      const inArticle = !!this.article();
      this.search.articles();
      this.search.questions();
      if (this.term()) untracked(() => this.matches.collect(this.viewer, inArticle));
      else untracked(() => this.matches.clear());
    });
    const ends = inject(DestroyRef);
    ends.onDestroy(this.app.registerOnScroll(() => this.selectChapterOnScroll()));
    ends.onDestroy(() => this.service.deregisterNodesOf(this.viewer));
  }

  /** The page has taken another height, so everything on it has moved. */
  measure(): void {
    this.positions = determineChapterPositions(untracked(this.toc), (id) => {
      const heading = this.headingOf(id);
      return heading && this.app.getScrollOffsetTop(heading);
    });
    if (this.start) this.scrollToStart(this.start);
    this.selectChapterOnScroll();
  }

  /** From now on the reader decides what is seen. */
  release(): void {
    this.start = undefined;
  }

  open(file: string | undefined, chapter?: string): void {
    if (!file) {
      this.backToOverview();
      return;
    }
    this.remember();
    const item = { file, chapterElId: chapterElement(chapter) };
    this.history.update((history) => addToHistory(history, item));
    this.show(item);
  }

  /** From a search result to the place where it stands. */
  openAt(file: string, node: MarkdownNode): void {
    this.history.update((history) => addToHistory(history, { file }));
    this.show({ file, node });
  }

  backToOverview(): void {
    this.remember();
    this.select(undefined);
  }

  searchAllTopics(): void {
    const term = untracked(this.term);
    this.backToOverview();
    this.app.searchTerm.set(term);
  }

  moveInHistory(goesBack: boolean): void {
    this.remember();
    this.history.update((history) => moveInHistory(history, goesBack));
    const target = untracked(this.history).back.at(-1);
    if (target) this.show(target);
  }

  scrollToChapter(chapter: TocEntry): void {
    this.selectedChapter.set(chapter);
    this.start = { chapterElId: chapter.elementId };
    this.scrollToStart(this.start, 'smooth');
  }

  private remember(): void {
    const file = untracked(this.selectedFile);
    if (!file) return;
    const latestScrollPosition = this.app.scrollElement.scrollTop;
    this.history.update((history) => leavePlace(history, { file, latestScrollPosition }));
  }

  private show({ file, ...start }: DocuHistoryItem & Start): void {
    this.start = start;
    if (file === untracked(this.selectedFile)) this.scrollToStart(start);
    else this.select(file, start);
  }

  private select(selectedFile: string | undefined, { chapterElId }: Start = {}): void {
    this.service.deregisterNodesOf(this.viewer);
    this.app.searchTerm.set('');
    this.app.appSettings.set({ selectedFile, chapter: chapterElId?.replace(/^chapter_/, '') });
    this.app.scrollUp();
  }

  private readHeadings(): void {
    const headings = [...this.viewer.querySelectorAll<HTMLElement>(`article ${headingSelector}`)];
    this.toc.set(
      generateHeaderContents(
        headings.map(
          ({ id, tagName }): ShownHeading => ({
            depth: Number(tagName.slice(1)),
            elementId: id,
            title: this.service.getHeadingTitle(id),
          }),
        ),
      ),
    );
    const wanted = this.start?.chapterElId;
    this.selectedChapter.set(flattenToc(untracked(this.toc)).find(({ elementId }) => elementId === wanted));
    this.measure();
  }

  private forgetHeadings(): void {
    this.toc.set([]);
    this.positions = new Map();
    this.selectedChapter.set(undefined);
  }

  private selectChapterOnScroll(): void {
    if (this.start?.chapterElId) return;
    // A page that fits into the window is at its beginning as much as at its end.
    const atEnd = this.app.scrolledDown && !this.app.scrolledUp;
    const chapter = chapterAt(this.positions, this.app.scrollElement.scrollTop, atEnd);
    if (chapter) this.selectedChapter.set(chapter);
  }

  private scrollToStart(
    { chapterElId, node, latestScrollPosition }: Start,
    behavior: ScrollBehavior = 'instant',
  ): void {
    const element = node
      ? this.service.getElementRefForNode(node, this.viewer)
      : chapterElId && this.headingOf(chapterElId);
    if (element) element.scrollIntoView({ behavior, block: 'start' });
    else if (latestScrollPosition !== undefined) this.app.setScrollPosition({ top: latestScrollPosition });
  }

  private headingOf(id: string): HTMLElement | undefined {
    return this.viewer.querySelector<HTMLElement>(`#${CSS.escape(id)}${headingSelector}`) ?? undefined;
  }
}
