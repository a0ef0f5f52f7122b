import type { ChatDraft } from '#features/chat/contract/draft';
import type { Remover } from '#foundation/contract/events';
import { JidHelper } from '#foundation/contract/jids';
import { getLogger } from '#foundation/contract/logging';
import type { BrowserStorageService } from '#foundation/contract/storage';

/** Each window counts the states through which its drafts go. */
interface DraftState {
  readonly window: string;
  readonly step: number;
}

interface KeptDraft extends ChatDraft {
  readonly state: DraftState;
}

/** Was sent or given up, after it had gone through these states and those before them. */
interface EndedDraft {
  readonly ended: readonly DraftState[];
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
  private states: readonly DraftState[] = [];
  private readonly window = crypto.randomUUID();
  private step = 0;
  /** Taken over, and not changed since. */
  private taken?: ChatDraft;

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
    this.taken = own && !isEmpty(own) ? own : draft;
    if (hasSameWords(this.taken, draft)) this.states = [state];
    return this.taken;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    const isOver = isEmpty(draft);
    // What another window keeps may be something else.
    if (!jid || draft === this.taken || (isOver && !this.states.length)) return;
    const state = { window: this.window, step: ++this.step };
    const kept: KeptDraft | EndedDraft = isOver ? { ended: this.states } : { ...draft, state };
    this.states = isOver ? [] : [this.states[0] ?? state, state];
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }

  /** Another window has sent what stands here, or went on with it first. */
  onSentElsewhere(jid: string, tell: () => void): Remover {
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      const { ended = [] } = (value ?? {}) as Partial<EndedDraft>;
      const present = this.states.at(-1);
      if (!ended.some(({ window, step }) => window === present?.window && step >= present.step)) return;
      this.states = [];
      tell();
    });
  }
}
