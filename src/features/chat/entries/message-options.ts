import type { ChatMessageData } from '../contract/chat-message';
import type { EntryOption } from '../shared/entry-action-overlay';

/** What can be done with a message, beside reacting to it. */
export type MessageAction =
  | 'reply'
  | 'edit'
  | 'copy'
  | 'askAgain'
  | 'forward'
  | 'makeTask'
  | 'flag'
  | 'select'
  | 'removePart'
  | 'deleteForMe'
  | 'deleteForAll';

const looks: Readonly<Record<MessageAction, readonly [labelKey: string, icon: string]>> = {
  reply: ['timeline.controls.chat.reply', 'reply'],
  edit: ['timeline.controls.chat.edit', 'edit'],
  copy: ['timeline.controls.chat.copy', 'copy'],
  askAgain: ['poll.askAgain', 'poll'],
  forward: ['timeline.controls.chat.share', 'pass-on'],
  makeTask: ['timeline.controls.chat.make-todo', 'task'],
  flag: ['timeline.controls.flag', 'star'],
  select: ['timeline.call.action.select', 'check-all'],
  removePart: ['timeline.chat.remove-embed', 'close'],
  deleteForMe: ['timeline.chat.delete.forMe', 'delete'],
  deleteForAll: ['timeline.chat.delete.forAll', 'delete'],
};

export interface MessageFacts {
  readonly mayWrite: boolean;
  readonly own: boolean;
  readonly editable: boolean;
  /** One file or link of several things is meant. */
  readonly isPart: boolean;
  readonly hasTasks: boolean;
  readonly mayDeleteForAll: boolean;
  readonly flagged: boolean;
}

export function optionsFor(
  { vote, todo }: Partial<Pick<ChatMessageData, 'vote' | 'todo'>>,
  { mayWrite, own, editable, isPart, hasTasks, mayDeleteForAll, flagged }: MessageFacts,
): readonly EntryOption<MessageAction>[] {
  const offered: Readonly<Record<MessageAction, boolean>> = {
    reply: mayWrite,
    edit: mayWrite && own && editable,
    copy: true,
    askAgain: mayWrite && !!vote,
    forward: mayWrite && !vote,
    makeTask: mayWrite && !vote && !todo && hasTasks,
    flag: true,
    select: true,
    removePart: mayWrite && own && isPart,
    deleteForMe: true,
    deleteForAll: mayDeleteForAll,
  };
  return (Object.keys(offered) as MessageAction[])
    .filter((value) => offered[value])
    .map((value) => {
      const [labelKey, icon] = looks[value];
      return {
        value,
        labelKey: value === 'flag' && flagged ? 'timeline.controls.unflag' : labelKey,
        iconCssClass: `icon-${icon}`,
        danger: value.startsWith('delete'),
        apart: value === 'select',
      };
    });
}
