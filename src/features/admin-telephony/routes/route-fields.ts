/*
 * Describes the fields of routes for forms and lists: the type of each value and the names of the
 * rights that go with it. Descriptions of the inline records come first, then the fields common to
 * all routes, which the three kinds of route extend as their base and which rows and details embed
 * under route. These constants are evaluated in order when the module loads, so each must stand
 * above those that use it.
 */
import { AutoconfigDevice } from '#api/messages/autoconfig-devices';
import { Company, Person } from '#api/messages/contacts';
import { AnsweringMachine, Device } from '#api/messages/devices';
import { RouteFieldList } from '#api/messages/field-lists';
import { Dialplan, NumberBlock, NumberList } from '#api/messages/numbers';
import { Group, Location, Team } from '#api/messages/organisation';
import { RouteDetails, RouteRow } from '#api/messages/route-administration';
import {
  GroupRoute,
  GroupRouteType,
  OutgoingRoute,
  OutgoingTransformation,
  PersonRoute,
  Route,
  RouteRedirectType,
  TimedRedirect,
  VoipRouteRing,
  WaitIvrRedirect,
} from '#api/messages/routes';
import { CallPositionGroup, SoundFile } from '#api/messages/sound-files';
import { VoipDomain } from '#api/messages/voip-domains';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields, field, key } from '#ui/forms/contract/fields';
import { timedDialplanFields, timeFields } from '../shared/timed';

const { BooleanNotNull, LookupNull, StringNull } = FieldTypes;
/**
 * For texts that may be null but not empty; ring names and the dial prefix use it.
 */
const words = { emptyAllowed: false };

/**
 * The const assertion keeps the literal names through every spread; without it these lists would
 * widen to plain string arrays.
 */
const read = ['ApiRead', 'ApiReadAll'] as const;
/**
 * Includes the read names, so a field that spreads this list does not need read as well.
 */
const listed = ['ApiListAll', 'ApiListRead', ...read] as const;
/**
 * Fields with a narrower right do without this list and name 'ApiWriteAll' and a right of their
 * own, as groupId does with 'ApiWriteGroup'.
 */
const write = ['ApiWrite', 'ApiWriteAll'] as const;
/**
 * Reading and writing together, so a field takes this list alone. The plain 'ApiWrite' is not in
 * it, which sets these fields apart from those that spread write.
 */
const settings = [...read, 'ApiWriteAll', 'ApiWriteSettings'] as const;
/**
 * Differs from settings only in its last name, and is kept for the two fields about forced default
 * routes.
 */
const bigAdmin = [...read, 'ApiWriteAll', 'ApiWriteBigAdmin'] as const;
/**
 * Has no plain 'ApiRead', unlike settings. Moving a field from one list to the other therefore
 * changes who may read it, not only who may write it.
 */
const external = [
  'ApiReadAdminAllVoipRoutes',
  'ApiReadAll',
  'ApiWriteAll',
  'ApiWriteSettingsAndAdminAll',
] as const;
/**
 * Neither 'ApiRead' nor 'ApiWrite' is here: redirects have names of their own for listing, reading
 * and writing. The timedRedirects field below uses the same names without the two for listing.
 */
const redirects = [
  'ApiListAll',
  'ApiListRedirs',
  'ApiReadAll',
  'ApiReadRedirs',
  'ApiWriteAll',
  'ApiWriteRedirs',
] as const;

/**
 * An inline record whose fields name no rights; those are given at timedRedirects, which holds the
 * list. The shared timeFields are spread last, so one of them would win over a field of the same
 * name above.
 */
const timedRedirectFields = describeFields(
  TimedRedirect,
  {},
  {
    denotation: StringNull(),
    targetNumber: StringNull(),
    targetNumberMsecs: FieldTypes.IntNotNull(),
    redirectType: FieldTypes.EnumNull(RouteRedirectType, 'RouteRedirectType.'),
    fromFilter: StringNull(),
    ...timeFields,
  },
);

/**
 * Unlike the wait keys and transformations below, a ring has an id that is marked as its key.
 * Devices and teams are sets, while the rings themselves are held in a list, which has an order.
 */
