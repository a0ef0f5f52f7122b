import { defer, from, map, type Observable, of, scan, switchMap, takeWhile } from 'rxjs';
import type { LayoutManager } from '#ui/frame/contract/layout';
import { escapeRegex, textOf } from '../markdown/text';
import { openDocumentation } from './documentation-app';
import type { DocumentationService, DocuSearchResult } from './documentation-service';
import type { MarkdownNode } from './markdown';

/** A topic that was found, and where in it. */
export interface DocumentationSearchResult {
  readonly file: string;
  readonly name: string;
  /** The first paragraph that holds the term. */
  readonly excerpt: string;
  readonly chapter?: string;
}

interface FoundTopics {
  readonly result: readonly DocumentationSearchResult[];
  readonly hasMore?: boolean;
}

/** The handbook among the results of the global search; it loads with the first search. */
export const documentationSource = (service: () => DocumentationService, say: (key: string) => string) => ({
  type: 'Documentation' as const,
  title: () => say('app.documentation'),
  id: ({ file }: DocumentationSearchResult) => file,
  find: (query: { readonly searchTerm: string; readonly maxResults: number }): Observable<FoundTopics> => {
    // One or two letters stand in every topic.
    if (query.searchTerm.trim().length < shortestTerm) return of({ result: [] });
    return defer(() => from(service().onInitDone.awaitValue(true))).pipe(
      switchMap(() => service().search(query.searchTerm, Number.MAX_SAFE_INTEGER)),
      map((found) => describeTopic(found, query.searchTerm, service())),
      scan((all: readonly DocumentationSearchResult[], topic) => [...all, topic], []),
      map((all) => ({ result: all.slice(0, query.maxResults), hasMore: all.length > query.maxResults })),
      // Nobody waits for more than are shown.
      takeWhile(({ hasMore }) => !hasMore, true),
    );
  },
});

const shortestTerm = 3;

/** Lists and tables hold several. */
const paragraphsIn = (node: MarkdownNode): readonly string[] =>
  node.type === 'paragraph' || node.type === 'heading' || !('children' in node)
    ? [textOf(node)]
    : (node.children as MarkdownNode[]).flatMap(paragraphsIn);

function describeTopic(
  { documentationEntry, nodes, description, tree }: DocuSearchResult,
  term: string,
  service: DocumentationService,
): DocumentationSearchResult {
  const [first] = nodes;
  const paragraphs = first ? paragraphsIn(first) : [];
  const wanted = new RegExp(escapeRegex(term.trim()), 'i');
  const before = tree.tops.slice(0, first ? tree.tops.indexOf(first) + 1 : 0);
  const heading = before.findLast(({ type }) => type === 'heading');
  return {
    ...documentationEntry,
    excerpt: paragraphs.find((text) => wanted.test(text)) ?? paragraphs[0] ?? description,
    chapter: heading && service.getChapterMark(heading),
  };
}

export const openTopic = (layout: LayoutManager, { file, chapter }: DocumentationSearchResult) =>
  openDocumentation(layout, file, chapter);
