import { expect, it } from 'vitest';
import { type ChatDraft, emptyDraft } from '#features/chat/contract/draft';
import { LocalBrowserStorage } from '#foundation/storage/browser-storage';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import { KeptDrafts } from './kept-drafts';

const jid = 'jonas@x.example';
const written = (editorInnerHTML: string): ChatDraft => ({ ...emptyDraft, editorInnerHTML });

function openWindows(stored?: object) {
  const shared = new FakeStorage();
  const openStorage = () => {
    const storage = new LocalBrowserStorage(new FakePage(undefined, shared), false);
    storage.updateLogin({ userName: 'anna', baseUrl: 'http://x' });
    return storage;
  };
  if (stored) void openStorage().storeObject('draft', jid, false, stored);
  return (own?: ChatDraft) => {
    const storage = openStorage();
    const drafts = new KeptDrafts(storage);
    const box = { draft: drafts.goOnWith(own, jid) ?? emptyDraft, settings: own };
    drafts.onSentElsewhere(jid, () => {
      box.draft = emptyDraft;
    });
    const change = (draft: ChatDraft) => {
      box.draft = draft;
      box.settings = drafts.keep(draft, 'Jonas@x.example');
    };
    if (box.draft !== own) change(box.draft);
    return {
      words: () => box.draft.editorInnerHTML,
      write: (text: string) => change(written(text)),
      send: () => change(emptyDraft),
      settings: () => box.settings,
      reread: () => storage.dataEvent('any', 'Browser', 0).reread(),
    };
  };
}

it('a draft that another window has finished and sent stands nowhere any more', () => {
  const open = openWindows();
  const one = open();
  one.write('Halb');
  const [same, other] = [open(one.settings()), open()];
  expect(other.words()).toBe('Halb');
  for (const text of ['Halb und ganz', 'Und das Nächste']) {
    other.write(text);
    other.send();
  }
  for (const window of [one, same]) window.reread();
  expect([one.words(), same.words(), other.words()]).toEqual([undefined, undefined, undefined]);
});

it('a draft that was sent stands nowhere any more either when its windows were reloaded meanwhile', () => {
  const open = openWindows();
  const one = open();
  one.write('Halb');
  const other = open();
  let last = one;
  for (const text of ['Halb und', 'Halb und ganz']) {
    last = open(last.settings());
    last.write(text);
  }
  const beginning = open(other.settings());
  last.send();
  for (const window of [other, beginning]) window.reread();
  expect([other, beginning, open(other.settings()), open()].map(({ words }) => words())).toEqual(
    Array(4).fill(undefined),
  );
});

it('a window that only has the beginning of a draft drops it once the whole is sent', () => {
  const open = openWindows();
  const one = open();
  for (const text of ['Ha', 'Halb']) one.write(text);
  const other = open();
  for (const text of ['Halb und', 'Halb und ganz']) one.write(text);
  one.send();
  other.reread();
  expect(other.words()).toBe(undefined);
  one.write('Das Nächste');
  // A window in the background is slow to keep what it shows.
  other.send();
  expect(open().words()).toBe('Das Nächste');
});

it('what another window sends takes nothing else away, also from a window that has closed', () => {
  const open = openWindows();
  open().write('Halb');
  const other = open(written('Anderes'));
  other.write('Etwas anderes');
  other.send();
  expect(open().words()).toBe('Halb');
});

it('what a window sends after a reload is over, whatever was written elsewhere meanwhile', () => {
  const open = openWindows();
  const one = open();
  one.write('Halb');
  const other = open(written('Anderes'));
  other.write('Etwas anderes');
  open(one.settings()).send();
  other.send();
  expect(open().words()).toBe(undefined);
});

it('words that were written elsewhere meanwhile stay', () => {
  const open = openWindows();
  const one = open();
  one.write('Halb');
  const other = open();
  one.write('Halb und anders');
  other.reread();
  other.send();
  one.reread();
  expect(one.words()).toBe('Halb und anders');
});

it('the last letters before a reload are there, and nothing of them once the whole is sent', () => {
  const open = openWindows();
  const one = open();
  one.write('Ha');
  const slow = one.settings();
  one.write('Halb');
  open(slow).write('Halb und ganz');
  // Once more, before the window has kept anything.
  const reloaded = open(slow);
  expect(reloaded.words()).toBe('Halb und ganz');
  reloaded.send();
  expect(open().words()).toBe(undefined);
});

it('what was sent elsewhere is over also for a window that opens much later', () => {
  const open = openWindows();
  const one = open();
  one.write('Halb');
  const other = open();
  other.send();
  for (let count = 0; count < 30; count++) {
    other.write(`Nummer ${count}`);
    other.send();
  }
  expect(open(one.settings()).words()).toBe(undefined);
});

it('what an earlier version has kept is there, and goes when it is sent', () => {
  const open = openWindows({ ...written('Halb'), state: { window: 'a', step: 3 }, ended: [] });
  expect(open().words()).toBe('Halb');
  open(written('Halb')).send();
  expect(open().words()).toBe(undefined);
});
