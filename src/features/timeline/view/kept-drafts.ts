import type { ChatDraft } from '#features/chat/contract/draft';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService } from '#foundation/contract/storage';

const log = getLogger('ChatDraft');
const group = 'draft';

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const keyOf = (jid: string) => `${group}-${JidHelper.getBareJidLowerCase(jid)}`;

const isDraft = (stored: unknown): stored is ChatDraft =>
  Array.isArray((stored as ChatDraft | undefined)?.uploadedFiles);

export const hasSameWords = (a: ChatDraft, b: ChatDraft): boolean =>
  a.editorInnerHTML === b.editorInnerHTML &&
  a.uploadedFiles.map(({ uploadId }) => uploadId).join() ===
    b.uploadedFiles.map(({ uploadId }) => uploadId).join();

/** What was last written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  private keeping = false;

  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: ChatDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    if (!jid || (own && !isEmpty(own))) return own;
    let last: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(keyOf(jid), false, (value) => {
      last = value;
    })();
    return isDraft(last) ? last : own;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    if (!jid) return;
    // What is about to be sent is the matter of this window alone.
    const kept = isEmpty(draft) ? undefined : { ...draft, held: undefined };
    this.keeping = true;
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
    this.keeping = false;
  }

  /** Another window has sent the draft, which may stand here, too. */
  onSentElsewhere(jid: string, tell: (draft: ChatDraft) => void): Remover {
    let last: unknown;
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      const before = last;
      last = value;
      // Changes of this window are told while it makes them.
      if (!value && isDraft(before) && !this.keeping) tell(before);
    });
  }
}
