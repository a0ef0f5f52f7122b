import type { UserRight } from '#api/messages/roles';
import { admin } from './admin';
import { crm } from './crm';
import { developer } from './developer';
import { general } from './general';
import { help } from './help';
import { masterData } from './master-data';
import { misc } from './misc';
import { moreLists } from './more-lists';
import type { PlannedEntry } from './planned-entry';
import { voip } from './voip';

/** The menu from top to bottom. */
export const plannedTree: readonly PlannedEntry[] = [
  masterData,
  voip,
  crm,
  general,
  ...misc,
  admin,
  moreLists,
  ...developer,
  help,
];

/** The rights that each entry of the menu needs which leads to the app, with those of the groups around it. */
export const rightsFor = (
  appName: string,
  planned: readonly PlannedEntry[] = plannedTree,
): readonly (readonly UserRight[])[] =>
  planned.flatMap(({ entries = [], opens, right }) => {
    const ways = opens === appName ? [[]] : rightsFor(appName, entries);
    return ways.map((rights) => (right ? [right, ...rights] : rights));
  });
