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
