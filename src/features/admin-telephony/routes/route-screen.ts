import { RouteDetailsClientService, RouteRowClientService } from '#api/clients/entities';
import { Company, Person } from '#api/messages/contacts';
import { Group, Location, Team } from '#api/messages/organisation';
import { StatusRouteStatus } from '#api/messages/phone-status';
import {
  type RouteDetails,
  RoutePcapFilter,
  RouteRequest,
  type RouteRequestMode,
} from '#api/messages/route-administration';
import {
  GroupRoute,
  GroupRouteType,
  OutgoingRoute,
  PersonRoute,
  type Route,
  TimedRedirect,
} from '#api/messages/routes';
import { CallPositionGroup } from '#api/messages/sound-files';
import { VoipDomain } from '#api/messages/voip-domains';
import type { ContactFilter } from '#features/admin-organisation/contract/contact-filter';
import { hiddenNumber } from '#features/settings/shared/hidden-number';
import { noRedirects } from '#features/settings/shared/redirects';
import { entityScreen } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import type { FormState } from '#ui/forms/contract/form-state';
import { isEachOf } from '../is-each';
import { needsName, needsPerson } from '../named';
import { neighbours } from '../neighbours';
import { everyDay, timeControls, timedDialplans, timeValidators } from '../shared/timed';
import { routeActions } from './route-actions';
import { routeClasses, routeDetailsFields, routeRowFields } from './route-fields';
import { RedirectionOffComponent, RouteRedirectionComponent } from './route-redirection.component';
import { RouteStateComponent } from './route-state.component';

interface RouteFilter {
  readonly routeType?: RouteRequestMode;
  readonly groupRouteType?: readonly GroupRouteType[];
  readonly routeStatus?: readonly StatusRouteStatus[];
  readonly routePcapFilter?: RoutePcapFilter;
  readonly myRoutes?: boolean;
  readonly callRecordingAllowed?: boolean;
  readonly companyId?: number;
  readonly personId?: number;
  readonly locationId?: number;
  readonly voipDomainId?: number;
  readonly groupId?: number;
  readonly teamIds?: readonly number[];
  readonly callPositionGroupId?: number;
  readonly idsToRemove?: readonly number[];
  readonly onlyWritable?: boolean;
}

/** The kinds of group lines mean nothing for others, so they are only sent together with their class. */
function routeRequest({
  routeType,
  groupRouteType,
  callRecordingAllowed,
  personId,
  ...same
}: RouteFilter): RouteRequest {
  return Object.assign(new RouteRequest(), same, {
    mode: routeType ?? 'All',
    groupRouteType: routeType === 'GroupRoute' ? groupRouteType : undefined,
    hasCallRecording: callRecordingAllowed,
    routesByPersonId: personId ?? 0,
  });
}

/** In what the line departs from the usual, which is to redirect all calls; only the first of it is told. */
function redirectKey(route: Route | undefined): string | undefined {
  if (!route) return undefined;
  if (!route.redirectInternalCalls) return 'route.redirectInternalCallsShortDisplay';
  if (!route.redirectExternalCalls) return 'route.redirectExternalCallsShortDisplay';
  if (!route.redirectToSource) return 'route.redirectToSourceShortDisplay';
  return route.dontChangeWithProfile ? 'route.dontChangeWithProfileShortDisplay' : undefined;
}

type Form = FormState<RouteDetails>;
const isEach = isEachOf<RouteDetails>(({ route }) => route);
const isOutgoing = isEach(OutgoingRoute);
const ringsDevices = isEach(PersonRoute, GroupRoute);
const several = (form: Form) => form.multiselect() && form.modify();

const mostSuggestions = 50;
/** What the lines have at the moment, to choose from what is to be replaced. */
const present = (read: (route: Route) => readonly (string | undefined)[]) => (form: Form) => {
  const texts = form.objects().flatMap(({ route }) => (route ? read(route) : []));
  const known = new Set(texts.flatMap((text) => text?.trim() || []));
  return [...known].slice(0, mostSuggestions).sort(new Intl.Collator().compare);
};

/** The people, devices and teams that a line can mean are those of its company, or of its owner. */
const ofCompany = (companyId: number | undefined): ContactFilter => ({
  companyIds: companyId ? [companyId] : undefined,
  personType: 'HasVoipDomain',
});
const ofOwner = (form: Form) => ({
  companyId: form.value<number>('route.companyId') || undefined,
  personId: form.value<number>('route.personId') || undefined,
});

const duration = { duration: 'milliseconds', hideEmptyValue: 0 };

