import type { Observable } from 'rxjs';
import type { LoginService } from '#api/contract/login';
import { type Clock, systemClock } from '#foundation/clock';
import { environment } from '#foundation/contract/client';
import { EqualityHelper } from '#foundation/contract/equality';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { type TranslateService, TranslationScope } from '#foundation/contract/texts';
import type { NotificationService } from '#ui/frame/contract/notifications';
import type { RightsService } from '#ui/frame/contract/rights';
import {
  type ArticleFrontmatter,
  type DocuEntry,
  DocumentationService,
  type DocuSearchResult,
  type FaqItem,
  type GlossaryItem,
} from '../contract/documentation-service';
import type { MarkdownNode, MarkdownTree } from '../contract/markdown';
import type { MarkdownParser } from '../markdown/markdown-parser';
import { asChapterMark, textOf } from '../markdown/text';
import { type DocuIndex, type DocuLists, ownDevice, parseDocuIndex } from './docu-index';
import { highlightGlossaryTerms } from './glossary';
import {
  type FileParts,
  type ParsedFile,
  type ParsedText,
  parseFaqMarkdownFile,
  parseMarkdownFile,
} from './parse-file';
import { type DocuReplacement, parseReplacements, type Replacement, replaceAliases } from './replacements';
import { hasRights } from './rights';
import { DocumentationSearch, searchInFaq } from './search';

const log = getLogger('DocumentationServiceImpl');

const retryMsecs = 10_000;
const nothing: DocuLists = { entries: [], questions: [] };

export interface DocumentationParts {
  readonly texts: Pick<TranslateService, 'usedLanguage' | 'onInitDone'>;
  readonly rights: Pick<RightsService, 'onInitDone' | 'onRights' | 'hasRight'>;
  readonly notifications: Pick<NotificationService, 'publishWarn' | 'publishError'>;
  readonly parser: MarkdownParser;
  readonly mayOpenDashboard: IDataEvent<boolean>;
  readonly login: Pick<LoginService, 'user'>;
  /** Reads a file of the handbook's folder. */
  readonly fetchText: (path: string) => Promise<string>;
  /** Of the page's address. */
  readonly query: string;
  readonly clock?: Clock;
}

export class DocumentationServiceImpl extends DocumentationService {
  readonly onInitDone = new DataEventDispatcher(false);
  readonly dev: boolean;

  private index: DocuIndex = {};
  private lists = nothing;
  private glossary: readonly GlossaryItem[] = [];
  private replacements: readonly Replacement[] = [];
  private files = new Map<string, Promise<ParsedFile>>();
  private readonly chapterTitles = new Map<string, string>();
  private readonly shownNodes = new WeakMap<HTMLElement, Map<MarkdownNode, HTMLElement>>();
  private readonly searching = new DocumentationSearch();
  /** Stands for the loading that runs; what an earlier one still brings is dropped. */
  private loading: object | undefined;
  private stopRetry = () => {};
  private readonly removers: readonly (() => void)[];

  constructor(private readonly parts: DocumentationParts) {
    super();
    this.dev = /[?&]docu=dev(&|$)/.test(parts.query);
    this.removers = [
      parts.texts.onInitDone.on(() => this.init()),
      parts.rights.onInitDone.on(() => this.init()),
      parts.rights.onRights.on(() => this.chooseTopics()),
      parts.mayOpenDashboard.on(() => this.chooseTopics()),
      parts.login.user.on(() => this.chooseTopics()),
    ];
  }

  get entries() {
    return this.lists.entries;
  }

  get questions() {
    return this.lists.questions;
  }

  get glossaries() {
    return this.glossary;
  }

  destroy(): void {
    this.loading = undefined;
    this.stopRetry();
    for (const remove of this.removers) remove();
  }

  clear(): void {
    this.loading = undefined;
    this.stopRetry();
    this.lists = nothing;
    this.files = new Map();
    this.chapterTitles.clear();
    this.onInitDone.trigger(false);
    this.init();
  }

  private init(): void {
    const { texts, rights, clock = systemClock } = this.parts;
    const ready = texts.onInitDone.value && rights.onInitDone.value;
    if (!ready || this.loading || this.onInitDone.value) return;
    const loading = {};
    this.loading = loading;
    this.load(() => this.loading === loading).then(
      () => {
        if (this.loading !== loading) return;
        this.loading = undefined;
        this.onInitDone.trigger(true);
      },
      (error) => {
        log.reason('Load the documentation', error, { logErrorAsWarn: true })();
        if (this.loading !== loading) return;
        this.stopRetry = clock.after(retryMsecs, () => {
          this.loading = undefined;
          this.init();
        });
      },
    );
  }

  private async load(isWanted: () => boolean): Promise<void> {
    const { texts, fetchText, notifications } = this.parts;
    const language = texts.usedLanguage;
    const [index, words, glossary] = await Promise.all([
      fetchText('index.json'),
      fetchText(`replacements.${language}.json`),
      fetchText(`glossary.${language}.json`),
    ]);
    if (!isWanted()) return;
    const product: DocuReplacement = { orig: '$product', repl: environment.appName };
    this.glossary = JSON.parse(glossary);
    this.replacements = parseReplacements([product, ...JSON.parse(words)], {
      scope: TranslationScope.translationScope,
      production: environment.production,
      language,
      publish: this.dev
        ? ({ contradicting, text }) =>
            contradicting ? notifications.publishError(text) : notifications.publishWarn([{ msg: text }])
        : undefined,
    });
    this.index = JSON.parse(index);
    this.lists = this.parseIndex();
  }

