import { TimedDialplan } from '#api/messages/callbacks';
import { Dialplan } from '#api/messages/numbers';
import { dayOfMoment } from '#foundation/format/days';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields } from '#ui/forms/contract/fields';
import type { Validator } from '#ui/forms/contract/form-state';
import { readPath } from '#ui/forms/state/paths';
import { DayTypesComponent } from './day-types.component';
import { dayTypes } from './days';

/** When something applies: from one date and time of day to another, and on certain days only. */
export const timeFields = {
  startDate: FieldTypes.DayNull,
  endDate: FieldTypes.DayNull,
  startTime: FieldTypes.TimeNull,
  endTime: FieldTypes.TimeNull,
  dayTypeMo: FieldTypes.BooleanNotNull,
  dayTypeTu: FieldTypes.BooleanNotNull,
  dayTypeWe: FieldTypes.BooleanNotNull,
  dayTypeTh: FieldTypes.BooleanNotNull,
  dayTypeFr: FieldTypes.BooleanNotNull,
  dayTypeSa: FieldTypes.BooleanNotNull,
  dayTypeSu: FieldTypes.BooleanNotNull,
  dayTypeHoliday: FieldTypes.BooleanNotNull,
};

/** With what something new begins. */
export const everyDay = Object.fromEntries(dayTypes.map((day) => [day, true])) as Record<
  (typeof dayTypes)[number],
  boolean
>;

/** The controls for them; all days stand in one. */
export const timeControls = [
  { field: 'dayTypeMo', labelKey: 'field.dayTypes', component: DayTypesComponent },
  { field: 'startDate' },
  { field: 'endDate' },
  { field: 'startTime' },
  { field: 'endTime' },
] as const;

const siblings = (path: string) => path.slice(0, path.lastIndexOf('.') + 1);

const needsDay: Validator = (_, entity, path) =>
  dayTypes.some((day) => readPath(entity, siblings(path) + day)) ? undefined : 'route.error.dayTypeMandatory';

const endsLater: Validator = (end, entity, path) => {
  const start = readPath(entity, `${siblings(path)}startDate`);
  return start instanceof Date && end instanceof Date && dayOfMoment(end) < dayOfMoment(start)
    ? 'timed.error.endBeforeStart'
    : undefined;
};

/** For an entity, or for each entry of a list in it; the errors stand at the days and at the last date. */
export function timeValidators(): { readonly dayTypeMo: Validator; readonly endDate: Validator };
export function timeValidators<List extends string>(
  list: List,
): { readonly [P in `${List}.dayTypeMo` | `${List}.endDate`]: Validator };
export function timeValidators(list?: string): object {
  const start = list ? `${list}.` : '';
  return { [`${start}dayTypeMo`]: needsDay, [`${start}endDate`]: endsLater };
}

export const timedDialplanFields = describeFields(
  TimedDialplan,
  {},
  {
    dialplanId: FieldTypes.LookupNotNull(Dialplan),
    ...timeFields,
  },
);

/** The dial plans of whatever has them, each for a time of its own. */
export const timedDialplans = <Path extends string>(field: Path) => ({
  field,
  labelKey: 'field.timedDialplans',
  rowFields: ['dialplanId', ...timeControls],
});
