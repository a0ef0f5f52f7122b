import { signal } from '@angular/core';
import { expect, it } from 'vitest';
import { type ChatDraft, emptyDraft } from '../contract/draft';
import { fakeUploads, files } from '../upload/testing';
import { BoxUploads, type KeptFile } from './box-uploads';

function setUp() {
  let stored: readonly KeptFile[] = [];
  const kept = {
    read: async () => stored,
    write: (files: readonly KeptFile[]) => {
      stored = files;
    },
  };
  const { service, started } = fakeUploads();
  const draft = signal<ChatDraft>(emptyDraft);
  const names = ({ uploadedFiles = [] }: Partial<ChatDraft> = draft()) =>
    uploadedFiles.map(({ name }) => name);
  return { start: () => new BoxUploads(service, draft, kept), started, draft, stored: () => stored, names };
}

it('begins again after a restart with what was on its way, and with a recording that was paused', async () => {
  const { start, started, stored, names } = setUp();
  const before = start();
  before.keepRecording(new File(['ab'], 'voice.ogg'));
  before.add(files);
  await started[0]!.finish();

  await start().resume();
  expect(started.map(({ file }) => file.name)).toEqual(['a.txt', 'b.txt', 'b.txt', 'voice.ogg']);
  for (const { finish } of started.slice(2)) await finish();
  expect(names()).toEqual(['a.txt', 'b.txt', 'voice.ogg']);
  expect(stored()).toEqual([]);
});

it('keeps the files in the order in which they were chosen', async () => {
  const { start, started, names } = setUp();
  start().add(files);
  for (const { finish } of started.toReversed()) await finish();
  expect(names()).toEqual(['a.txt', 'b.txt']);
});

it('leaves the files of an interrupted message to that one, also after a restart', async () => {
  const { start, started, draft, names } = setUp();
  const before = start();
  before.add(files[0]!);
  draft.set({ ...emptyDraft, interrupted: emptyDraft });
  before.setAside(true);
  expect([before.unfinished(), before.handOver()]).toEqual([[], []]);

  const after = start();
  await after.resume();
  after.add(files[1]!);
  for (const { finish } of started.slice(1)) await finish();
  expect([names(), names(draft().interrupted)]).toEqual([['b.txt'], ['a.txt']]);
});
