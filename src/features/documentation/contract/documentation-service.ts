import type { Observable } from 'rxjs';
import type { IDataEvent } from '#foundation/contract/events';
import type { MarkdownNode, MarkdownTree } from './markdown';

/** A topic or a list of questions that this user may read. */
export interface DocuEntry {
  readonly file: string;
  /** In the current language. */
  readonly name: string;
  /** Above this topic and its neighbours, where all of them are listed. */
  readonly heading?: string;
}

/** A title and a description, with the words marked that the glossary explains. */
interface Highlighted {
  readonly titleHtml?: string;
  readonly descriptionHtml?: string;
}

/** What a topic says about itself. */
export interface ArticleFrontmatter extends Highlighted {
  readonly title?: string;
  readonly description?: string;
  readonly iconClass?: string;
}

export interface FaqItem extends Highlighted {
  readonly title?: string;
  readonly description: string;
  readonly relatedFiles: readonly DocuEntry[];
}

/** A word that readers may not know. */
export interface GlossaryItem {
  readonly identifier: number;
  readonly term: string;
  readonly description: string;
  /** Another word for the same, which becomes the term. */
  readonly name?: string;
}

/** A topic in which a search term was found. */
export interface DocuSearchResult {
  /** The parts of the topic that hold the term, in reading order; none where only its name or description does. */
  readonly nodes: readonly MarkdownNode[];
  readonly documentationEntry: DocuEntry;
  readonly description: string;
  readonly tree: MarkdownTree;
}

/** Knows the handbook that this user may read. Nothing of it is loaded before somebody asks. */
export abstract class DocumentationService {
  /** True as soon as the lists below are complete; listening loads them. */
  abstract readonly onInitDone: IDataEvent<boolean>;
  abstract readonly entries: readonly DocuEntry[];
  abstract readonly questions: readonly DocuEntry[];
  abstract readonly glossaries: readonly GlossaryItem[];
  /** The page was opened by somebody who writes the handbook. */
  abstract readonly dev: boolean;

  abstract getMarkdownTree(file: string): Promise<MarkdownTree | undefined>;
  abstract frontmatter(file: string): Promise<readonly ArticleFrontmatter[]>;
  abstract frontmatterFaq(file: string): Promise<readonly FaqItem[]>;

  /** Finds topics; ends by itself, at the latest when so many parts of topics were found. */
  abstract search(term: string, maxResults: number): Observable<DocuSearchResult>;
  abstract searchInFaq(term: string, maxResults: number): Observable<readonly FaqItem[]>;

  /** Names of rights, as a list or separated by commas; the user needs all of them. */
  abstract hasRights(names: unknown): boolean;

  /** The name of a heading in links, which is also the end of its element's id. */
  abstract getChapterMark(heading: MarkdownNode | undefined): string;
  abstract getHeadingTitle(elementId: string): string | undefined;

  /** Remembers which element of a viewer shows a part of a topic, until the viewer turns to another one. */
  abstract registerNode(node: MarkdownNode, viewer: HTMLElement, element: HTMLElement): void;
  abstract getElementRefForNode(node: MarkdownNode, viewer: HTMLElement): HTMLElement | undefined;
  abstract deregisterNodesOf(viewer: HTMLElement): void;

  /** Reads everything anew, for those who write the handbook. */
  abstract clear(): void;
}
