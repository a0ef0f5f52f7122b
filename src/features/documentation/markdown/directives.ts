import type { Root, RootContent, Text } from 'mdast';
import type { ContainerDirective, LeafDirective, TextDirective } from 'mdast-util-directive';
import type { DirectiveBlock } from '../contract/markdown';

type Directive = ContainerDirective | LeafDirective | TextDirective;
type Parent = { children: RootContent[] };

const KNOWN_DIRECTIVES: readonly string[] = [
  'rights',
  'no-rights',
  'customPermission',
  'hint',
  'page-break',
] satisfies DirectiveBlock['type'][];

const prefixes = { containerDirective: ':::', leafDirective: '::', textDirective: ':' } as const;

const isDirective = (node: RootContent): node is Directive => node.type in prefixes;

/** Makes blocks of our own of what stands between colons, and text again of what we don't know. */
export function directiveTransform(): (tree: Root) => void {
  const visit = (parent: Parent) => {
    for (const [index, child] of parent.children.entries()) {
      if (isDirective(child)) MarkdownDirectiveVisitor(child, index, parent);
      else if ('children' in child) visit(child as Parent);
    }
  };
  return visit;
}

function MarkdownDirectiveVisitor(directive: Directive, index: number, parent: Parent): void {
  const { name, position } = directive;
  const children = directive.children as RootContent[];
  if (!KNOWN_DIRECTIVES.includes(name)) {
    parent.children[index] = asText(directive);
    return;
  }
  for (const [at, child] of children.entries()) {
    if (isDirective(child)) MarkdownDirectiveVisitor(child, at, { children });
  }
  const rights = directive.attributes?.rights?.split(/[\s,]+/).filter(Boolean) ?? [];
  parent.children[index] = {
    type: name as DirectiveBlock['type'],
    attributes: { ...directive.attributes, rights },
    position,
    children,
  };
}

function asText(directive: Directive): RootContent {
  const { type, name, position } = directive;
  const text = (value: string): Text => ({ type: 'text', value, position });
  if (type === 'containerDirective') {
    console.warn(
      `Unhandled containerDirective "${name}" — add it to KNOWN_DIRECTIVES or implement it in visitNode. Raw text fallback used.`,
      directive,
    );
    return { type: 'paragraph', children: [text(prefixes[type] + name)], position };
  }
  const attributes = Object.entries(directive.attributes ?? {}).map(([key, value]) => `${key}="${value}"`);
  const pieces = directive.children.map((child) => (child.type === 'text' ? child.value : undefined));
  const content = pieces.includes(undefined) ? '' : pieces.join('');
  const source = [
    prefixes[type] + name,
    attributes.length ? `{${attributes.join(' ')}}` : '',
    content ? `[${content}]` : '',
  ].join('');
  return type === 'textDirective' ? text(source) : { type: 'paragraph', children: [text(source)], position };
}
