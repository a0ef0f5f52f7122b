import { globSync, readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { describe, expect, it } from 'vitest';
import { DocuPageId } from '../contract/pages';
import { MarkdownParser } from '../markdown/markdown-parser';
import { createProcessor } from '../markdown/processor';
import { asChapterMark, textOf } from '../markdown/text';
import { parseDocuUrl } from '../viewer/links';
import type { DocuIndex } from './docu-index';
import { parseMarkdownFile } from './parse-file';

const folder = 'src/assets/documentation';
const read = (path: string) => readFileSync(path, 'utf8');
const index: DocuIndex = JSON.parse(read(join(folder, 'index.json')));
const files = index.entries?.map(({ file = '' }) => file) ?? [];
const parser = new MarkdownParser(async () => createProcessor());

const markOf = (heading: { data?: { hProperties?: { id?: string } } }) =>
  asChapterMark(heading.data?.hProperties?.id ?? textOf(heading as never));

it('has a topic for every page that screens refer to', () => {
  expect(Object.values(DocuPageId).filter((page) => !files.includes(page))).toEqual([]);
});

describe.each(['de', 'en'])('the handbook in the language %s', (language) => {
  const texts = new Map(files.map((file) => [file, read(join(folder, `${file}.${language}.md`))]));

  it('has no file that nobody can open', () => {
    const all = globSync(`**/*.${language}.md`, { cwd: folder }).map((path) =>
      path.replace(/\.\w+\.md$/, ''),
    );
    expect(all.sort()).toEqual([...files].sort());
  });

  it('can be read, and every link leads to a chapter that exists', async () => {
    const chapters = new Map<string, ReadonlySet<string>>();
    const links: { from: string; url: string }[] = [];
    for (const [file, text] of texts) {
      const parts = { parser, highlight: String, chapterMarkOf: markOf as never, revision: '' };
      const parsed = await parseMarkdownFile(file, text, parts);
      const { frontmatter } = parsed;
      const { tree } = (await parsed.text?.()) ?? {};
      const isFaq = index.entries?.find((entry) => entry.file === file)?.isFaq;
      expect({ file, title: isFaq || frontmatter?.title, read: !!tree }).toEqual({
        file,
        title: expect.anything(),
        read: true,
      });
      const marks = new Set<string>();
      const visit = (node: { type: string; url?: string; children?: never[] }) => {
        if (node.type === 'heading') marks.add(markOf(node as never));
        if (node.type === 'link') links.push({ from: file, url: node.url ?? '' });
        node.children?.forEach(visit);
      };
      visit(tree!.root as never);
      chapters.set(file, marks);
    }
    const broken = links.filter(({ url }) => {
      const place = url.includes('.md') && parseDocuUrl(url);
      return (
        place && !(place.chapter ? chapters.get(place.file)?.has(place.chapter) : chapters.has(place.file))
      );
    });
    expect(broken).toEqual([]);
  });

  it('names buttons as they are called on the screen', () => {
    const labels = new Set(
      globSync(`src/assets/i18n/${language}/*.json`)
        .flatMap((path) => Object.values<string>(JSON.parse(read(path))))
        // Long words may break, which nobody sees in a sentence.
        .map((label) => label.replaceAll('{{product}}', '$product').replaceAll('\u00ad', '')),
    );
    const quoted = language === 'de' ? /„([^“]+)“/g : /“([^”]+)”/g;
    const unknown = [...texts].flatMap(([file, text]) =>
      [...text.replace(/^---[\s\S]*?---/, '').matchAll(quoted)]
        .map((match) => match[1]!)
        .filter((label) => !labels.has(label))
        .map((label) => `${basename(file)}: ${label}`),
    );
    expect(unknown).toEqual([]);
  });
});
