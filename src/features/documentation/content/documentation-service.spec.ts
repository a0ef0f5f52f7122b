import { lastValueFrom, toArray } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { MarkdownParser } from '../markdown/markdown-parser';
import { createProcessor } from '../markdown/processor';
import { textOf } from '../markdown/text';
import { DocumentationServiceImpl } from './documentation-service';

const name = (text: string) => ({ de: text, en: text });

const files: Record<string, string> = {
  'index.json': JSON.stringify({
    entries: [
      { file: 'calls', name: name('Calls in $product') },
      { file: 'twice', name: name('Twice') },
      { file: 'secret', name: name('Secret'), permissions: 'Administrator' },
      { file: 'queues', name: name('Queues'), callCenterDashboardAccessAllowed: true },
      { file: 'faq', name: name('Questions'), isFaq: true },
    ],
  }),
  'replacements.en.json': '[{ "orig": "$app", "repl": "program" }]',
  'glossary.en.json': '[]',
  'calls.en.md': [
    '---\ntitle: Calls in $product\ndescription: The $app rings\n---',
    '## Forward {#away}',
    'Give it (away). {meta words="transfer"}',
    ':::rights{rights=Administrator}\nOnly for you: transfer\n:::',
    ':::no-rights{rights=Administrator}\nAsk somebody to transfer\n:::',
    ':::customPermission{name=desktop}\nThe window for a transfer\n:::',
    '`transfer` code',
  ].join('\n\n'),
  'twice.en.md': '## Same\n\n## Same',
  'secret.en.md': 'transfer',
  'queues.en.md': '---\ndescription: Who waits\n---\nPeople, after calls',
  'faq.en.md':
    '## Why?\n\nBecause of *many* calls.\n\nrelated docu: calls\n\nrelated docu: secret\n\n## When?\n\nNow.',
};

async function start(changes: Record<string, string> = {}) {
  const fetchText = vi.fn(async (path: string) => {
    const text = { ...files, ...changes }[path];
    if (text === undefined) throw new Error(`No ${path}`);
    return text;
  });
  const initialised = new DataEventDispatcher(true);
  const mayOpenDashboard = new DataEventDispatcher(false);
  const service = new DocumentationServiceImpl({
    texts: { usedLanguage: 'en', onInitDone: initialised },
    rights: { onInitDone: initialised, onRights: new DataEventDispatcher(new Set()), hasRight: () => false },
    notifications: { publishWarn: () => '', publishError: () => '' },
    parser: new MarkdownParser(async () => createProcessor()),
    mayOpenDashboard,
    login: { user: new DataEventDispatcher(undefined) },
    fetchText,
    query: '',
  });
  await service.onInitDone.awaitValue(true);
  return { service, fetchText, mayOpenDashboard };
}

it('offers what this user may read now, and reads of the rest only what a link names', async () => {
  const { service, fetchText, mayOpenDashboard } = await start();
  const offered = () => service.entries.map(({ file }) => file);
  expect(offered()).toEqual(['calls', 'twice']);
  mayOpenDashboard.trigger(true);
  expect(offered()).toEqual(['calls', 'twice', 'queues']);
  expect(await service.frontmatter('calls')).toMatchObject([
    { title: 'Calls in Linnet', description: 'The program rings' },
  ]);
  expect(await service.getMarkdownTree('../../secret')).toBeUndefined();
  expect(fetchText.mock.calls.flat().filter((path) => path.includes('secret'))).toEqual([]);
  expect(await service.getMarkdownTree('secret')).toBeDefined();
});

it('finds topics by their name and description, those with the name first', async () => {
  const { service, mayOpenDashboard } = await start();
  mayOpenDashboard.trigger(true);
  const found = async (term: string) => {
    const topics = await lastValueFrom(service.search(term, 9).pipe(toArray()));
    return topics.map(({ documentationEntry, nodes }) => `${documentationEntry.file} ${nodes.length}`);
  };
  expect(await found('calls')).toEqual(['calls 0', 'queues 1']);
  expect(await found('who waits')).toEqual(['queues 0']);
});

it('shows no topic in which a link could mean two chapters', async () => {
  expect(await (await start()).service.getMarkdownTree('twice')).toBeUndefined();
});

it('reads a file again after its loading has failed', async () => {
  const { service, fetchText } = await start();
  fetchText.mockRejectedValueOnce(new Error('Offline'));
  expect(await service.getMarkdownTree('calls')).toBeUndefined();
  expect(await service.getMarkdownTree('calls')).toBeDefined();
});

it.each([
  ['TRANSFER', 9, ['Give it (away). ', 'Ask somebody to transfer']],
  ['(away).', 9, ['Give it (away). ']],
  ['transfer', 1, ['Give it (away). ', 'Ask somebody to transfer']],
  ['transfer ', 9, ['Give it (away). ', 'Ask somebody to transfer']],
  [' ', 9, []],
  ['transfer', 0, []],
])('the search for "%s" finds the paragraphs that this user sees', async (term, maxResults, expected) => {
  const { service } = await start();
  const found = await lastValueFrom(service.search(term, maxResults).pipe(toArray()));
  const textIn = (node: object): string =>
    'value' in node
      ? String(node.value)
      : 'children' in node
        ? (node.children as object[]).map(textIn).join('')
        : '';
  expect(found.flatMap(({ nodes }) => nodes.map(textIn))).toEqual(expected);
  for (const { documentationEntry } of found) expect(documentationEntry.name).toBe('Calls in Linnet');
});

it('finds questions before answers, with the topics that this user may read', async () => {
  const { service } = await start();
  const found = await lastValueFrom(service.searchInFaq('w', 9).pipe(toArray()));
  expect(found.flat().map(({ title }) => title)).toEqual(['Why?', 'When?']);
  expect(found[0]?.[0]).toMatchObject({
    description: 'Because of  calls.',
    relatedFiles: [{ file: 'calls' }],
  });
});

it('leads from the list of questions to the topics that this user may read', async () => {
  const { service } = await start();
  const tree = await service.getMarkdownTree('faq');
  const texts = ['Why?', 'Because of many calls.', 'Calls in Linnet', 'When?', 'Now.'];
  expect(tree?.tops.map(textOf)).toEqual(texts);
  expect(tree?.tops[2]).toMatchObject({ children: [{ type: 'link', url: 'calls.md' }] });
});
