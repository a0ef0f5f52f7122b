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
  /** As other windows had left it, and as it is. */
  readonly states?: readonly DraftState[];
}

/** What all windows have written in a conversation. */
interface Kept {
  /** The last one first. */
  readonly drafts?: readonly KeptDraft[];
  /** What was sent or given up, after it had gone through these states and those before them. */
  readonly ended?: readonly DraftState[];
}

/** Earlier versions kept only what was written last. */
type Earlier = Partial<ChatDraft> & { readonly state?: DraftState };

const log = getLogger('ChatDraft');
const group = 'draft';
/** Nobody has more windows. */
const mostEnded = 20;

const isEmpty = ({ editorInnerHTML, replyTo, updateFor, uploadedFiles }: ChatDraft) =>
  !(editorInnerHTML || replyTo || updateFor || uploadedFiles.length);

const keyOf = (jid: string) => `${group}-${JidHelper.getBareJidLowerCase(jid)}`;

const isDraft = (stored: Partial<KeptDraft>): stored is KeptDraft => Array.isArray(stored.uploadedFiles);

const wentThrough = (states: readonly DraftState[], last: DraftState | undefined) =>
  states.some(({ window, step }) => window === last?.window && step >= last.step);

/** What is half written in each conversation: a timeline keeps it only until it closes, which some do by themselves. */
export class KeptDrafts {
  private readonly window = crypto.randomUUID();
  private step = 0;
  private last?: ChatDraft;
  private states: readonly DraftState[] = [];

  constructor(private readonly storage: Pick<BrowserStorageService, 'onUpdate' | 'storeObject'>) {}

  /** Two windows may hold different drafts, so that each goes on with its own. */
  goOnWith(own: KeptDraft | undefined, jid: string | undefined): ChatDraft | undefined {
    const { drafts } = this.read(jid);
    // Reloads may come before the window has kept the last letters with its settings.
    const further = drafts.find(({ states = [] }) => wentThrough(states, own?.states?.at(-1)));
    const draft = further ?? (own && !isEmpty(own) ? own : drafts[0]);
    this.last = draft;
    const same = drafts.find(({ editorInnerHTML }) => editorInnerHTML === draft?.editorInnerHTML);
    this.states = draft?.states ?? same?.states ?? [];
    return draft ?? own;
  }

  /** Answers what the window is to go on with after a restart. */
  keep(draft: ChatDraft, jid: string | undefined): KeptDraft {
    const isNew = draft !== this.last && (!isEmpty(draft) || this.states.length > 0);
    this.last = draft;
    if (jid && isNew) this.store(draft, jid);
    return { ...draft, states: this.states };
  }

  private read(jid: string | undefined): Required<Kept> {
    let stored: (Kept & Earlier) | undefined;
    // Tells the present value at once.
    if (jid)
      this.storage.onUpdate(keyOf(jid), false, (value) => {
        stored = value as Kept & Earlier;
      })();
    const { drafts, ended = [], state, ...earlier } = stored ?? {};
    const last = { ...earlier, states: state && [state] };
    return { drafts: [drafts ?? last].flat().filter(isDraft), ended };
  }

  private store(draft: ChatDraft, jid: string): void {
    const { drafts, ended } = this.read(jid);
    const { window, states } = this;
    const others = drafts.filter((one) => !wentThrough(states, one.states?.at(-1)));
    const isOver = isEmpty(draft);
    this.states = isOver
      ? []
      : [...states.filter((state) => state.window !== window), { window, step: ++this.step }];
    const earlier = ended.filter((state) => !states.some((last) => wentThrough([last], state)));
    const kept: Kept = isOver
      ? { drafts: others, ended: [...earlier, ...states].slice(-mostEnded) }
      : { drafts: [{ ...draft, states: this.states }, ...others], ended };
    this.storage
      .storeObject(group, JidHelper.getBareJidLowerCase(jid) ?? jid, false, kept)
      .catch((error: unknown) => log.reason('A draft is not kept', error)());
  }

  /** Tells when another window has sent what stands here, or went on with it first. */
  onSentElsewhere(jid: string, tell: () => void): Remover {
    return this.storage.onUpdate(keyOf(jid), false, (value) => {
      const { ended = [] } = (value ?? {}) as Kept;
      if (!wentThrough(ended, this.states.at(-1))) return;
      this.states = [];
      tell();
    });
  }
}
