import type { Definition, FootnoteDefinition, Node, Root, RootContent, Yaml } from 'mdast';

/** A live example, written as `{name parameter=value}` in the text. */
export interface CustomElement extends Node {
  type: 'custom-element';
  children: [];
  data: { name: string; parameters: Record<string, string> };
}

/** Text that not everybody reads, or that stands out; written between `:::name` and `:::`. */
export interface DirectiveBlock extends Node {
  type: 'rights' | 'no-rights' | 'customPermission' | 'hint' | 'page-break';
  attributes: { rights: string[] } & Record<string, unknown>;
  children: RootContent[];
}

declare module 'mdast' {
  interface RootContentMap {
    customElement: CustomElement;
    directiveBlock: DirectiveBlock;
  }
  interface PhrasingContentMap {
    customElement: CustomElement;
  }
  interface HeadingData {
    readonly hProperties?: { readonly id?: string };
  }
}

declare module 'unist' {
  interface Node {
    /** Tells this node from all others, also from itself after the file was read again. */
    internalId?: number;
  }
}

export type MarkdownNode = RootContent;

/** A file of the handbook, taken apart. */
export interface MarkdownTree {
  readonly root: Root;
  /** What stands side by side in the file, in reading order. */
  readonly tops: readonly RootContent[];
  readonly definitions: readonly Definition[];
  readonly footnoteDefinitions: readonly FootnoteDefinition[];
  readonly yamls: readonly Yaml[];
}
