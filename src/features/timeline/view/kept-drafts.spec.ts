import { expect, it } from 'vitest';
import { emptyDraft } from '#features/chat/contract/draft';
import { LocalBrowserStorage } from '#foundation/contract/storage';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import { KeptDrafts } from './kept-drafts';

it('tells that another window has sent a draft, and not that this one has', () => {
  const shared = new FakeStorage();
  const open = () => {
    const storage = new LocalBrowserStorage(new FakePage(undefined, shared), false);
    storage.updateLogin({ userName: 'anna', baseUrl: 'http://x' });
    const drafts = new KeptDrafts(storage);
    const told: (string | undefined)[] = [];
    drafts.onSentElsewhere('jonas@x.example', ({ editorInnerHTML }) => told.push(editorInnerHTML));
    const reread = () => storage.dataEvent('any', 'Browser', 0).reread();
    return { drafts, told, reread };
  };
  const [one, other] = [open(), open()];
  one.drafts.keep({ ...emptyDraft, editorInnerHTML: '<p>Gleich</p>' }, 'jonas@x.example');
  other.reread();
  other.drafts.keep(emptyDraft, 'Jonas@x.example');
  one.reread();
  expect([one.told, other.told]).toEqual([['<p>Gleich</p>'], []]);
});
