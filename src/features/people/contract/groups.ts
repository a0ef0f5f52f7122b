/** Under this name it is stored, whatever the user's language, for whoever is in no other group of the presence list. */
export const othersGroup = 'Others';

/** Holds those who ask to become a contact, until somebody answers; nobody is stored in it. */
export const pendingGroup = 'pendingIn';

/** Keys of the texts for these two; all others go by their own names. */
export const groupTexts: ReadonlyMap<string, string> = new Map([
  [othersGroup, 'app.rooms.others'],
  [pendingGroup, 'app.rooms.pending'],
]);

/** Entries may also carry the name in which somebody has read it. */
const namesOfOthers: readonly string[] = [othersGroup, 'Weitere'];

/** The name by which the application knows a group. */
export const groupNameOf = (written: string): string =>
  namesOfOthers.includes(written) ? othersGroup : written;

/** What is stored for an entry: whoever is put into a group is none of the others any more. */
export function storedGroups(chosen: readonly string[]): string[] {
  const named = new Set(chosen.filter((name) => !groupTexts.has(name)));
  return named.size ? [...named] : [othersGroup];
}
