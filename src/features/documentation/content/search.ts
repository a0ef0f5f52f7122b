import { Observable } from 'rxjs';
import { environment } from '#foundation/contract/client';
import { getLogger } from '#foundation/contract/logging';
import type {
  ArticleFrontmatter,
  DocuEntry,
  DocuSearchResult,
  FaqItem,
} from '../contract/documentation-service';
import type { MarkdownNode, MarkdownTree } from '../contract/markdown';
import { metaElement } from '../markdown/custom-elements';
import { escapeRegex, textOf } from '../markdown/text';
import { programs } from './programs';

const log = getLogger('Documentation');

const pattern = (term: string) => new RegExp(escapeRegex(term.trim()), 'i');

/** Answers how many matches it has found and told. */
type Task = (goesOn: () => boolean) => Promise<number>;

/** Runs all tasks side by side, until enough was found or nobody listens any more. */
function searchAll<T>(
  { term, maxResults, where }: { term: string; maxResults: number; where: string },
  tasks: (emit: (found: T) => void) => readonly Task[],
): Observable<T> {
  return new Observable((subscriber) => {
    if (!term.trim() || maxResults <= 0) {
      subscriber.complete();
      return;
    }
    const started = performance.now();
    let found = 0;
    const goesOn = () => found < maxResults && !subscriber.closed;
    const running = tasks((result) => subscriber.next(result)).map(async (task) => {
      if (!goesOn()) return;
      found += await task(goesOn);
      if (found >= maxResults) subscriber.complete();
    });
    log.d(() => `Search for ${term} in ${where} started`)();
    Promise.all(running)
      .then(
        () => {
          const msecs = Math.round(performance.now() - started);
          log.d(() => `Search for ${term} finished for all ${where} after ${msecs}ms`)();
        },
        (error) => {
          const logErrorAsWarn = environment.production;
          log.reason(`Search for ${term} finished for all ${where}`, error, { logErrorAsWarn })();
        },
      )
      .finally(() => subscriber.complete());
  });
}

export interface SearchedArticles {
  readonly entries: readonly DocuEntry[];
  readonly getMarkdownTree: (file: string) => Promise<MarkdownTree | undefined>;
  readonly frontmatter: (file: string) => Promise<readonly ArticleFrontmatter[]>;
  readonly hasRights: (rights: readonly string[]) => boolean;
  readonly nameOf: (entry: DocuEntry) => string;
}

/** Each part of a topic counts as a match. Topics with the term in their name come first. */
export class DocumentationSearch {
  private readonly nodeTexts = new WeakMap<MarkdownNode, string>();

  search(term: string, maxResults: number, articles: SearchedArticles): Observable<DocuSearchResult> {
    const expression = pattern(term);
    const read = async (entry: DocuEntry) => {
      const [tree, [about]] = await Promise.all([
        articles.getMarkdownTree(entry.file),
        articles.frontmatter(entry.file),
      ]);
      return { tree, description: about?.description ?? '' };
    };
    return searchAll({ term, maxResults, where: 'articles' }, (emit) => {
      const isNamed = (entry: DocuEntry) => expression.test(articles.nameOf(entry));
      const named = Promise.all(articles.entries.filter(isNamed).map(read));
      return articles.entries.map((entry) => async (goesOn) => {
        if (!isNamed(entry)) await named;
        const { tree, description } = await read(entry);
        if (!tree || !goesOn()) return 0;
        const nodes = this.searchInMarkdownTree(tree, expression, entry.name, articles.hasRights);
        if (!nodes.length && !isNamed(entry) && !expression.test(description)) return 0;
        const documentationEntry = { file: entry.file, name: articles.nameOf(entry) };
        emit({ nodes, documentationEntry, description, tree });
        return nodes.length || 1;
      });
    });
  }

  searchInMarkdownTree(
    tree: MarkdownTree | undefined,
    expression: RegExp,
    entryName: string,
    hasRights: SearchedArticles['hasRights'],
  ): readonly MarkdownNode[] {
    return (tree?.tops ?? []).filter((node) => {
      if (node.type === 'rights' && !hasRights(node.attributes.rights)) return false;
      if (node.type === 'no-rights' && hasRights(node.attributes.rights)) return false;
      if (node.type === 'customPermission' && programs[String(node.attributes.name)] === false) return false;
      const text = this.searchableText(node, entryName).trim();
      return !!text && expression.test(text);
    });
  }

  /** A term is typed letter by letter, and meets the same nodes each time. */
  private searchableText(node: MarkdownNode, entryName: string): string {
    const known = this.nodeTexts.get(node);
    if (known !== undefined) return known;
    const text = textOf(node) + getMeta(node, entryName);
    this.nodeTexts.set(node, text);
    return text;
  }
}

/** Words by which a paragraph is found although they don't stand in it. */
function getMeta(node: MarkdownNode, entryName: string): string {
  if (!('children' in node)) return '';
  try {
    return (node.children as MarkdownNode[])
      .map((child) =>
        child.type === 'custom-element' && child.data.name === metaElement
          ? Object.values(child.data.parameters).join(' ')
          : '',
      )
      .join('');
  } catch {
    log.w(`Failed to parse meta from ${entryName}`)();
    return '';
  }
}

export function searchInFaq(
  term: string,
  maxResults: number,
  files: readonly DocuEntry[],
  frontmatterFaq: (file: string) => Promise<readonly FaqItem[]>,
): Observable<readonly FaqItem[]> {
  return searchAll({ term, maxResults, where: 'FAQ' }, (emit) =>
    files.map(({ file }) => async (goesOn) => {
      const items = await frontmatterFaq(file);
      if (!goesOn()) return 0;
      const found = searchInFrontMatter(items, pattern(term));
      if (found.length) emit(found);
      return found.length;
    }),
  );
}

/** Questions that name the term themselves come before those whose answers do. */
function searchInFrontMatter(items: readonly FaqItem[], expression: RegExp): readonly FaqItem[] {
  const asks = items.filter(({ title = '' }) => expression.test(title));
  const answers = items.filter((item) => !asks.includes(item) && expression.test(item.description));
  return [...asks, ...answers];
}
