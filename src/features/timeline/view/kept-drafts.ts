import type { ChatDraft } from '#features/chat/contract/draft';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService } from '#foundation/contract/storage';

/** As it was at one moment; a name tells which one that was. */
interface KeptDraft extends ChatDraft {
  readonly state: string;
}

/** Was sent or given up, after it had gone through these states. */
interface EndedDraft {
  readonly ended: readonly string[];
}

const log = getLogger('ChatDraft');
const group = 'draft';

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const keyOf = (jid: string) => `${group}-${JidHelper.getBareJidLowerCase(jid)}`;

const isDraft = (stored: unknown): stored is KeptDraft =>
  Array.isArray((stored as KeptDraft | undefined)?.uploadedFiles);

const hasSameWords = (a: ChatDraft, b: ChatDraft): boolean =>
  a.editorInnerHTML === b.editorInnerHTML &&
  a.uploadedFiles.map(({ uploadId }) => uploadId).join() ===
    b.uploadedFiles.map(({ uploadId }) => uploadId).join();

/** What was last written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  /** The state in which another window had left it, and the present one. */
  private states: readonly string[] = [];

  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: ChatDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    if (!jid) return own;
    let last: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(keyOf(jid), false, (value) => {
      last = value;
    })();
    if (!isDraft(last)) return own;
    const { state, ...draft } = last;
    const hasOwn = !!own && !isEmpty(own);
    if (!hasOwn || hasSameWords(own, draft)) this.states = [state];
    return hasOwn ? own : draft;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    const isOver = isEmpty(draft);
    // What another window keeps may be something else.
    if (!jid || (isOver && !this.states.length)) return;
    const state = crypto.randomUUID();
    const kept: KeptDraft | EndedDraft = isOver ? { ended: this.states } : { ...draft, state };
    this.states = isOver ? [] : [this.states[0] ?? state, state];
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }

  /** Another window went on with what stands here, and has sent it. */
  onSentElsewhere(jid: string, tell: () => void): Remover {
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      const { ended = [] } = (value ?? {}) as Partial<EndedDraft>;
      if (ended.includes(this.states.at(-1) ?? '')) tell();
    });
  }
}
