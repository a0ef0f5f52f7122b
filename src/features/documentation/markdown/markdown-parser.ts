import type { Nodes, Root, RootContent, Yaml } from 'mdast';
import { IdGenerator } from '#foundation/contract/formats';
import { getLogger } from '#foundation/contract/logging';
import type { MarkdownTree } from '../contract/markdown';
import type { Processor } from './processor';

const log = getLogger('MarkdownParser');

const emptyRoot = (): Root => ({ type: 'root', children: [] });

const ofType = <T extends RootContent['type']>(nodes: readonly RootContent[], type: T) =>
  nodes.filter((node): node is Extract<RootContent, { type: T }> => node.type === type);

/** Between two lines of dashes. */
export const frontBlock = /^---\r?\n([\s\S]*?)\r?\n---[ \t]*(?:\r?\n|$)/;

/** Takes markdown apart. The processor is heavy, so it comes with the first text. */
export class MarkdownParser {
  constructor(private readonly processor: () => Promise<Pick<Processor, 'parse' | 'run'>>) {}

  async parse(markdown: string | undefined): Promise<Root> {
    if (!markdown) return emptyRoot();
    try {
      const processor = await this.processor();
      return (await processor.run(processor.parse(markdown))) as Root;
    } catch (error) {
      log.e('Failed to parse markdown', error)();
      return emptyRoot();
    }
  }

  /** What a text says about itself, before it begins; the processor isn't needed for that. */
  frontmatter(markdown: string): readonly Yaml[] {
    const value = frontBlock.exec(markdown)?.[1];
    return value === undefined ? [] : [{ type: 'yaml', value }];
  }

  async tree(source: string | Root): Promise<MarkdownTree> {
    const root = typeof source === 'string' ? await this.parse(source) : source;
    assignInternalIds(root);
    const tops = root.children;
    return {
      root,
      tops,
      definitions: ofType(tops, 'definition'),
      footnoteDefinitions: ofType(tops, 'footnoteDefinition'),
      yamls: ofType(tops, 'yaml'),
    };
  }
}

function assignInternalIds(node: Nodes): void {
  node.internalId = IdGenerator.createId();
  if ('children' in node) for (const child of node.children) assignInternalIds(child);
}
