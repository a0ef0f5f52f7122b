import type { Root } from 'mdast';

const givenId = /\s*\{#([\w-]+)\}\s*$/;

/** Reads `## Halten {#hold}`: by such an id, links find a chapter in every language. */
export function headingIds(): (tree: Root) => void {
  const visit = (node: object) => {
    for (const child of (node as Partial<Root>).children ?? []) {
      const last = child.type === 'heading' ? child.children.at(-1) : undefined;
      const id = last?.type === 'text' && givenId.exec(last.value)?.[1];
      if (child.type === 'heading' && last?.type === 'text' && id) {
        last.value = last.value.replace(givenId, '');
        child.data = { ...child.data, hProperties: { id } };
      } else visit(child);
    }
  };
  return visit;
}
