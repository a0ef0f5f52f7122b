import type { PhrasingContent, Root, RootContent, Text } from 'mdast';
import type { CustomElement } from '../contract/markdown';
import { examples } from '../examples/examples';

const element = /\{([\w-]+)(.*?)\}/g;

/** Finds nothing on the page, but by search: `{meta words="ring tone, melody"}`. */
export const metaElement = 'meta';

/** Turns what stands in braces into live examples, if there is one of that name. */
export function CustomElementTransform(): (tree: Root) => void {
  return (tree) => replaceIn(tree);
}

function replaceIn(parent: Root | RootContent): void {
  if (!('children' in parent)) return;
  const children = parent.children as RootContent[];
  for (let i = 0; i < children.length; i++) {
    const child = children[i]!;
    if (child.type !== 'text') {
      replaceIn(child);
      continue;
    }
    const parts = splitText(child);
    if (!parts.length) continue;
    children.splice(i, 1, ...parts);
    i += parts.length - 1;
  }
}

function splitText(text: Text): PhrasingContent[] {
  const parts: PhrasingContent[] = [];
  let buffer = '';
  let used = 0;
  const start = text.position?.start;
  const add = (part: Text | CustomElement, length: number) => {
    const at = (offset: number) => ({
      line: start?.line ?? 1,
      column: (start?.column ?? 1) + offset,
      offset: (start?.offset ?? 0) + offset,
    });
    parts.push({ ...part, position: { start: at(used), end: at(used + length) } });
    used += length;
  };
  const flush = () => {
    if (buffer) add({ type: 'text', value: buffer }, buffer.length);
    buffer = '';
  };
  let end = 0;
  for (const { index, 0: found, 1: name = '', 2: parameters = '' } of text.value.matchAll(element)) {
    buffer += text.value.slice(end, index);
    end = index + found.length;
    if (name !== metaElement && !Object.hasOwn(examples, name)) {
      buffer += found;
      continue;
    }
    flush();
    const data = { name, parameters: parseParameters(parameters) };
    add({ type: 'custom-element', children: [], data }, found.length);
  }
  buffer += text.value.slice(end);
  flush();
  return parts;
}

/** Values that hold blanks stand in quotation marks. */
function parseParameters(text: string): Record<string, string> {
  const parameters = text.matchAll(/([\w-]+)=(?:"([^"]*)"|(\S*))/g);
  return Object.fromEntries(
    [...parameters].map(([, name = '', quoted, plain = '']) => [name, quoted ?? plain]),
  );
}
