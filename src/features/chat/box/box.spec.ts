import { describe, expect, it, vi } from 'vitest';
import { ChatMessageEmbed } from '#api/messages/chat-messages';
import { SimulatedClock } from '#api/transport/testing';
import { PromiseHelper } from '#foundation/contract/promises';
import { type CompletedUpload } from '#ui/frame/contract/upload';
import type { OutgoingMessage } from '../contract/chat';
import { type ChatDraft, emptyDraft } from '../contract/draft';
import { waitingToMessage } from '../contract/outbox';
import { postLetter } from '../outbox/held-messages';
import { wordsOf } from '../shared/message-parts';
import { OptionList } from './option-list';
import { findOptionType, type MessageBoxOptionType } from './options';
import { pastedInPhone } from './pasted';
import { nameForPastedText, removeTextBaseIndent } from './pasted-text';
import { docOf, fromHtml, invitedJids, toHtml, toMessageText, toVisibleText, withoutInvites } from './schema';
import { toLetter, withHeld, withoutSent, withUnsent } from './submit';
import { TypingState } from './typing-state';

describe('what is written', () => {
  const html =
    '<p>Hallo <span class="personMention mention" jid="jonas@x.example" contenteditable="false">@Jonas</span></p>';

  it('is kept as it was, and sent with the addresses of those who are mentioned', () => {
    const doc = fromHtml(`${html}<p></p><p>bis  gleich</p>`);
    expect(toMessageText(doc)).toBe('Hallo @jonas@x.example\n\nbis  gleich');
    expect(toHtml(fromHtml(toHtml(doc)))).toBe(toHtml(doc));
  });

  it.each([
    ['  Hallo ', 'Hallo'],
    ['\n  if (ok) {\n    go();\n  }\n', '  if (ok) {\n    go();\n  }'],
  ])('is sent without blanks around it, and code with its indentation: %j', (text, sent) => {
    expect(toMessageText(docOf(text))).toBe(sent);
  });

  it('names whom it mentions also before the server knows it', () => {
    const { message } = toLetter(
      { jid: 'nord@rooms.x.example', groupChat: true },
      emptyDraft,
      fromHtml(html),
    );
    expect(
      wordsOf(waitingToMessage({ id: '1', createdAt: 0, state: 'Waiting', message }, 'anna@x.example')),
    ).toBe('Hallo @Jonas');
  });

  it('comes back as it was when it is changed', () => {
    const person = (contentFragment: string, title: string) =>
      ChatMessageEmbed.of({ chatMessageEmbedType: 'UserMention', contentFragment, title });
    const embeds = [person('@jonas@x.example', '@Jonas'), person('@lena@x.example', '@Lena')];
    const text = 'Hallo @jonas@x.example\n\nund @lena@x.example: bis gleich';
    const doc = docOf(text, embeds);
    expect(toVisibleText(doc)).toBe('Hallo @Jonas\n\nund @Lena: bis gleich');
    expect(toMessageText(doc)).toBe(text);
  });

  it('never holds foreign markup', () => {
    const doc = fromHtml(
      '<p>a<img src=x onerror=alert(1)><script>alert(2)</script><b onclick="x()">b</b></p>',
    );
    expect(toHtml(doc)).toBe('<p>ab</p>');
  });
});

it.each([
  ['a\n    b\n      c', 'a\nb\n  c'],
  ['  a\n\t\tb\n\n\t\t\tc', '  a\nb\n\n\tc'],
  ['  a\n    b\nc', '  a\n    b\nc'],
])('pasted lines lose the indentation that they share: %j', (text, expected) => {
  expect(removeTextBaseIndent(text)).toBe(expected);
});

it('texts that become files get different names', () => {
  expect(nameForPastedText(['photo.png'])).toBe('file.txt');
  expect(nameForPastedText(['file.txt', 'file_1.txt'])).toBe('file_2.txt');
});

describe('lists that open while somebody types', () => {
  const type = (trigger: string, atLineStart = false) => ({ trigger, atLineStart }) as MessageBoxOptionType;
  const types = [type(':'), type('+:', true), type('@'), type('/invite ', true)];

  it.each([
    ['Hallo :da', ':', 'da', 3],
    ['+:herz', '+:', 'herz', 6],
    ['gut +:herz', undefined],
    ['Hallo @jo', '@', 'jo', 3],
    ['a@b', undefined],
    ['/invite jo ke', '/invite ', 'jo ke', 13],
    ['Hallo @jo ', undefined],
  ])('%j', (before, trigger, searchTerm?: string, replacedCharacters?: number) => {
    const typed = findOptionType(types, before);
    expect(typed?.type.trigger).toBe(trigger);
    if (trigger) expect(typed).toMatchObject({ searchTerm, replacedCharacters });
  });
});

