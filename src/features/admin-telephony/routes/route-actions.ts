/*
 * Defines the two actions offered for selected routes: changing the numbers of their people and
 * creating phones for them. Each entry says when it is visible, which inputs it asks for and when
 * these are enough, and both demand that every selected route is a PersonRoute. Their run
 * functions come from perform, which sends the route ids with the part for that one action and
 * passes the server's answer to failuresIn.
 */
import { RouteClientService } from '#api/clients/entities';
import { AutoconfigDevice } from '#api/messages/autoconfig-devices';
import {
  RouteActionCreateAutoConfigDevices,
  RouteActionRequest,
  RouteActionUpdatePersonNumbers,
  RouteActionUpdatePersonNumberType,
  type RouteDetails,
} from '#api/messages/route-administration';
import { PersonRoute } from '#api/messages/routes';
import type { EntityAction } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { failuresIn } from '../failures';
import { deviceTypeOptions } from '../shared/device-types';
import { mayWrite } from '../shared/may-write';

type Form = FormState<RouteDetails>;

/**
 * True for an empty selection as well, since every() finds nothing that contradicts it.
 */
const ofPeople = (form: Form) => form.objects().every(({ route }) => route instanceof PersonRoute);
const mayChange = (form: Form) => !!form.content().editAllowed && ofPeople(form);
/**
 * ofPeople has to come first: the cast to PersonRoute below holds only once every route is known
 * to be one.
 */
const mayChangePeople = (form: Form) =>
  ofPeople(form) &&
  mayWrite(
    'Person',
    form.objects().map(({ route }) => (route as PersonRoute).personId),
  );
/**
 * The first selected route decides which types are offered for all of them.
 */
const deviceTypes = (form: Form) => deviceTypeOptions(form.objects()[0]?.deviceTypes);

/**
 * Builds the run function of an action. The content callback wraps the entered values under the
 * key of its action, so a request carries one action at a time.
 */
function perform(
  content: (values: object) => Partial<RouteActionRequest>,
): EntityAction<RouteDetails>['run'] {
  return async (api, ids, _, values) => {
    const request = RouteActionRequest.of({ routeIds: ids.map(Number), ...content(values) });
    // These routeIds come from the answer, not from the selection, and are what failuresIn turns
    // into the result.
    const { routeIds } = await new RouteClientService(api).performActions(request);
    return failuresIn(routeIds);
  };
}

/**
 * The name serves both as the key of the entered value and as the end of the label key, so it must
 * match what isComplete reads.
 */
const phone = (name: string) => ({
  name,
  labelKey: `route.action.${name}`,
  type: FieldTypes.EnumNotNull(RouteActionUpdatePersonNumberType, 'RouteActionUpdatePersonNumberType.'),
  // isComplete takes 'None' for no change, so a fresh form with all three at 'None' cannot be run
  // yet.
  start: () => 'None',
});

/** What can be done for the people whose lines these are. */
export const routeActions: readonly EntityAction<RouteDetails>[] = [
  {
    labelKey: 'route.action.updatePersonNumbers',
    iconCssClass: 'icon-persons',
    right: 'AdminOwnCompanys',
    visible: mayChangePeople,
    fields: [
      phone('phone1'),
      phone('phone2'),
      phone('phone3'),
      {
        name: 'internalNumber',
        labelKey: 'route.action.internalNumber',
        type: FieldTypes.BooleanNotNull,
      },
    ],
    // One change is enough: phone2 set to something else suffices while phone1 and phone3 stay at
    // 'None', and so does internalNumber alone.
    isComplete: ({ internalNumber, phone1, phone2, phone3 }) =>
      internalNumber || [phone1, phone2, phone3].some((change) => change !== 'None'),
    run: perform((values) => ({ updatePersonNumbers: RouteActionUpdatePersonNumbers.of(values) })),
  },
  {
    labelKey: 'route.action.createAutoconfigDevices',
    iconCssClass: 'icon-deskphone',
    right: 'CreateVoipAutoconfigDevices',
    // Without device types the action is hidden altogether, even though a template alone would
    // complete it.
    visible: (form) => mayChange(form) && deviceTypes(form).length > 0,
    fields: [
      {
        name: 'autoconfigDeviceTemplateId',
        labelKey: 'field.templateDeviceId',
        type: FieldTypes.LookupNull(AutoconfigDevice),
      },
      { name: 'deviceType', type: FieldTypes.StringNull(), options: deviceTypes },
      { name: 'label', labelKey: 'field.label', type: FieldTypes.StringNull() },
      { name: 'hotdeskingId', type: FieldTypes.StringNull() },
    ],
    // A template or a type is enough; a label or a hotdeskingId alone is not.
    isComplete: ({ autoconfigDeviceTemplateId, deviceType }) => !!autoconfigDeviceTemplateId || !!deviceType,
    run: perform((values) => ({ createAutoConfigDevices: RouteActionCreateAutoConfigDevices.of(values) })),
  },
];