  private parseIndex(): DocuLists {
    return parseDocuIndex(this.index, {
      language: this.parts.texts.usedLanguage,
      production: environment.production,
      dev: this.dev,
      hasRights: (names) => this.hasRights(names),
      mayOpenDashboard: !!this.parts.mayOpenDashboard.value,
      mayChat: !!this.parts.login.user.value?.userChatId,
      device: ownDevice(),
    });
  }

  /** What the user may do can change while the handbook is open. */
  private chooseTopics(): void {
    if (!this.onInitDone.value) return;
    const lists = this.parseIndex();
    if (EqualityHelper.equals(lists, this.lists)) return;
    this.lists = lists;
    // Whoever shows the lists looks at them again.
    this.onInitDone.trigger(false);
    this.onInitDone.trigger(true);
  }

  hasRights(names: unknown): boolean {
    return hasRights(names, (right) => this.parts.rights.hasRight(right));
  }

  async getMarkdownTree(file: string): Promise<MarkdownTree | undefined> {
    return (await this.getText(file))?.tree;
  }

  async frontmatter(file: string): Promise<readonly ArticleFrontmatter[]> {
    const { frontmatter } = await this.getFile(file);
    return frontmatter ? [frontmatter] : [];
  }

  async frontmatterFaq(file: string): Promise<readonly FaqItem[]> {
    return (await this.getText(file))?.questions ?? [];
  }

  search(term: string, maxResults: number): Observable<DocuSearchResult> {
    return this.searching.search(term, maxResults, {
      entries: this.entries,
      getMarkdownTree: (file) => this.getMarkdownTree(file),
      frontmatter: (file) => this.frontmatter(file),
      hasRights: (rights) => this.hasRights(rights),
      nameOf: (entry) => this.nameOf(entry),
    });
  }

  searchInFaq(term: string, maxResults: number): Observable<readonly FaqItem[]> {
    return searchInFaq(term, maxResults, this.questions, (file) => this.frontmatterFaq(file));
  }

  getChapterMark(heading: MarkdownNode | undefined): string {
    if (!heading) return '';
    const title = textOf(heading);
    const id = heading.type === 'heading' ? heading.data?.hProperties?.id : undefined;
    const mark = asChapterMark(id?.trim() ? id : title);
    this.chapterTitles.set(`chapter_${mark}`, title);
    return mark;
  }

  getHeadingTitle(elementId: string): string | undefined {
    return this.chapterTitles.get(elementId);
  }

  registerNode(node: MarkdownNode, viewer: HTMLElement, element: HTMLElement): void {
    const nodes = this.shownNodes.get(viewer) ?? new Map();
    this.shownNodes.set(viewer, nodes.set(node, element));
  }

  getElementRefForNode(node: MarkdownNode, viewer: HTMLElement): HTMLElement | undefined {
    return this.shownNodes.get(viewer)?.get(node);
  }

  deregisterNodesOf(viewer: HTMLElement): void {
    this.shownNodes.delete(viewer);
  }

  /** As this edition says it. */
  private nameOf({ name }: DocuEntry): string {
    return replaceAliases(name, this.replacements);
  }

  private async getText(file: string): Promise<ParsedText | undefined> {
    const { text } = await this.getFile(file);
    return text?.();
  }

  /** Only what the index names is read, whatever a link asks for; a topic outside the user's list opens by its link. */
  private getFile(file: string): Promise<ParsedFile> {
    const known = this.files.get(file);
    if (known) return known;
    const entry = this.index.entries?.find((one) => one.file === file);
    if (!entry) return Promise.resolve({});
    const files = this.files;
    const parsed = this.parseFile(file, entry.isFaq === true).catch((error) => {
      log.reason(`Parse markdown file ${file}`, error, { logErrorAsWarn: true })();
      // It may come when it is asked for again.
      files.delete(file);
      return {};
    });
    files.set(file, parsed);
    return parsed;
  }

  private async parseFile(file: string, isFaq: boolean): Promise<ParsedFile> {
    const text = await this.parts.fetchText(`${file}.${this.parts.texts.usedLanguage}.md`);
    const markdown = replaceAliases(text, this.replacements);
    const parts: FileParts = {
      parser: this.parts.parser,
      highlight: (text) => (this.dev ? highlightGlossaryTerms(text, this.glossary) : text),
      chapterMarkOf: (heading) => this.getChapterMark(heading),
      revision: (environment.production && environment.ownGitRev) || String(Date.now()),
    };
    return isFaq
      ? parseFaqMarkdownFile(
          file,
          markdown,
          parts,
          this.entries.map((entry) => ({ ...entry, name: this.nameOf(entry) })),
        )
      : parseMarkdownFile(file, markdown, parts);
  }
}
