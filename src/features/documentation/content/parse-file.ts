import type { Heading, RootContent } from 'mdast';
import { getLogger } from '#foundation/contract/logging';
import type { ArticleFrontmatter, DocuEntry, FaqItem } from '../contract/documentation-service';
import type { MarkdownTree } from '../contract/markdown';
import { frontBlock, type MarkdownParser } from '../markdown/markdown-parser';
import { linkRelatedFiles, parseFaqFrontmatterFromTree } from './faq';

const log = getLogger('Documentation');

/** A file of the handbook, as the viewer shows it. */
export interface ParsedFile {
  readonly frontmatter?: ArticleFrontmatter;
  /** Is taken apart when somebody reads or searches it: that takes longer than a list of topics may. */
  readonly text?: () => Promise<ParsedText>;
}

export interface ParsedText {
  readonly tree?: MarkdownTree;
  /** Of a file that answers questions. */
  readonly questions?: readonly FaqItem[];
}

export interface FileParts {
  readonly parser: MarkdownParser;
  readonly highlight: (text: string) => string;
  readonly chapterMarkOf: (heading: Heading) => string;
  /** Pictures carry it, so that nobody sees those of the last version. */
  readonly revision: string;
}

const revisedPicture = (url: string, revision: string) =>
  /^\w+:/.test(url) ? url : `${url}${url.includes('?') ? '&' : '?'}rev=${encodeURIComponent(revision)}`;

export async function parseMarkdownFile(
  file: string,
  markdown: string,
  parts: FileParts,
): Promise<ParsedFile> {
  const frontmatter = await timed(
    file,
    'frontmatter',
    () => parseFrontmatterFromMarkdownStr(file, markdown, parts.parser),
    {},
  );
  const { title = '', description = '' } = frontmatter;
  return {
    frontmatter: {
      ...frontmatter,
      titleHtml: parts.highlight(title),
      descriptionHtml: parts.highlight(description),
    },
    text: once(async () => ({ tree: await parseTreeFromMarkdownStr(file, markdown, parts) })),
  };
}

export function parseFaqMarkdownFile(
  file: string,
  markdown: string,
  parts: FileParts,
  entries: readonly DocuEntry[],
): ParsedFile {
  return { text: once(() => parseFaqText(file, markdown, parts, entries)) };
}

async function parseFaqText(
  file: string,
  markdown: string,
  parts: FileParts,
  entries: readonly DocuEntry[],
): Promise<ParsedText> {
  const tree = await parseTreeFromMarkdownStr(file, markdown, parts);
  const questions = await timed(
    file,
    'faq frontmatter',
    () => parseFaqFrontmatterFromTree(tree, entries),
    [],
  );
  return {
    tree: tree && (await parts.parser.tree(linkRelatedFiles(tree.root, entries))),
    questions: questions.map((item) => ({
      ...item,
      titleHtml: parts.highlight(item.title ?? ''),
      descriptionHtml: parts.highlight(item.description),
    })),
  };
}

function once<T>(work: () => T): () => T {
  let result: { readonly value: T } | undefined;
  return () => {
    result ??= { value: work() };
    return result.value;
  };
}

/** Tells writers which file is wrong or slow; readers do without it. */
async function timed<T>(file: string, what: string, parse: () => T | Promise<T>, fallback: T): Promise<T> {
  const started = performance.now();
  try {
    return await parse();
  } catch (error) {
    log.e(`Failed to parse ${what} of ${file}`, error)();
    return fallback;
  } finally {
    log.d(() => `Parse markdown ${what} of ${file} took ${Math.round(performance.now() - started)}ms`)();
  }
}

async function parseFrontmatterFromMarkdownStr(
  file: string,
  markdown: string,
  parser: MarkdownParser,
): Promise<ArticleFrontmatter> {
  const [yaml] = parser.frontmatter(markdown);
  if (!yaml) return {};
  const { parse } = await import('yaml');
  const content: unknown = parse(yaml.value);
  if (typeof content !== 'string' && typeof content !== 'number') return content ?? {};
  log.w(`Get frontmatter of ${file} failed. Invalid parsing result type ${typeof content}`)();
  return {};
}

function parseTreeFromMarkdownStr(
  file: string,
  markdown: string,
  { parser, chapterMarkOf, revision }: FileParts,
): Promise<MarkdownTree | undefined> {
  const parse = async () => {
    const tree = await parser.tree(markdown.replace(frontBlock, ''));
    const marks = new Set<string>();
    for (const node of tree.tops) {
      addImageCacheBreaker(node, revision);
      for (const heading of headingsOf(node)) {
        const mark = chapterMarkOf(heading);
        if (mark && marks.has(mark)) throw new Error(`Duplicate Heading: '${mark}'`);
        marks.add(mark);
      }
    }
    return tree;
  };
  return timed<MarkdownTree | undefined>(file, 'tree', parse, undefined);
}

/** Who lacks the rights for a part reads the other one in its place, so those may have the same headings. */
function headingsOf(node: RootContent): readonly Heading[] {
  if (node.type === 'heading') return [node];
  return node.type === 'rights' ? node.children.flatMap(headingsOf) : [];
}

function addImageCacheBreaker(node: RootContent, revision: string): void {
  if (node.type === 'image') node.url = revisedPicture(node.url, revision);
  else if ('children' in node) for (const child of node.children) addImageCacheBreaker(child, revision);
}