it('whoever is quicker than a list still gets what it offers', async () => {
  const list = new OptionList();
  const find = async () => {
    await PromiseHelper.delay(20);
    return { options: [{ id: '💌', emoji: '💌' }], focusFirst: true };
  };
  list.update([{ trigger: ':', find, toNode: () => undefined }], 'Für dich :herz');
  await list.settled();
  expect(list.take()?.option.emoji).toBe('💌');
});

it('nothing is in focus in a list that has become empty, so that Enter sends', async () => {
  const list = new OptionList();
  const find = (term: string) => ({ options: term === 'al' ? [{ id: 'alina' }] : [], focusFirst: true });
  const focused = [];
  for (const typed of ['@al', '@all']) {
    list.update([{ trigger: '@', find, toNode: () => undefined }], typed);
    await list.settled();
    focused.push(list.focusedIndex());
  }
  expect(focused).toEqual([0, -1]);
});

it('tells once that somebody writes, pauses and stops', async () => {
  const clock = new SimulatedClock();
  const report = vi.fn();
  const typing = new TypingState(clock, report);
  typing.typed(true);
  typing.typed(true);
  await clock.pass(9000);
  typing.typed(true);
  await clock.pass(11_000);
  typing.typed(false);
  expect(report.mock.calls.flat()).toEqual(['Active', 'Idle', 'None']);
});

describe('sending', () => {
  const file = { getUrl: 'https://x.example/plan.pdf' } as CompletedUpload;
  const room = { jid: 'nord@rooms.x.example', groupChat: true };

  function send(html: string, draft: Partial<ChatDraft> = {}) {
    const add = vi.fn(async (_message: OutgoingMessage) => {});
    void postLetter({ add }, toLetter(room, { uploadedFiles: [], ...draft }, fromHtml(html)));
    // At once, or the next message could come before the last part of this one.
    return add.mock.calls.map(([{ text }]) => text);
  }

  it('hands over the files first, then the text', () => {
    expect(send('<p>Hier</p>', { uploadedFiles: [file] })).toEqual([file.getUrl, 'Hier']);
  });

  it('puts the files of a task into its text', () => {
    expect(send('<p>/todo Plan prüfen</p>', { uploadedFiles: [file] })).toEqual([
      `/todo Plan prüfen\n${file.getUrl}`,
    ]);
  });

  it('can empty a message by an edit', () => {
    expect(send('<p></p>', { updateFor: {} as never })).toEqual(['']);
  });

  it('leaves alone what was chosen for the next message meanwhile', () => {
    const [old, added] = [file, { getUrl: 'https://x.example/neu.pdf' } as CompletedUpload];
    const [question, other] = [{ stableId: '1' }, { stableId: '2' }] as ChatDraft['replyTo'][];
    const sent: ChatDraft = { uploadedFiles: [old], replyTo: question, quotedMessage: 'Wann?' };
    const unchanged = { ...sent, uploadedFiles: [old, added] };
    const changed = { replyTo: other, uploadedFiles: [old, added] };
    expect(withoutSent(unchanged, sent)).toEqual({ uploadedFiles: [added] });
    expect(withoutSent(changed, sent)).toEqual({ replyTo: other, uploadedFiles: [added] });
    expect(withUnsent(withoutSent(unchanged, sent), sent)).toEqual(unchanged);
    expect(withUnsent(withoutSent(changed, sent), sent)).toEqual(changed);
  });

  it('brings back what an earlier version has kept until its files were there', () => {
    const file = { uploadId: 1 } as CompletedUpload;
    const held = [{ draft: { uploadedFiles: [file], editorInnerHTML: '<p>Der Vertrag</p>' }, awaited: [2] }];
    const stored = { uploadedFiles: [], editorInnerHTML: '<p>Und</p>', held };
    expect(withHeld(stored)).toEqual({
      uploadedFiles: [file],
      editorInnerHTML: '<p>Der Vertrag</p><p>Und</p>',
    });
  });

  it('invites nobody a second time', () => {
    const invite = (jid: string) => `<span class="invite mention" invite-jid="${jid}">Invite ${jid}</span>`;
    const doc = fromHtml(`<p>Kommt! ${invite('lena@x.example')}</p><p>${invite('jonas@x.example')}</p>`);
    const left = withoutInvites(doc, new Set(['lena@x.example']));
    expect([invitedJids(left), toMessageText(left)]).toEqual([['jonas@x.example'], 'Kommt!']);
  });
});

const picture = 'data:image/png;base64,AAAA';
it.each([
  ['a picture', { files: [], text: '' }, picture, { files: [{ base64: picture }], text: '' }],
  ['no picture after all', { files: [], text: '' }, '', { text: '' }],
  ['a text', { text: 'Hallo' }, 'other', { text: 'Hallo' }],
  ['a text that the page cannot see', { text: ' ' }, 'Hallo', { text: 'Hallo' }],
])('an iPhone pastes %s', async (_, given, ofShell, expected) => {
  const read = async () => ofShell;
  expect(await pastedInPhone(given, { clipboardReadImage: read, clipboardReadText: read })).toEqual(expected);
});
