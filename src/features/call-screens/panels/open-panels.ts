import { Injectable, inject, linkedSignal, type Signal, signal } from '@angular/core';
import { type Call, callHasCallId, markClosed } from '#features/calls/contract/call-model';
import type { CallPanel } from '../buttons/call-buttons';
import { JournalDrafts } from '../journal/journal-drafts';
import { type CallCard, type CallPlace, CallPlaces, inOrder } from '../places/call-places';

interface OpenPanel {
  readonly callId: string;
  /** Nothing where the user has put a note aside, during the call or after it. */
  readonly panel: CallPanel | undefined;
  readonly inConference: boolean;
  readonly isOver: boolean;
}

/** Somebody may still be writing, though the call is over. */
const outlivesCall = (panel: CallPanel | undefined) => panel === 'Journal' || panel === 'RttChat';

function isOfUse({ conferenceId, state }: Call, { panel, inConference, isOver }: OpenPanel): boolean {
  if (!panel) return (state === 'Ended') === isOver;
  // Nobody hears the keys of a call that waits, and in a conference all do.
  if (panel === 'Keypad') return state === 'Open' && !!conferenceId === inConference;
  return outlivesCall(panel) || state !== 'Ended';
}

/** What goes on without the user ends for them. */
const asEnded = (call: Call) => (call.state === 'Ended' ? call : markClosed(call, 'OtherHangup', Date.now()));

/** Says what is open with each of the user's calls, wherever that stands. */
@Injectable({ providedIn: 'root' })
export class OpenPanels {
  private readonly places = inject(CallPlaces);
  private readonly drafts = inject(JournalDrafts);
  /** The conference for which the user looks for somebody. */
  readonly invitesInto = signal<string | undefined>(undefined);
  private readonly panels = signal<readonly OpenPanel[]>([]);

  /** What is open with a call, wherever that stands; its note is, while it has one that isn't saved and nothing else is open. */
  panelOf(call: Call, place?: CallPlace): CallPanel | undefined {
    const at = this.places.placeOf(call);
    if (place && place !== at) return undefined;
    const open = this.find(call);
    if (!open) return this.drafts.idOf(call) ? 'Journal' : undefined;
    // The card of a conference shows them anyway.
    return open.panel === 'Participants' && at !== 'Screen' ? undefined : open.panel;
  }

  /** Whether the user has opened something with it. */
  isOpen({ id, calls }: Pick<CallCard, 'id' | 'calls'>, place: CallPlace = 'Card'): boolean {
    return this.invitesInto() === id || calls.some((call) => this.panelOf(call, place));
  }

  /** One at a time, also among the cards; the same once more closes it. */
  toggle(call: Call, panel: CallPanel): void {
    const before = this.panelOf(call);
    this.close(call);
    if (before !== panel && this.places.placeOf(call) === 'Card')
      for (const other of this.places.calls()) if (this.panelOf(other, 'Card')) this.leave(other);
    if (panel === 'Journal' && before !== panel) {
      this.drafts.begin(this.drafts.idOf(call) ?? call.callId);
      return;
    }
    this.drafts.dropEmpty(call);
    const next = before === panel ? undefined : panel;
    const isAside = panel === 'Journal' && this.drafts.idOf(call);
    if (!next && !isAside) return;
    const { callId, conferenceId, state } = call;
    const open = { callId, panel: next, inConference: !!conferenceId, isOver: state === 'Ended' };
    this.panels.update((panels) => [...panels, open]);
  }

  /** What has lost its use closes for good, and does not come back with it. */
  closeUseless(call: Call): void {
    this.panels.update((panels) =>
      panels.filter((open) => !callHasCallId(call, open.callId) || isOfUse(call, open)),
    );
  }

  closeByEscape(call: Call, event: Event): void {
    const panel = this.panelOf(call);
    const invites = !!call.conferenceId && this.invitesInto() === call.conferenceId;
    if (event.defaultPrevented || !(panel || invites)) return;
    event.preventDefault();
    if (panel) this.toggle(call, panel);
    else this.invitesInto.set(undefined);
  }

  /** The user turns to something else; what they write stays open until they are done with it. */
  leave(call: Call): void {
    if (!outlivesCall(this.panelOf(call))) this.close(call);
  }

  close(call: Call): void {
    this.panels.update((panels) => panels.filter(({ callId }) => !callHasCallId(call, callId)));
  }

  /** The calls of a place; one that is over stays there for as long as somebody writes about it, or is busy there. */
  keepUsed(
    shown: () => readonly Call[],
    place: CallPlace,
    isBusy: () => boolean = () => false,
  ): Signal<readonly Call[]> {
    return linkedSignal<{ now: readonly Call[]; isKept: (call: Call) => boolean }, readonly Call[]>({
      source: () => {
        const [all, busy] = [this.places.calls(), isBusy()];
        const isWritten = (call: Call) => outlivesCall(this.panelOf(call, place));
        // It may have got another number.
        const isSame = (one: Call, other: Call) =>
          callHasCallId(one, other.callId) || callHasCallId(other, one.callId);
        return {
          now: shown(),
          isKept: (call) => !all.some((one) => isSame(one, call)) && (busy || isWritten(call)),
        };
      },
      computation: ({ now, isKept }, last) =>
        inOrder([...now, ...(last?.value ?? []).filter(isKept).map(asEnded)]),
    });
  }

  private find(call: Call): OpenPanel | undefined {
    return this.panels().find((open) => callHasCallId(call, open.callId) && isOfUse(call, open));
  }
}
