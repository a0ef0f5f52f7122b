import { lastValueFrom, Observable } from 'rxjs';
import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import type { DocumentationService, DocuSearchResult } from './documentation-service';
import { documentationSource } from './search';

const topic = (file: string) => {
  const tops = ['heading', 'paragraph'].map((type) => ({
    type,
    children: [{ type: 'text', value: `${file} ${type}` }],
  }));
  return {
    nodes: tops.slice(1),
    documentationEntry: { file, name: file },
    tree: { tops },
  } as unknown as DocuSearchResult;
};

it('shows as many topics as there is room for, and stops the search then', async () => {
  let told = 0;
  const search = () =>
    new Observable<DocuSearchResult>((subscriber) => {
      for (const file of ['a', 'b', 'c', 'd']) {
        if (subscriber.closed) return;
        told++;
        subscriber.next(topic(file));
      }
    });
  const service = { onInitDone: new DataEventDispatcher(true), search, getChapterMark: () => 'away' };
  const source = documentationSource(() => service as unknown as DocumentationService, String);
  expect(await lastValueFrom(source.find({ searchTerm: 'forward', maxResults: 2 }))).toEqual({
    hasMore: true,
    result: ['a', 'b'].map((file) => ({ file, name: file, excerpt: `${file} paragraph`, chapter: 'away' })),
  });
  expect(told).toBe(3);
});
