import type { Root, RootContent } from 'mdast';
import type { DocuEntry, FaqItem } from '../contract/documentation-service';
import type { MarkdownTree } from '../contract/markdown';

const relatedMark = 'related docu: ';

/** Reads a file of questions: each heading asks one, and the paragraphs below it answer. */
export function parseFaqFrontmatterFromTree(
  tree: MarkdownTree | undefined,
  entries: readonly DocuEntry[],
): readonly FaqItem[] {
  const questions: FaqItem[] = [];
  let current: { title?: string; description: string; relatedFiles: DocuEntry[] } = emptyQuestion();
  for (const node of tree?.root.children ?? []) {
    if (node.type === 'heading') {
      if (current.title) questions.push(current);
      const first = node.children[0];
      current = { ...emptyQuestion(), title: first && 'value' in first ? first.value : undefined };
    } else if (node.type === 'paragraph') {
      for (const child of node.children) {
        const value = 'value' in child ? child.value : '';
        const [, related] = value.split(relatedMark);
        if (related === undefined) current.description += value;
        else current.relatedFiles.push(...entries.filter(({ file }) => file === related.trim()));
      }
    }
  }
  if (!questions.some(({ title }) => title === current.title)) questions.push(current);
  return questions;
}

const emptyQuestion = () => ({ title: undefined, description: '', relatedFiles: [] });

/** For whoever reads the file as a whole: links in place of the names of files, and nothing where one is hidden. */
export function linkRelatedFiles(root: Root, entries: readonly DocuEntry[]): Root {
  const children = root.children.flatMap((node): RootContent | readonly RootContent[] => {
    const first = node.type === 'paragraph' ? node.children[0] : undefined;
    if (first?.type !== 'text' || !first.value.startsWith(relatedMark)) return node;
    const file = first.value.slice(relatedMark.length).trim();
    return entries
      .filter((entry) => entry.file === file)
      .map(({ name }) => ({
        type: 'paragraph',
        children: [{ type: 'link', url: `${file}.md`, children: [{ type: 'text', value: name }] }],
      }));
  });
  return { ...root, children };
}
