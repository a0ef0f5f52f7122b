import { type CallJournal, CallParticipant } from '#api/messages/active-calls';
import {
  CallHistoryListRequest,
  HistoryCall,
  type VoipCallFilterDirectionType,
} from '#api/messages/call-history';
import type { Content } from '#api/messages/envelope';
import type { Route } from '#api/messages/routes';
import { type VoipCall, VoipCallRowRequest } from '#api/messages/voip-calls';
import type { Entity, EntityStore } from '../entities/store';
import { createFilter, sides, viewerOf } from '../history/filter';
import { type Asker, requireLogin } from '../queries/exchange';
import { day } from './past';

const known = (id: number | undefined) => (id ? [id] : []);

/** Who took part in a recorded call. */
export function partiesOf({ callSource, remoteNumberBeautified, targets = [] }: VoipCall) {
  const { personId, companyId, deviceId, routeId, preferredDisplay } = callSource ?? {};
  return {
    sourceParticipant: CallParticipant.of({
      externalNumber: remoteNumberBeautified,
      displayName: preferredDisplay,
      displayPersonId: personId,
      displayCompanyId: companyId,
      routeId,
      personIds: known(personId),
      companyIds: known(companyId),
      deviceIds: known(deviceId),
    }),
    targetParticipants: targets.map((target) =>
      CallParticipant.of({
        internalNumber: target.dialedNumber,
        displayName: target.resolvedName,
        displayPersonId: target.personId,
        displayCompanyId: target.companyId,
        routeId: target.routeId,
        personIds: known(target.personId),
        activePersonIds: target.acktime ? known(target.personId) : [],
        companyIds: known(target.companyId),
        deviceIds: target.targetDevices?.map(({ deviceId }) => deviceId),
      }),
    ),
  };
}

/** Finds what the history would, and by the place of a line and the project as well. */
export function matchesCallRecord(
  entity: Entity,
  request: Content,
  store: EntityStore,
  asker: Asker,
): boolean {
  if (!(request instanceof VoipCallRowRequest)) return true;
  const record = entity as VoipCall;
  const call = HistoryCall.of({
    ...partiesOf(record),
    startTime: record.starttime?.getTime(),
    openTime: record.ack?.getTime(),
    endTime: record.endtime?.getTime(),
  });
  const { startDate, endDate, routeId, locationId, projectCode, noProjectCode } = request;
  const sideOf = (direction: string | undefined) => direction as VoipCallFilterDirectionType | undefined;
  const filter = CallHistoryListRequest.of({
    directionType: request.personalDirectionType,
    startTimeStart: startDate,
    // The last day counts as well.
    startTimeEnd: endDate && new Date(endDate.getTime() + day - 1),
    companyId: request.companyId,
    personId: request.personId,
    agentId: request.agentId,
    groupIds: request.groupIds,
    groupsIn: sideOf(request.groupDirection),
    deviceId: request.deviceId,
    deviceIn: sideOf(request.deviceDirection),
    routeIds: known(routeId),
    routesIn: sideOf(request.routeDirection),
  });
  const { userRights = [] } = requireLogin(asker).account.user;
  const viewer = { ...viewerOf(asker), seesAll: userRights.includes('ReadCompanyVoipCalls') };
  const isThere = (participant: CallParticipant) =>
    (store.get('Route', participant.routeId) as Route | undefined)?.locationId === locationId;
  const project = (store.all('CallJournal') as CallJournal[]).find(
    ({ voipCallId }) => voipCallId === record.id,
  )?.projectCode;
  return (
    createFilter(filter, viewer)(call) &&
    (!locationId || sides(call, sideOf(request.routeDirection)).some(isThere)) &&
    (!projectCode || project === projectCode) &&
    !(noProjectCode && project)
  );
}
