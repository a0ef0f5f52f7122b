import type { Data } from '#api/contract/messages';
import { RightsGroup, type RoleDetails, UserRight } from '#api/messages/roles';

/** How widely a right reaches, the widest first. Whoever has one of them has the narrower ones as well. */
export const scopes = [
  { name: 'allRight', labelKey: 'generic.all', iconCssClass: 'icon-key' },
  { name: 'tenantRight', labelKey: 'generic.tenant', iconCssClass: 'icon-tenant' },
  { name: 'companyRight', labelKey: 'generic.company', iconCssClass: 'icon-company' },
  { name: 'groupRight', labelKey: 'generic.groups', iconCssClass: 'icon-persons' },
  { name: 'ownRight', labelKey: 'generic.own', iconCssClass: 'icon-person' },
] as const;

type Rights = ReadonlySet<string>;
export type Group = Data<RightsGroup>;

/** From the widest to the narrowest; a right without scopes stands alone. */
export function rightsOf(group: Group): readonly string[] {
  const { right } = group;
  return [...scopes.map(({ name }) => group[name]), right].filter((name) => name !== undefined);
}

export const isSwitch = (group: Group): boolean => !scopes.some(({ name }) => group[name]);

/** The widest right of the group among these. */
export const selectedRight = (rights: Rights, group: Group): string | undefined =>
  rightsOf(group).find((right) => rights.has(right));

/** The rights with another choice in this group; those that no group knows stay as they are. */
export function withSelection(rights: Rights, group: Group, selected: string | undefined): Rights {
  const inGroup = rightsOf(group);
  const granted = selected === undefined ? [] : inGroup.slice(inGroup.indexOf(selected));
  return new Set([...[...rights].filter((right) => !inGroup.includes(right)), ...granted]);
}

/**
 * What is chosen for several roles at once, by the names of groups: a right, or an empty text for none of them. With
 * `orMore` before the right, those that have a wider one keep it.
 */
export type Choices = ReadonlyMap<string | undefined, string | undefined>;
export const orMore = '+';

/** The rights of one of the roles with these choices. */
export const withChoices = (rights: Rights, groups: readonly Group[], choices: Choices): Rights =>
  groups
    .filter(({ name }) => choices.has(name))
    .reduce((held, group) => {
      const choice = choices.get(group.name) || undefined;
      const least = choice?.startsWith(orMore) ? choice.slice(orMore.length) : undefined;
      return least ? raisedTo(held, group, least) : withSelection(held, group, choice);
    }, rights);

/** What each of the roles gets by these choices, and what has to go because it reaches further. */
export function changesBy(groups: readonly Group[], choices: Choices) {
  const replaced = groups.filter(({ name }) => choices.has(name) && !choices.get(name)?.startsWith(orMore));
  const given = withChoices(new Set(), groups, choices);
  return { given: [...given], taken: replaced.flatMap(rightsOf).filter((right) => !given.has(right)) };
}

function raisedTo(rights: Rights, group: Group, right: string): Rights {
  const [held, inGroup] = [selectedRight(rights, group), rightsOf(group)];
  const isWider = held === undefined || inGroup.indexOf(right) < inGroup.indexOf(held);
  return isWider ? withSelection(rights, group, right) : rights;
}

/** Several roles get at least what the text names; nothing gets less by it, not even what has been chosen before. */
export function withNamedChoices(choices: Choices, text: string, details: Data<RoleDetails>): Choices {
  const raised = new Map(choices);
  for (const [group, right] of namedRights(text, details)) {
    const inGroup = rightsOf(group);
    const chosen = inGroup.indexOf(choices.get(group.name)?.replace(orMore, '') ?? '');
    if (chosen < 0 || chosen > inGroup.indexOf(right))
      raised.set(group.name, isSwitch(group) ? right : orMore + right);
  }
  return raised;
}

/** The groups that a text names line by line, as people copy rights from elsewhere, each with its widest right in it. */
function namedRights(
  text: string,
  { includes, labelByUserRight, rightsGroups }: Data<RoleDetails>,
): ReadonlyMap<Group, string> {
  const byLabel = new Map([...(labelByUserRight ?? [])].map(([right, label]) => [label, right]));
  const lines = text.split(/\r?\n/).map((line) => byLabel.get(line) ?? line);
  const named = lines.filter((line) => line in UserRight);
  const implied = (includes ?? []).flatMap((each) =>
    each?.userRight && named.includes(each.userRight) ? (each.included ?? []) : [],
  );
  const wanted = new Set<string | undefined>([...named, ...implied]);
  return new Map(
    (rightsGroups ?? []).flatMap((group) => {
      const found = group && rightsOf(group).find((right) => wanted.has(right));
      return found ? [[group, found] as const] : [];
    }),
  );
}

/** The lines of the text that give nothing. */
export const withoutRight = (text: string, details: Data<RoleDetails>): readonly string[] =>
  text.split(/\r?\n/).filter((line) => line && !namedRights(line, details).size);

/** Nothing gets less by it. */
export const withNamedRights = (rights: Rights, text: string, details: Data<RoleDetails>): Rights =>
  [...namedRights(text, details)].reduce((held, [group, right]) => raisedTo(held, group, right), rights);

/** What several roles have in this group, the widest first; the key of a text for each. */
export function summaryOf(roles: readonly Rights[], group: Group): readonly string[] {
  const selected = new Set(roles.map((rights) => selectedRight(rights, group)));
  if (isSwitch(group))
    return [selected.size > 1 ? 'role.some' : selected.has(undefined) ? 'generic.no' : 'generic.yes'];
  const held = scopes.filter(({ name }) => selected.has(group[name]) && group[name]);
  return [...held.map(({ labelKey }) => labelKey), ...(selected.has(undefined) ? ['generic.none'] : [])];
}
