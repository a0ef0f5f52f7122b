/** What the choice of the large picture depends on. */
export interface Candidate {
  readonly id: string;
  readonly sharesScreen: boolean;
  readonly showsCamera: boolean;
}

/** Nobody is large in the grid. */
export interface FocusState {
  readonly focused?: string;
  /** The user's own choice is left alone. */
  readonly manual: boolean;
  readonly focusLayout: boolean;
  /** How many shared a screen when this was decided, and what the focused one showed. */
  readonly screens: number;
  readonly wasScreen: boolean;
  readonly wasCamera: boolean;
}

export const noFocus: FocusState = {
  manual: false,
  focusLayout: false,
  screens: 0,
  wasScreen: false,
  wasCamera: false,
};

/** A shared screen is what people look at; `others` are in the order in which they began. */
export function checkForFocusByStreamType(state: FocusState, others: readonly Candidate[]): FocusState {
  const screens = others.filter(({ sharesScreen }) => sharesScreen);
  const next = choose(state, screens, others);
  const focused = next.focusLayout ? others.find(({ id }) => id === next.focused) : undefined;
  return {
    ...next,
    screens: screens.length,
    wasScreen: !!focused?.sharesScreen,
    wasCamera: !!focused?.showsCamera,
  };
}

function choose(state: FocusState, screens: readonly Candidate[], others: readonly Candidate[]): FocusState {
  const [first] = screens;
  const onScreen = first && { ...state, focused: first.id, focusLayout: true, manual: false };
  if (onScreen && !state.screens) return onScreen;

  const focused = others.find(({ id }) => id === state.focused);
  const stoppedSharing = state.wasScreen && state.wasCamera && focused?.showsCamera && !focused.sharesScreen;
  if (stoppedSharing) return onScreen ?? state;
  // Whoever has left can't be looked at.
  const mayChange = !state.manual || !focused;
  if (onScreen && mayChange && focused?.id !== first.id) return onScreen;
  if (!first && state.screens) return noFocus;
  return state.focused && !focused ? { ...noFocus, screens: state.screens } : state;
}

/** Who speaks out of sight takes the first place beside the large picture; everybody else stays in turn. */
export function withSpeakerInSight(
  order: readonly string[],
  speaker: string | undefined,
  inSight: number,
): readonly string[] {
  if (!speaker || order.indexOf(speaker) < inSight) return order;
  return [speaker, ...order.filter((id) => id !== speaker)];
}

/** Follows the talk, while one picture is large. */
export function checkFocusByVolume(
  state: FocusState,
  others: readonly Candidate[],
  speaker: string | undefined,
): FocusState {
  const isShown = others.some(({ id }) => id === speaker);
  return state.focusLayout && isShown && speaker !== state.focused ? { ...state, focused: speaker } : state;
}

/** Follows the talk, too, but looks at shared screens first; `levelOf` is lower for whoever is louder. */
export function checkForFocusByMixed(
  state: FocusState,
  others: readonly Candidate[],
  levelOf: (id: string) => number,
): FocusState {
  const ranked = others.toSorted((a, b) => levelOf(a.id) - levelOf(b.id));
  const shared = ranked.filter(({ sharesScreen }) => sharesScreen);
  const screens = shared.length;
  if (!screens && state.screens) return noFocus;
  const begins = screens > 0 && !state.screens;
  const now = { ...state, screens, ...(begins && { focusLayout: true, manual: false }) };
  const [best] = screens ? shared : ranked;
  return now.focusLayout && !now.manual && best ? { ...now, focused: best.id } : now;
}
