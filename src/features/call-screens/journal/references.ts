/** One of the options from which a project code begins, with those that follow it. */
export interface CallJournalReference {
  readonly value: string;
  /** A text to begin the notes with. */
  readonly template: string;
  /** The choice may end here. */
  readonly selectable: boolean;
  readonly references: readonly CallJournalReference[];
}

interface Option {
  /** As in "Sales | Visit". */
  readonly referenceOption?: string;
  readonly template?: string;
}

const partsOf = (text: string) =>
  text
    .split('|')
    .map((part) => part.trim())
    .filter(Boolean);

export const buildReferences = (options: readonly Option[]): readonly CallJournalReference[] =>
  options.reduce<readonly CallJournalReference[]>(
    (tree, { referenceOption = '', template = '' }) => add(tree, partsOf(referenceOption), template),
    [],
  );

function add(
  level: readonly CallJournalReference[],
  [value, ...rest]: readonly string[],
  template: string,
): readonly CallJournalReference[] {
  if (!value) return level;
  const known = level.find((reference) => reference.value === value);
  const before = known ?? { value, template, selectable: false, references: [] };
  const after = rest.length
    ? { ...before, references: add(before.references, rest, template) }
    : { ...before, template: known?.selectable ? before.template : template, selectable: true };
  return known ? level.map((reference) => (reference === known ? after : reference)) : [...level, after];
}

export interface ProjectCode {
  readonly chain: readonly CallJournalReference[];
  /** What the user has written behind it. */
  readonly code: string;
}

/** Finds the options with which a stored project code begins; it is free text as soon as one of them is unknown. */
export function splitProjectCode(stored: string, references: readonly CallJournalReference[]): ProjectCode {
  const free = { chain: [], code: stored.trim() };
  const parts = partsOf(stored);
  const last = parts.pop() ?? '';
  const chain: CallJournalReference[] = [];
  let level = references;
  for (const part of parts) {
    const found = level.find(({ value }) => value === part);
    if (!found) return free;
    chain.push(found);
    level = found.references;
  }
  const [end] = level
    .filter(({ value }) => last === value || last.startsWith(`${value} `))
    .sort((a, b) => b.value.length - a.value.length);
  return end ? { chain: [...chain, end], code: last.slice(end.value.length).trim() } : free;
}

export const joinProjectCode = ({ chain, code }: ProjectCode): string =>
  [chain.map(({ value }) => value).join(' | '), code.trim()].filter(Boolean).join(' ');
