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
  /** As other windows had left it. */
  readonly before?: readonly DraftState[];
}

/** The draft that was written last, if there is any. */
interface Kept extends Partial<KeptDraft> {
  /** What was written before in other windows. */
  readonly others?: readonly KeptDraft[];
  /** What was sent or given up, after it had gone through these states and those before them. */
  readonly ended?: readonly DraftState[];
}

const log = getLogger('ChatDraft');
const group = 'draft';
/** Nobody has more windows. */
const mostEnded = 20;

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const keyOf = (jid: string) => `${group}-${JidHelper.getBareJidLowerCase(jid)}`;

const isDraft = (stored: Partial<KeptDraft>): stored is KeptDraft =>
  Array.isArray(stored.uploadedFiles) && !!stored.state;

const wentThrough = (states: readonly DraftState[], { window, step }: DraftState) =>
  states.some((state) => state.window === window && state.step >= step);

const hasSameWords = (a: ChatDraft, b: ChatDraft): boolean =>
  a.editorInnerHTML === b.editorInnerHTML &&
  a.uploadedFiles.map(({ uploadId }) => uploadId).join() ===
    b.uploadedFiles.map(({ uploadId }) => uploadId).join();

/** What is half written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  private readonly window = crypto.randomUUID();
  private step = 0;
  private own?: ChatDraft;
  /** Of the own draft: as other windows had left it, and as it is. */
  private states: readonly DraftState[] = [];

  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: ChatDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    const { drafts } = this.read(jid);
    const isBegun = !!own && !isEmpty(own);
    const kept = isBegun ? drafts.find((draft) => hasSameWords(draft, own)) : drafts[0];
    if (!kept) return own;
    const { state, before = [], ...draft } = kept;
    this.states = [...before, state];
    this.own = isBegun ? own : draft;
    return this.own;
  }

  keep(draft: ChatDraft, jid: string | undefined): void {
    const isKnown = draft === this.own;
    this.own = draft;
    // What another window keeps may be something else.
    if (jid && !isKnown && !(isEmpty(draft) && !this.states.length)) this.store(draft, jid);
  }

  private read(jid: string | undefined) {
    let stored: Kept | undefined;
    // Tells the present value at once.
    if (jid)
      this.storage.onUpdate(keyOf(jid), false, (value) => {
        stored = value as Kept | undefined;
      })();
    const { others = [], ended = [], ...last } = stored ?? {};
    return { drafts: [last, ...others].filter(isDraft), ended };
  }

  private store(draft: ChatDraft, jid: string): void {
    const { drafts, ended } = this.read(jid);
    const { states } = this;
    const before = states.filter(({ window }) => window !== this.window);
    const state = { window: this.window, step: ++this.step };
    const isOver = isEmpty(draft);
    this.states = isOver ? [] : [...before, state];
    const others = drafts.filter((one) => !wentThrough(states, one.state));
    const [last, ...earlier] = isOver ? others : [{ ...draft, state, before }, ...others];
    const kept: Kept = {
      ...last,
      others: earlier,
      ended: isOver ? [...ended, ...states].slice(-mostEnded) : ended,
    };
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }

  /** Tells when another window has sent what stands here, or went on with it first. */
  onSentElsewhere(jid: string, tell: () => void): Remover {
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      const present = this.states.at(-1);
      const { ended = [] } = (value ?? {}) as Kept;
      if (!present || !wentThrough(ended, present)) return;
      this.states = [];
      tell();
    });
  }
}
