import type { Nodes } from 'mdast';
import { expect, it, vi } from 'vitest';
import { MarkdownParser } from './markdown-parser';
import { createProcessor } from './processor';
import { asChapterMark } from './text';

const parser = new MarkdownParser(async () => createProcessor());

/** Texts as they are, examples as name and parameters, everything else as its type with what is in it. */
function sketch(node: Nodes): unknown {
  if (node.type === 'text') return node.value;
  if (node.type === 'custom-element') return node.data;
  return { [node.type]: 'children' in node ? node.children.map(sketch) : [] };
}

async function parse(markdown: string) {
  return (await parser.tree(markdown)).tops.map(sketch);
}

it('reads blocks for those who have the rights, one inside the other', async () => {
  const markdown =
    '::::rights{rights="Administrator, AdminBridgeDevice  AdminScriptDevice"}\n:::hint\nText\n:::\n::::';
  const [block] = (await parser.tree(markdown)).tops;
  expect(block).toMatchObject({
    type: 'rights',
    attributes: { rights: ['Administrator', 'AdminBridgeDevice', 'AdminScriptDevice'] },
    children: [{ type: 'hint', attributes: { rights: [] } }],
  });
});

it('finds live examples by their names and leaves other braces alone', async () => {
  expect(await parse('See {meta words="ring tone" more=x} and {nobody knows=this}!')).toEqual([
    {
      paragraph: [
        'See ',
        { name: 'meta', parameters: { words: 'ring tone', more: 'x' } },
        ' and {nobody knows=this}!',
      ],
    },
  ]);
});

it('shows unknown directives as they were written', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  expect(await parse('::stamp[text]{a=b c="d e"}')).toEqual([
    { paragraph: ['::stamp{a="b" c="d e"}[text]'] },
  ]);
  expect(await parse('The key:value of it')).toEqual([{ paragraph: ['The key', ':value', ' of it'] }]);
  expect(await parse(':::box\nText\n:::')).toEqual([{ paragraph: [':::box'] }]);
  expect(warn).toHaveBeenCalledTimes(1);
});

it('reads the ids that headings give themselves', async () => {
  const [heading] = (await parser.tree('## Call *waiting* {#waiting}')).tops;
  expect(heading).toMatchObject({ type: 'heading', data: { hProperties: { id: 'waiting' } } });
  expect(sketch(heading!)).toEqual({ heading: ['Call ', { emphasis: ['waiting'] }, ''] });
});

it.each([
  ['Wer darf das?', 'wer-darf-das'],
  ['Räume & Gruppen ', 'räume-gruppen'],
])('the chapter "%s" has the link %s', (title, mark) => {
  expect(asChapterMark(title)).toBe(mark);
});