const ringFields = describeFields(
  VoipRouteRing,
  {},
  {
    id: key,
    name: StringNull(100, words),
    devicesIds: FieldTypes.Set(LookupNull(Device)),
    teamsIds: FieldTypes.Set(LookupNull(Team)),
    sequentialMsecs: FieldTypes.Int({}),
    nextRingMsecs: FieldTypes.Int({}),
    busyWait: BooleanNotNull,
    dndWait: BooleanNotNull,
    unavailableWait: BooleanNotNull,
    soundFileId: LookupNull(SoundFile),
    ringingSoundFileId: LookupNull(SoundFile),
    waitSoundFileId: LookupNull(SoundFile),
  },
);

/**
 * Neither part may be null: an entry needs both its digits and its target.
 */
const waitKeyFields = describeFields(
  WaitIvrRedirect,
  {},
  {
    digits: FieldTypes.StringNotNull(10),
    target: FieldTypes.StringNotNull(100),
  },
);

/**
 * Here both parts may be null, and so may a whole entry, as outgoingTransformations holds them as
 * InlineNull where the other inline lists use InlineNotNull.
 */
const transformationFields = describeFields(
  OutgoingTransformation,
  {},
  {
    regex: StringNull(),
    target: StringNull(),
  },
);

/**
 * The only multiline text here that has no list names among its rights; comment, the other
 * multiline one, can be listed too.
 */
const destinations = field(StringNull(0, { multiline: true }), ...read, ...write);
/**
 * A text in spite of its name, so leading zeros and signs survive. Two identities of the route
 * share it with all the old and new values in the details, so a change here reaches twelve fields.
 */
const number = field(StringNull(100), ...read, ...write);

/**
 * The base of all three kinds of route. Most fields name rights for reading and writing, but
 * companyId, devicesIds and teamsIds name none for writing, so adding one would open them to
 * changes. The orderFields are a list of their own and not derived from the fields: some are paths
 * through a reference, such as 'company.name', and others, such as 'sortName', have no field of
 * that name above.
 */
