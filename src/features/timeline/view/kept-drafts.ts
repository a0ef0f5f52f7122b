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

/** What was sent or given up, after it had gone through these states and those before them. */
interface Ended {
  readonly ended?: readonly DraftState[];
}

interface KeptDraft extends ChatDraft, Ended {
  readonly state: DraftState;
}

const log = getLogger('ChatDraft');
const group = 'draft';
/** Nobody has more windows. */
const mostEnded = 20;

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const keyOf = (jid: string) => `${group}-${JidHelper.getBareJidLowerCase(jid)}`;

const isDraft = (stored: unknown): stored is KeptDraft =>
  Array.isArray((stored as KeptDraft | undefined)?.uploadedFiles);

const endedIn = (stored: unknown) => (stored as Ended | undefined)?.ended ?? [];

const hasSameWords = (a: ChatDraft, b: ChatDraft): boolean =>
  a.editorInnerHTML === b.editorInnerHTML &&
  a.uploadedFiles.map(({ uploadId }) => uploadId).join() ===
    b.uploadedFiles.map(({ uploadId }) => uploadId).join();

/** What was last written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  private readonly window = crypto.randomUUID();
  private step = 0;
  private own?: ChatDraft;
  /** Of the own draft: as another window had left it, and as it is. */
  private states: readonly DraftState[] = [];
  /** Of all windows; whoever is slow to look sees only what was stored last. */
  private ended: readonly DraftState[] = [];

  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: ChatDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    if (!jid) return own;
    let last: unknown;
    // Tells the present value at once.
    this.storage.onUpdate(keyOf(jid), false, (value) => {
      last = value;
    })();
    this.ended = endedIn(last);
    if (!isDraft(last)) return own;
    const { state, ended: _, ...draft } = last;
    this.own = own && !isEmpty(own) ? own : draft;
    if (hasSameWords(this.own, draft)) this.states = [state];
    return this.own;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    const isKnown = draft === this.own;
    this.own = draft;
    // What another window keeps may be something else.
    if (jid && !isKnown && !(isEmpty(draft) && !this.states.length)) this.store(draft, jid);
  }

  private store(draft: ChatDraft, jid: string): void {
    const state = { window: this.window, step: ++this.step };
    const isOver = isEmpty(draft);
    if (isOver) this.ended = [...this.ended, ...this.states].slice(-mostEnded);
    this.states = isOver ? [] : [this.states[0] ?? state, state];
    const { ended } = this;
    const kept: KeptDraft | Ended = isOver ? { ended } : { ...draft, state, ended };
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }

  /** Tells when another window has sent what stands here, or went on with it first. */
  onSentElsewhere(jid: string, tell: () => void): Remover {
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      this.ended = endedIn(value);
      const { own, states } = this;
      const present = states.at(-1);
      if (!present || !own) return;
      if (this.ended.some(({ window, step }) => window === present.window && step >= present.step)) {
        this.states = [];
        tell();
      } else if (value && !isDraft(value)) {
        // Something else was sent, which had taken the place of this.
        this.store(own, jid);
      }
    });
  }
}
