import type { ChatDraft } from '#features/chat/contract/draft';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService } from '#foundation/contract/storage';

const log = getLogger('ChatDraft');
const group = 'draft';

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const isDraft = (stored: unknown): stored is ChatDraft =>
  Array.isArray((stored as ChatDraft | undefined)?.uploadedFiles);

/** What was last written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: ChatDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    if (!jid || (own && !isEmpty(own))) return own;
    let last: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(`${group}-${JidHelper.getBareJidLowerCase(jid)}`, false, (value) => {
      last = value;
    })();
    return isDraft(last) ? last : own;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    if (!jid) return;
    const kept = isEmpty(draft) ? undefined : draft;
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }
}