const routeFields = describeFields(
  Route,
  RouteFieldList,
  {
    id: key,
    name: field(StringNull(100), ...listed, ...write),
    comment: field(StringNull(4000, { multiline: true }), ...listed, ...write),
    internalNumber: field(StringNull(100), ...listed, ...write),
    plaintextDestinations: destinations,
    preferredIdentity: field(StringNull(100), ...listed, ...write),
    vipPreferredIdentity: number,
    fromIdentity: number,
    privateIdentity: field(StringNull(100), ...read, 'ApiWriteAll', 'ApiWritePrivateIdentity'),
    companyId: field(LookupNull(Company), ...listed),
    groupId: field(LookupNull(Group), ...listed, 'ApiWriteAll', 'ApiWriteGroup'),
    locationId: field(LookupNull(Location), ...listed, ...write),
    voipDomainId: field(LookupNull(VoipDomain), ...listed, 'ApiWriteAll', 'ApiWriteVoipDomain'),
    callPositionGroupId: field(
      LookupNull(CallPositionGroup),
      ...read,
      'ApiWriteAll',
      'ApiWriteCallPositions',
    ),
    displayInFrontend: field(BooleanNotNull, ...listed, ...write),
    displayInPresenceView: field(BooleanNotNull, ...listed, ...write),
    includeInGroupCall: field(BooleanNotNull, ...listed, 'ApiWriteAll', 'ApiWriteGroupCall'),
    sequentialMsecs: field(FieldTypes.Int({}), ...read, ...write),
    ignoreRingingDelayInternal: field(BooleanNotNull, ...read, ...write),
    ignoreSoundFilesInternal: field(BooleanNotNull, ...read, ...write),
    test: field(BooleanNotNull, ...read, ...write),
    devicesIds: field(FieldTypes.Set(LookupNull(Device)), 'ApiListDevices', ...read),
    teamsIds: field(FieldTypes.Set(LookupNull(Team)), 'ApiListDevices', ...read),
    voipRouteRings: field(FieldTypes.List(FieldTypes.InlineNotNull(ringFields)), ...read, ...write),
    answeringMachineId: field(
      LookupNull(AnsweringMachine),
      ...(['ApiReadAll', 'ApiReadAnsweringMachine', ...write] as const),
    ),
    nextRouteMsecs: field(FieldTypes.Int({}), ...redirects),
    nextDestination: field(StringNull(), ...redirects),
    nextAnsweringMachine: field(BooleanNotNull, ...redirects),
    immediateDestination: field(StringNull(), ...redirects),
    immediateAnsweringMachine: field(BooleanNotNull, ...redirects),
    afterTimeMs: field(FieldTypes.Int({}), ...redirects),
    afterTimeDestination: field(StringNull(), ...redirects),
    afterTimeAnsweringMachine: field(BooleanNotNull, ...redirects),
    busyDestination: field(StringNull(), ...redirects),
    busyAnsweringMachine: field(BooleanNotNull, ...redirects),
    dndDestination: field(StringNull(), ...redirects),
    dndAnsweringMachine: field(BooleanNotNull, ...redirects),
    unavailableDestination: field(StringNull(), ...redirects),
    unavailableAnsweringMachine: field(BooleanNotNull, ...redirects),
    redirectInternalCalls: field(BooleanNotNull, ...redirects),
    redirectExternalCalls: field(BooleanNotNull, ...redirects),
    redirectToSource: field(BooleanNotNull, ...redirects),
    dontChangeWithProfile: field(BooleanNotNull, ...redirects),
    ignoreInternalDnd: field(BooleanNotNull, ...redirects),
    ignoreExternalDnd: field(BooleanNotNull, ...redirects),
    ignoreVipDnd: field(BooleanNotNull, ...redirects),
    timedRedirects: field(
      FieldTypes.List(FieldTypes.InlineNotNull(timedRedirectFields)),
      ...(['ApiReadAll', 'ApiReadRedirs', 'ApiWriteAll', 'ApiWriteRedirs'] as const),
    ),
    timedDialplans: field(FieldTypes.List(FieldTypes.InlineNotNull(timedDialplanFields)), ...read, ...write),
    blockListIds: field(FieldTypes.Set(LookupNull(NumberList)), ...read, ...write),
    vipListIds: field(FieldTypes.Set(LookupNull(NumberList)), ...read, ...write),
    waitIvrTargets: field(
      FieldTypes.List(FieldTypes.InlineNotNull(waitKeyFields)),
      ...(['ApiRead', 'ApiReadAll', 'ApiWriteAll', 'ApiWriteWaitIvr'] as const),
    ),
  },
  {
    orderFields: [
      ...['answeringMachine.name', 'callPositionGroup.name', 'comment', 'company.companyNumber'],
      ...['company.name', 'company.tenant.name', 'destinationsSort', 'displayInFrontend'],
      ...['displayInPresenceView', 'group.name', 'id', 'ignoreRingingDelayInternal'],
      ...['ignoreSoundFilesInternal', 'includeInGroupCall', 'internalNumber', 'location.name'],
      ...['preferredIdentity', 'sequentialMsecs', 'sortName', 'sortName2', 'test', 'vipPreferredIdentity'],
      'voipDomain.name',
    ],
  },
);

/**
 * Adds nothing but the person, who may not be null, whereas the references in the base may be. The
 * actions for people read this personId.
 */
const personRouteFields = describeFields(
  PersonRoute,
  RouteFieldList,
  { personId: field(FieldTypes.LookupNotNull(Person), ...listed, 'ApiWriteAll', 'ApiWriteSettings') },
  { base: routeFields },
);

/**
 * The two fields in seconds replace 'ApiWrite' by 'ApiWriteAdvancedACD', so the right to write the
 * rest of a group route is not the one they name. Only callbackDetectionSeconds has an upper
 * limit.
 */
