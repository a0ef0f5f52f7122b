import { toggled } from '#foundation/contract/helpers';

/** What a click on one of several choices selects; choices are told by their places in the list. */
export type SelectionRule = (selected: readonly number[], clicked: number) => readonly number[];

const toggle: SelectionRule = (selected, clicked) => toggled(selected, clicked).toSorted((a, b) => a - b);

export const selectionRules = {
  /** A second click falls back to the first choice. */
  single: (selected, clicked) => [selected.length === 1 && selected[0] === clicked ? 0 : clicked],
  multiple: toggle,
  /** The first choice stands for all: it goes with any other one, and returns when none is left. */
  multipleWithAll(selected, clicked) {
    if (!clicked) return [0];
    const others = toggle(selected, clicked).filter((index) => index > 0);
    return others.length ? others : [0];
  },
} satisfies Readonly<Record<string, SelectionRule>>;
