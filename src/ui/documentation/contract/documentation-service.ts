import type { Observable } from 'rxjs';
import type { IDataEvent } from '../../../foundation/contract/events';
import type { MarkdownNode, MarkdownTree } from './markdown';

/** A topic or a list of questions that this user may read. */
export interface DocuEntry {
  readonly file: string;
  /** In the current language. */
  readonly name: string;
}

/** What a topic says about itself. */
export interface ArticleFrontmatter {
  readonly title?: string;
  readonly description?: string;
  readonly iconClass?: string;
}

export interface FaqItem {
  readonly title?: string;
  readonly description: string;
  readonly relatedFiles: readonly DocuEntry[];
}

/** A topic in which a search term was found. */
export interface DocuSearchResult {
  /** The parts of the topic that hold the term, in reading order. */
  readonly nodes: readonly MarkdownNode[];
  readonly documentationEntry: DocuEntry;
  readonly tree: MarkdownTree;
}

/** Knows the handbook that this user may read. Nothing of it is loaded before somebody asks. */
export abstract class DocumentationService {
  /** True as soon as the lists below are complete; listening loads them. */
  abstract readonly onInitDone: IDataEvent<boolean>;
  abstract readonly entries: readonly DocuEntry[];
  abstract readonly questions: readonly DocuEntry[];

  abstract getMarkdownTree(file: string): Promise<MarkdownTree | undefined>;
  abstract frontmatter(file: string): Promise<readonly ArticleFrontmatter[]>;
  abstract frontmatterFaq(file: string): Promise<readonly FaqItem[]>;

  /** Finds topics; ends by itself, at the latest when so many parts of topics were found. */
  abstract search(term: string, maxResults: number): Observable<DocuSearchResult>;
  abstract searchInFaq(term: string, maxResults: number): Observable<readonly FaqItem[]>;

  /** Reads everything anew, for those who write the handbook. */
  abstract clear(): void;
}
