import type { Node } from 'prosemirror-model';
import type { PersonPresence, PresenceService } from '#features/people/contract/presence';
import { detailOf, fullNamesFirst } from '#features/people/shared/find-people';
import type { EmojiFinder } from '../emoji/emoji-finder';
import { schema } from './schema';

export interface MessageBoxOption {
  readonly id: string;
  readonly emoji?: string;
  readonly person?: PersonPresence;
  /** Tells people of the same name apart. */
  readonly detail?: string;
}

export interface MessageBoxOptionResults {
  readonly options: readonly MessageBoxOption[];
  /** The first one is chosen by Enter. */
  readonly focusFirst: boolean;
}

/** A list that opens while somebody types, such as that of people after "@". */
export interface MessageBoxOptionType {
  readonly trigger: string;
  /** Begins a whole line, and holds blanks itself. */
  readonly atLineStart?: boolean;
  readonly horizontal?: boolean;
  readonly menu?: { readonly key: string; readonly iconCssClass: string };
  find(searchTerm: string): MessageBoxOptionResults | Promise<MessageBoxOptionResults>;
  /** What takes the place of the typed text; nothing when choosing does something else. */
  toNode(option: MessageBoxOption): Node | undefined;
}

export interface Typed {
  readonly type: MessageBoxOptionType;
  readonly searchTerm: string;
  readonly replacedCharacters: number;
}

/** Which list the text before the cursor asks for. */
export function findOptionType(types: readonly MessageBoxOptionType[], before: string): Typed | undefined {
  if (!before.trim()) return undefined;
  const word = before.slice(before.lastIndexOf(' ') + 1);
  for (const type of types) {
    const typed = type.atLineStart ? before : word;
    if (!typed.startsWith(type.trigger) || (type.atLineStart && before !== typed)) continue;
    return { type, searchTerm: typed.slice(type.trigger.length), replacedCharacters: typed.length };
  }
  return undefined;
}

const maxEmojis = 15;
const none: MessageBoxOptionResults = { options: [], focusFirst: false };
const textNode = ({ emoji }: MessageBoxOption) => (emoji ? schema.text(emoji) : undefined);

const findEmojis = async (
  load: () => Promise<EmojiFinder>,
  searchTerm: string,
): Promise<MessageBoxOptionResults> => {
  if (searchTerm.length < 2) return none;
  const found = (await load()).search(searchTerm, maxEmojis);
  return {
    options: found.map(({ emoji }) => ({ id: emoji, emoji })),
    // ":-)" and its like are meant as they are.
    focusFirst: !searchTerm.startsWith('-'),
  };
};

export const emojiOptions = (load: () => Promise<EmojiFinder>): MessageBoxOptionType => ({
  trigger: ':',
  horizontal: true,
  find: (searchTerm) => findEmojis(load, searchTerm),
  toNode: textNode,
});

/** An emoji that goes out at once, as a reaction to the last message. */
export const quickReactions = (
  load: () => Promise<EmojiFinder>,
  favourites: () => readonly string[],
): MessageBoxOptionType => ({
  trigger: '+:',
  atLineStart: true,
  horizontal: true,
  find: (searchTerm) =>
    searchTerm.length < 2
      ? { options: favourites().map((emoji) => ({ id: emoji, emoji })), focusFirst: false }
      : findEmojis(load, searchTerm),
  toNode: () => undefined,
});

const searchMsecs = 60_000;
const maxPersons = 5;

const findPersons = async (
  presence: PresenceService,
  searchTerm: string,
): Promise<MessageBoxOptionResults> => {
  const { presences } = await presence.getPresenceList(searchMsecs, { searchTerm, maxResults: maxPersons });
  const found = presences.flatMap((person) => {
    const { jid: id, displayName: name } = person;
    return id ? { id, person, name, detail: detailOf(person) } : [];
  });
  const wanted = searchTerm.toLowerCase();
  const beginsSo = ({ name }: { readonly name: string }) => name.toLowerCase().startsWith(wanted);
  return {
    options: fullNamesFirst(
      [...found.filter(beginsSo), ...found.filter((one) => !beginsSo(one))],
      searchTerm,
    ),
    focusFirst: true,
  };
};

export const mentions = (presence: PresenceService): MessageBoxOptionType => ({
  trigger: '@',
  menu: { key: 'messagebox.mention.person', iconCssClass: 'icon-person' },
  find: (searchTerm) => findPersons(presence, searchTerm),
  toNode: ({ person }) =>
    person && schema.nodes.mention.create({ jid: person.jid, label: `@${person.displayName}` }),
});

export const invitations = (
  presence: PresenceService,
  labelOf: (name: string) => string,
): MessageBoxOptionType => ({
  trigger: '/invite ',
  atLineStart: true,
  menu: { key: 'messagebox.command.invitePerson', iconCssClass: 'icon-plus' },
  find: (searchTerm) => findPersons(presence, searchTerm),
  toNode: ({ person }) =>
    person && schema.nodes.invite.create({ jid: person.jid, label: labelOf(person.displayName) }),
});
