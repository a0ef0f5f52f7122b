import type { Nodes, Root, RootContent, Yaml } from 'mdast';
import { IdGenerator } from '../../../foundation/contract/formats';
import { getLogger } from '../../../foundation/contract/logging';
import type { MarkdownTree } from '../contract/markdown';
import type { Processor } from './processor';

const log = getLogger('MarkdownParser');

const emptyRoot = (): Root => ({ type: 'root', children: [] });

const ofType = <T extends RootContent['type']>(nodes: readonly RootContent[], type: T) =>
  nodes.filter((node): node is Extract<RootContent, { type: T }> => node.type === type);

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

  async frontmatter(markdown: string): Promise<readonly Yaml[]> {
    return ofType((await this.parse(markdown)).children, 'yaml');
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
