/** Under this name it is stored, whatever the user's language, for whoever is in no other group of the presence list. */
export const othersGroup = 'Others';

/** Entries may also carry the name in which somebody has read it. */
const namesOfOthers: readonly string[] = [othersGroup, 'Weitere'];

/** The name by which the application knows a group. */
export const groupNameOf = (written: string): string =>
  namesOfOthers.includes(written) ? othersGroup : written;
