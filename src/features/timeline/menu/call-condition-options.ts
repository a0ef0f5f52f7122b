import type {
  CallbackRequestStatus,
  VoipCallDirectionType,
  VoipCallPersonalDirectionType,
  VoipCallStatusType,
} from '#api/messages/call-history';
import type { UserRight } from '#api/messages/roles';
import type { SettingOption } from '#features/settings/shared/setting-controls.component';
import type { TimelineFilter } from '../filter/timeline-filter';

type PersonalDirection = VoipCallPersonalDirectionType | undefined;

/** The wider ones only for those who may read so much. */
const directions: readonly (readonly [PersonalDirection, labelKey: string, right?: UserRight])[] = [
  ['All', 'generic.all', 'ReadAllVoipCalls'],
  ['Company', 'generic.company', 'ReadCompanyVoipCalls'],
  ['Groups', 'generic.groups', 'ReadGroupVoipCalls'],
  ['Mine', 'generic.mine'],
  ['ToMe', 'personalDirection.ToMe'],
  ['FromMe', 'personalDirection.FromMe'],
];

/** Where somebody else is looked for, the calls are seen from them. */
const ofPerson: Partial<Record<VoipCallPersonalDirectionType, string>> = {
  Mine: 'generic.all',
  ToMe: 'personalDirection.ToPerson',
  FromMe: 'personalDirection.FromPerson',
};

/** Only what goes together with the persons, groups and company that are looked for. */
export const personalDirectionOptions = (
  hasRight: (right: UserRight) => boolean,
  filter: TimelineFilter,
): readonly SettingOption<PersonalDirection>[] =>
  directions
    .filter(([, , right]) => !right || hasRight(right))
    .filter(
      ([value]) =>
        fixPersonalDirection(filter.with({ personalDirection: value })).personalDirection === value,
    )
    .map(([value, labelKey]) => ({
      value,
      labelKey: (filter.personId && value && ofPerson[value]) || labelKey,
    }));

const named = <T extends string>(prefix: string, ...values: readonly T[]): readonly SettingOption<T>[] =>
  values.map((value) => ({ value, labelKey: value === 'All' ? 'generic.all' : `${prefix}.${value}` }));

export const callDirectionOptions = named<VoipCallDirectionType>(
  'timeline.menu.direction',
  'All',
  'Incoming',
  'Outgoing',
  'Internal',
);
export const callStatusOptions = named<VoipCallStatusType>(
  'timeline.menu.status',
  'All',
  'Answered',
  'Missed',
  'VoiceBox',
);
export const allWithWithoutOptions: readonly SettingOption<boolean | undefined>[] = [
  { value: undefined, labelKey: 'generic.all' },
  { value: true, labelKey: 'generic.with' },
  { value: false, labelKey: 'generic.without' },
];
export const voipCallCallbackRequestOptions: readonly SettingOption<CallbackRequestStatus | undefined>[] = [
  { value: undefined, labelKey: 'generic.all' },
  { value: 'With', labelKey: 'generic.with' },
  { value: 'Open', labelKey: 'generic.open' },
  { value: 'Mine', labelKey: 'generic.mine' },
  { value: 'Done', labelKey: 'generic.done' },
  { value: 'None', labelKey: 'generic.without' },
];

/** Whoever asks for somebody's calls does not mean those of everybody. */
export function fixPersonalDirection(filter: TimelineFilter): TimelineFilter {
  const { companyId, groupIds, personId, personalDirection } = filter;
  const isOneOf = (...directions: readonly PersonalDirection[]) => directions.includes(personalDirection);
  if (personId && isOneOf('All', 'Company', 'Groups')) return filter.with({ personalDirection: 'Mine' });
  if (!personId && groupIds?.length && isOneOf('All', 'Company'))
    return filter.with({ personalDirection: 'Groups' });
  if (!personId && !groupIds?.length && companyId && isOneOf('All')) {
    return filter.with({ personalDirection: 'Company' });
  }
  return filter;
}