/** The lines of people, groups and to the outside. */
export const routeScreen = entityScreen({
  entityName: 'Route',
  iconCssClass: 'icon-route',
  neighbours,
  service: RouteRowClientService,
  fields: routeRowFields,
  details: {
    service: RouteDetailsClientService,
    fields: routeDetailsFields,
    subclasses: routeClasses,
  },
  columns: [
    { field: 'route.name', orderField: 'sortName' },
    {
      field: 'formattedNumbers',
      labelKey: 'route.plaintextDestinations',
      orderField: 'destinationsSort',
      selfExplaining: true,
    },
    'route.groupId',
    {
      field: 'route.redirectToSource',
      labelKey: 'route.redirection',
      value: ({ route }) => redirectKey(route),
      type: FieldTypes.EnumNull({}),
      orderField: false,
      onlyInTable: true,
      hideIfEmpty: true,
    },
    { field: 'route.companyId', right: 'ReadAllCompanys', onlyInTable: true },
  ],
  filter: { routePcapFilter: 'All' } as RouteFilter,
  quickFilter: {
    name: 'routeType',
    options: [
      { value: undefined, labelKey: 'generic.all' },
      {
        value: 'PersonRoute',
        labelKey: 'RouteRequestMode.PersonRoute',
        titleKey: 'app.route.list.personRoutes',
        iconCssClass: 'icon-route',
      },
      {
        value: 'GroupRoute',
        labelKey: 'RouteRequestMode.GroupRoute',
        titleKey: 'app.route.list.groupRoutes',
        iconCssClass: 'icon-headset',
      },
      {
        value: 'OutgoingRoute',
        labelKey: 'RouteRequestMode.OutgoingRoute',
        titleKey: 'app.route.list.outgoingRoutes',
        iconCssClass: 'icon-phone-out',
        right: 'Administrator',
      },
    ],
  },
  filterFields: [
    {
      name: 'routeStatus',
      type: FieldTypes.Set(FieldTypes.EnumNotNull(StatusRouteStatus, 'StatusRouteStatus.')),
    },
    {
      name: 'groupRouteType',
      type: FieldTypes.Set(FieldTypes.EnumNotNull(GroupRouteType, 'GroupRouteType.')),
      visible: ({ routeType }) => routeType === 'GroupRoute',
    },
    {
      name: 'routePcapFilter',
      type: FieldTypes.EnumNotNull(RoutePcapFilter, 'RoutePcapFilter.'),
      right: 'Administrator',
    },
    { name: 'companyId', type: FieldTypes.LookupNull(Company), right: 'ReadAllCompanys' },
    {
      name: 'locationId',
      type: FieldTypes.LookupNull(Location),
      lookupFilter: ({ companyId }) => ({ companyId }),
    },
    {
      name: 'personId',
      type: FieldTypes.LookupNull(Person),
      lookupFilter: ({ companyId }) => ofCompany(companyId),
    },
    { name: 'groupId', type: FieldTypes.LookupNull(Group) },
    { name: 'teamIds', type: FieldTypes.Set(FieldTypes.LookupNull(Team)) },
    { name: 'voipDomainId', type: FieldTypes.LookupNull(VoipDomain), right: 'ReadAllCompanys' },
    { name: 'callPositionGroupId', type: FieldTypes.LookupNull(CallPositionGroup) },
  ],
  request: routeRequest,
  createNames: ['PersonRoute', 'GroupRoute', 'OutgoingRoute'],
  form: [
    {
      tabKey: 'route.tab.general',
      fields: [
        RouteStateComponent,
        { field: 'route.personId', lookupFilter: (form) => ofCompany(form.value('route.companyId')) },
        'route.name',
        { field: 'route.routeType' },
        { field: 'route.externalDomainId', visible: isOutgoing },
        'route.internalNumber',
        { field: 'route.plaintextDestinations', labelDescriptionKey: 'route.plaintextDestinations.hint' },
        'route.groupId',
        { field: 'route.locationId', lookupFilter: (form) => ({ companyId: form.value('route.companyId') }) },
        'route.voipDomainId',
        'route.comment',
      ],
    },
    {
      titleKey: 'route.identities',
      tabKey: 'route.tab.general',
      fields: [
        'route.preferredIdentity',
        'route.vipPreferredIdentity',
        'route.fromIdentity',
        {
          field: 'route.privateIdentity',
          options: (form) => {
            const field = form.field('route.privateIdentity');
            return [{ value: field.value() || field.original() || hiddenNumber, labelKey: 'generic.yes' }];
          },
          inputs: { emptyLabelKey: 'generic.no' },
        },
      ],
    },
    {
      titleKey: 'route.replace',
      tabKey: 'route.tab.general',
      visible: several,
      fields: [
        {
          field: 'oldDestination',
          suggestions: present((route) => [
            ...(route.destinations ?? []),
            ...(route.plaintextDestinations?.split('\n') ?? []),
          ]),
        },
        ...(['newDestination', 'addNewDestination'] as const),
        { field: 'oldPreferredIdentity', suggestions: present((route) => [route.preferredIdentity]) },
        'newPreferredIdentity',
        { field: 'oldVipPreferredIdentity', suggestions: present((route) => [route.vipPreferredIdentity]) },
        'newVipPreferredIdentity',
        { field: 'oldFromIdentity', suggestions: present((route) => [route.fromIdentity]) },
        'newFromIdentity',
        { field: 'oldInternalNumber', suggestions: present((route) => [route.internalNumber]) },
        'newInternalNumber',
      ],
    },
    {
      tabKey: 'route.tab.ringing',
      visible: ringsDevices,
      fields: [
        {
          field: 'route.voipRouteRings',
          rowFields: [
            'name',
            { field: 'devicesIds', lookupFilter: ofOwner },
            {
              field: 'teamsIds',
              lookupFilter: (form: Form) => {
                const { companyId, personId: companyByPersonId } = ofOwner(form);
                return { companyId, companyByPersonId, voipTeam: true };
              },
            },
            { field: 'sequentialMsecs', inputs: duration },
            { field: 'nextRingMsecs', inputs: duration },
            'busyWait',
            'dndWait',
            'unavailableWait',
            'soundFileId',
            'ringingSoundFileId',
            'waitSoundFileId',
          ],
        },
        {
          field: 'addSipPhoneForAutoconfigDeviceIds',
          labelDescriptionKey: 'route.addSipPhone.hint',
          lookupFilter: (form) => ({ companyId: form.value('route.companyId') }),
        },
        { field: 'route.callbackDetectionSeconds', inputs: { duration: 'seconds', hideEmptyValue: 0 } },
        { field: 'route.originalAgentRingSeconds', inputs: { duration: 'seconds', hideEmptyValue: 0 } },
        'route.vip',
        'route.callPositionGroupId',
        'route.includeInGroupCall',
        'route.ignoreRingingDelayInternal',
        'route.ignoreSoundFilesInternal',
      ],
    },
    {
      tabKey: 'route.tab.redirection',
      visible: ringsDevices,
      fields: [
        RouteRedirectionComponent,
        {
          field: 'route.answeringMachineId',
          lookupFilter: ofOwner,
        },
        'route.redirectInternalCalls',
        'route.redirectExternalCalls',
        'route.redirectToSource',
        'route.dontChangeWithProfile',
      ],
    },
    {
      titleKey: 'route.timedRedirects',
      tabKey: 'route.tab.redirection',
      visible: ringsDevices,
      fields: [
        RedirectionOffComponent,
        {
          field: 'route.timedRedirects',
          labelKey: 'route.timedRedirects.label',
          inputs: { newRow: () => TimedRedirect.of({ ...everyDay }) },
          rowFields: [
            'denotation',
            { field: 'targetNumber', inputs: { nullable: false } },
            { field: 'targetNumberMsecs', inputs: duration },
            'redirectType',
            'fromFilter',
            ...timeControls,
          ],
        },
      ],
    },
    {
      tabKey: 'route.tab.more',
      visible: isOutgoing,
      fields: [
        'route.dialPrefix',
        'route.outgoingTransformations',
        'route.numberblocksIds',
        'route.metric',
        { field: 'route.maximumOutboundCallDurationMsecs', inputs: duration },
        'route.defaultRoute',
        'route.forcedDefaultRoute',
        'route.ignoreForcedDefaultRoute',
        'route.external',
        'route.recordHistory',
      ],
    },
    {
      tabKey: 'route.tab.more',
      fields: [
        { field: 'route.displayInFrontend', visible: ringsDevices },
        { field: 'route.displayInPresenceView', visible: ringsDevices },
        { field: 'route.ignoreInternalDnd', visible: ringsDevices },
        { field: 'route.ignoreExternalDnd', visible: ringsDevices },
        { field: 'route.ignoreVipDnd', visible: ringsDevices },
        { field: 'route.blockListIds', lookupFilter: () => ({ numberListType: 'Block' }) },
        { field: 'route.vipListIds', lookupFilter: () => ({ numberListType: 'Vip' }) },
        { field: 'route.waitIvrTargets', visible: ringsDevices },
        timedDialplans('route.timedDialplans'),
        { field: 'callRecordingAllowed', disabled: () => true },
        'pcapDumpEnabled',
        'route.test',
      ],
    },
  ],
  customValidatorByFieldName: {
    ...timeValidators('route.timedDialplans'),
    ...timeValidators('route.timedRedirects'),
    'route.name': needsName,
    'route.personId': needsPerson,
  },
  copied: {
    ...Object.fromEntries(Object.keys(noRedirects).map((name) => [`route.${name}`, true])),
    'route.internalNumber': false,
    'route.plaintextDestinations': false,
  },
  actions: routeActions,
});
