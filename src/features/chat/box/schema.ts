import {
  DOMParser,
  DOMSerializer,
  Fragment,
  type Node,
  type NodeSpec,
  Schema,
  Slice,
} from 'prosemirror-model';
import type { Data } from '#api/contract/messages';
import type { ChatMessageEmbed } from '#api/messages/chat-messages';
import type { OutgoingMessage } from '../contract/chat';
import { type MessagePart, splitText, textOf } from '../shared/message-parts';

/** Stands for a person; the cursor goes over it, and one key deletes it. */
const chip = (cssClass: string, attribute: string): NodeSpec => ({
  group: 'inline',
  inline: true,
  atom: true,
  attrs: { jid: {}, label: {} },
  leafText: ({ attrs }) => attrs.label,
  toDOM: ({ attrs }) => [
    'span',
    { class: cssClass, [attribute]: attrs.jid, contenteditable: 'false' },
    attrs.label,
  ],
  parseDOM: [
    {
      tag: `span[${attribute}]`,
      getAttrs: (element) => ({ jid: element.getAttribute(attribute), label: element.textContent }),
    },
  ],
});

/** What can be written into the box: paragraphs with text, people who are mentioned and people to invite. */
export const schema = new Schema({
  nodes: {
    doc: { content: 'paragraph+' },
    paragraph: { content: 'inline*', toDOM: () => ['p', 0], parseDOM: [{ tag: 'p' }] },
    text: { group: 'inline' },
    mention: chip('personMention mention', 'jid'),
    invite: chip('invite mention', 'invite-jid'),
  },
});

type Embeds = readonly Data<ChatMessageEmbed>[];

/** Whoever was mentioned stands there by name again. */
const inlineOf = (part: MessagePart): Node =>
  typeof part === 'string'
    ? schema.text(part)
    : schema.nodes.mention.create({ jid: part.contentFragment?.slice(1), label: textOf(part) });

const paragraphsOf = (text: string, mentions?: Embeds): Node[] =>
  text
    .split(/\r\n?|\n/)
    .map((line) => schema.nodes.paragraph.create(undefined, splitText(line, mentions).map(inlineOf)));

export const docOf = (text: string, embeds: Embeds = []): Node => {
  const mentions = embeds.filter(({ chatMessageEmbedType: type }) => type === 'UserMention');
  return schema.nodes.doc.create(undefined, paragraphsOf(text, mentions));
};

/** For the middle of a text: its first and last line join what is there. */
export const sliceOf = (text: string): Slice => new Slice(Fragment.from(paragraphsOf(text)), 1, 1);

/** Only what the schema knows survives. */
export function fromHtml(html: string): Node {
  const { body } = new globalThis.DOMParser().parseFromString(html, 'text/html');
  return DOMParser.fromSchema(schema).parse(body, { preserveWhitespace: 'full' });
}

export function toHtml(doc: Node): string {
  const holder = document.createElement('div');
  holder.append(DOMSerializer.fromSchema(schema).serializeFragment(doc.content));
  return holder.innerHTML;
}

const leafAsSent = ({ type, attrs }: Node) => (type === schema.nodes.mention ? `@${attrs.jid}` : '');

/** The message as the server gets it; whoever is invited gets an invitation instead. Lines of code keep their indentation. */
export function toMessageText(doc: Node): string {
  const text = doc
    .textBetween(0, doc.content.size, '\n', leafAsSent)
    .trimEnd()
    .replace(/^\s*\n/, '');
  return text.includes('\n') ? text : text.trimStart();
}

export const mentionsIn = (doc: Node): OutgoingMessage['mentions'] =>
  doc.children
    .flatMap(({ children }) => children)
    .filter(({ type }) => type === schema.nodes.mention)
    .map((node) => ({ contentFragment: leafAsSent(node), title: node.attrs.label }));

export const toVisibleText = (doc: Node): string => doc.textBetween(0, doc.content.size, '\n');

/** The same without those who have been invited by now. */
export const withoutInvites = (doc: Node, jids: ReadonlySet<string>): Node => {
  const stays = ({ type, attrs }: Node) => type !== schema.nodes.invite || !jids.has(attrs.jid);
  const lines = doc.children.map((line) => line.copy(Fragment.from(line.children.filter(stays))));
  return doc.copy(Fragment.from(lines));
};

export function invitedJids(doc: Node): string[] {
  const jids: string[] = [];
  doc.descendants(({ type, attrs }) => {
    if (type === schema.nodes.invite) jids.push(attrs.jid);
  });
  return jids;
}
