import { expect, it } from 'vitest';
import { ChatMessage, ChatMessageEmbed, ChatRoomInvite } from '#api/messages/chat-messages';
import type { ChatLinkTimelineEntry } from '#features/timeline/contract/entries';
import {
  beginningOf,
  firstParts,
  lineOf,
  parseTextContent,
  quoteOf,
  textOf,
  wordsOf,
} from '../shared/message-parts';
import { chatMessageToTimelineEntries } from './message-entries';

const reader = { ownJid: 'anna@x.example', baseUrl: 'https://phone.example/' };
const picture = (name: string) =>
  ChatMessageEmbed.of({
    chatMessageEmbedType: 'RemoteUrl',
    contentFragment: name,
    url: `https://x.example/${name}`,
    urlMimeType: 'image/png',
    trustedThumbnailUrl: `https://x.example/small/${name}`,
  });

function entriesOf(fields: Partial<ChatMessage>, compact = false): string[] {
  const message = ChatMessage.of({ stableId: '1', date: 5, sourceJid: 'jonas@x.example', ...fields });
  return chatMessageToTimelineEntries(reader, message, compact).map(
    ({ type, referenceId }) => `${type} ${referenceId}`,
  );
}

it('shows a message with its files, and several pictures together where there is little room', () => {
  const html = ChatMessageEmbed.of({ html: true });
  const message = { text: 'a.png b.png', chatMessageEmbeds: [html, picture('a.png'), picture('b.png')] };
  expect(entriesOf(message)).toEqual(['Chat #c1', 'ChatLink #d1i1', 'ChatLink #d1i2']);
  expect(entriesOf(message, true)).toEqual(['Chat #c1', 'ChatLinkGroup #dg1']);
  const one = { text: 'a.png', chatMessageEmbeds: [picture('a.png')] };
  expect(entriesOf(one, true)).toEqual(['Chat #c1', 'ChatLink #d1i0']);
});

const fileAt = (extractedFragment: string) =>
  ChatMessageEmbed.of({
    chatMessageEmbedType: 'LocalDocument',
    contentFragment: 'plan',
    url: '/plan',
    extractedFragment,
  });

it('names a stored document, and stands it below whoever sent it', () => {
  const embed = Object.assign(fileAt('7'), { title: 'Plan.txt' });
  const message = ChatMessage.of({ sourceJid: 'jonas@x.example', text: 'plan', chatMessageEmbeds: [embed] });
  const [, document] = chatMessageToTimelineEntries(reader, message, false);
  expect(document).toMatchObject({ title: 'Plan.txt', groupInfo: { jid: 'jonas@x.example' } });
});

it.each<[string, Partial<ChatMessage>, string[]]>([
  [
    'an invitation is more than its text',
    { text: 'Komm dazu', chatRoomInvite: ChatRoomInvite.of({ inviteType: 'RoomInvite' }) },
    ['ChatRoomInvite #c1'],
  ],
  ['a new subject', { subject: 'Umzug', groupChat: true }, ['ChatRoomMessage #c1']],
  ['a subject that was removed', { subject: '', groupChat: true }, ['ChatRoomMessage #c1']],
  ['nothing but markup', { html: '<b>a</b>' }, []],
  ['a link that was edited away', { text: 'weg', chatMessageEmbeds: [picture('a.png')] }, ['Chat #c1']],
  ['a stored document', { text: 'plan', chatMessageEmbeds: [fileAt('17')] }, ['Chat #c1', 'Document #d17']],
  ['a document without an id', { text: 'plan', chatMessageEmbeds: [fileAt('0')] }, ['Chat #c1']],
])('%s', (_, message, expected) => {
  expect(entriesOf(message)).toEqual(expected);
});

it('trusts a preview only as far as the server does', () => {
  const preview = (fields: Partial<ChatMessageEmbed>) => {
    const embed = Object.assign(picture('a.png'), fields);
    const message = ChatMessage.of({ stableId: '1', text: 'a.png', chatMessageEmbeds: [embed] });
    return (chatMessageToTimelineEntries(reader, message, false)[1] as ChatLinkTimelineEntry).content;
  };
  expect(preview({ previewMimeType: 'image/png', trustedUrl: true })).toMatchObject({
    linkType: 'Image',
    local: true,
    trustedPreviewUrl: 'https://x.example/a.png',
  });
  expect(preview({ previewMimeType: 'image/png' }).trustedPreviewUrl).toBeUndefined();
  expect(preview({ url: 'https://x.example.evil/a.png' }).local).toBe(false);
});

it.each([
  [
    'below the message',
    { trustedThumbnailUrl: 'https://x.example/small' },
    [],
    ['Chat #c1', 'ChatLink #d1i0'],
  ],
  ['in its text', { trustedThumbnailUrl: undefined }, ['plan.zip'], ['Chat #c1']],
])('a file is always to be seen, here %s', (_, fields, text, entries) => {
  const file = Object.assign(picture('plan.zip'), { fileName: 'plan.zip', ...fields });
  const message = { text: 'plan.zip', chatMessageEmbeds: [file] };
  expect(parseTextContent(ChatMessage.of(message)).map(textOf)).toEqual(text);
  expect(entriesOf(message)).toEqual(entries);
});

it('leaves no empty lines where files stand in a text, and quotes them by their names', () => {
  const [a, b] = ['a.zip', 'b.zip'].map((name) => Object.assign(picture(name), { fileName: name }));
  const message = ChatMessage.of({ text: 'Alles da\na.zip\nb.zip\nBis morgen', chatMessageEmbeds: [a!, b!] });
  expect(wordsOf(message)).toBe('Alles da\nBis morgen');
  message.text = 'a.zip\nb.zip';
  expect(quoteOf(message)).toBe('a.zip, b.zip');
});

it('says in one line what people read in the conversation', () => {
  const file = Object.assign(picture('https://x.example/upload/1'), { fileName: 'Umzug.png' });
  const code = ChatMessageEmbed.of({
    chatMessageEmbedType: 'CodeBlockInline',
    contentFragment: '`npm start`',
    extractedFragment: 'npm start',
  });
  const link = ChatMessageEmbed.of({
    chatMessageEmbedType: 'RemoteUrl',
    contentFragment: 'https://x.example/wiki',
    title: 'x.example',
  });
  const text = '`npm start`, siehe https://x.example/wiki und https://x.example/upload/1';
  expect(lineOf({ text, chatMessageEmbeds: [code, link, file] })).toBe(
    'npm start, siehe https://x.example/wiki und Umzug.png',
  );
});

it('lays out no more than the beginning of a long message at once', () => {
  const parts = parseTextContent(ChatMessage.of({ text: 'אa'.repeat(50_000) }));
  expect(firstParts(parts)).toEqual([`${'אa'.repeat(5000)}…`]);
  const short = parseTextContent(
    ChatMessage.of({ text: 'a.png b.png', chatMessageEmbeds: [picture('a.png')] }),
  );
  expect(firstParts(short)).toBe(short);
  expect(beginningOf('Bis 👍 später', 5)).toBe('Bis …');
});