const groupRouteFields = describeFields(
  GroupRoute,
  RouteFieldList,
  {
    routeType: field(FieldTypes.EnumNotNull(GroupRouteType, 'GroupRouteType.'), ...listed, ...write),
    callbackDetectionSeconds: field(
      FieldTypes.IntNotNull({ max: 172_801 }),
      ...(['ApiRead', 'ApiReadAll', 'ApiWriteAdvancedACD', 'ApiWriteAll'] as const),
    ),
    originalAgentRingSeconds: field(
      FieldTypes.IntNotNull(),
      ...(['ApiRead', 'ApiReadAll', 'ApiWriteAdvancedACD', 'ApiWriteAll'] as const),
    ),
    vip: field(BooleanNotNull, ...listed, ...write),
  },
  { base: routeFields },
);

/**
 * The rights differ from field to field here, so a new field needs a deliberate choice between
 * settings, external and bigAdmin. The orderFields name only fields declared in this description;
 * those of the base stay with the base.
 */
const outgoingRouteFields = describeFields(
  OutgoingRoute,
  RouteFieldList,
  {
    dialPrefix: field(StringNull(10, words), ...external),
    outgoingTransformations: field(FieldTypes.List(FieldTypes.InlineNull(transformationFields)), ...settings),
    numberblocksIds: field(FieldTypes.Set(LookupNull(NumberBlock)), ...settings),
    externalDomainId: field(LookupNull(VoipDomain), ...external),
    metric: field(FieldTypes.IntNotNull(), ...settings),
    defaultRoute: field(BooleanNotNull, ...settings),
    forcedDefaultRoute: field(BooleanNotNull, ...bigAdmin),
    ignoreForcedDefaultRoute: field(BooleanNotNull, ...bigAdmin),
    recordHistory: field(BooleanNotNull, ...settings),
    external: field(BooleanNotNull, ...external),
    maximumOutboundCallDurationMsecs: field(
      FieldTypes.IntNotNull(),
      ...(['ApiRead', 'ApiReadAll', 'ApiWriteAll', 'ApiWriteSettingsAndAdvancedACD'] as const),
    ),
  },
  {
    base: routeFields,
    orderFields: ['defaultRoute', 'forcedDefaultRoute', 'ignoreForcedDefaultRoute', 'metric'],
  },
);

/**
 * Holds the three concrete kinds. Their common base is left out, and a further kind has to be
 * added here by hand.
 */
export const routeClasses = [personRouteFields, groupRouteFields, outgoingRouteFields];

/**
 * A row embeds the common fields alone, so personId, routeType or metric are not described through
 * it. The order names are taken over from routeFields unchanged: a list sorts by 'comment', though
 * the field itself lies at 'route.comment'.
 */
export const routeRowFields = describeFields(
  RouteRow,
  RouteFieldList,
  {
    route: FieldTypes.InlineNotNull(routeFields),
    formattedNumbers: field(FieldTypes.List(StringNull()), 'ApiListRead'),
    callRecordingAllowed: field(BooleanNotNull, 'ApiListRead'),
    dialplanId: field(LookupNull(Dialplan), 'ApiListAccessAdminRouteList'),
    myRoute: field(BooleanNotNull, 'ApiListRead'),
  },
  { orderFields: routeFields.orderFields },
);

/** Each pair replaces one value by another in all the lines that have it. */
export const routeDetailsFields = describeFields(RouteDetails, RouteFieldList, {
  route: FieldTypes.InlineNotNull(routeFields),
  addSipPhoneForAutoconfigDeviceIds: field(FieldTypes.Set(LookupNull(AutoconfigDevice)), ...read, ...write),
  callRecordingAllowed: field(BooleanNotNull, ...read),
  pcapDumpEnabled: field(BooleanNotNull, ...read, 'ApiWriteAll'),
  oldDestination: number,
  newDestination: number,
  addNewDestination: field(BooleanNotNull, ...read, ...write),
  oldPreferredIdentity: number,
  newPreferredIdentity: number,
  oldVipPreferredIdentity: number,
  newVipPreferredIdentity: number,
  oldFromIdentity: number,
  newFromIdentity: number,
  oldInternalNumber: number,
  newInternalNumber: number,
});
