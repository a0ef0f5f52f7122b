import type { ConnectionStatusReport } from '../contract/connection';

/** Enough to tell sessions apart in a log, too little to join one. */
const printableUuid = (uuid: string | undefined) => uuid && `${uuid.slice(0, 6)}…`;

/** A status for the log, without what would let others in. */
export function printableStatus(status: ConnectionStatusReport | undefined) {
  return (
    status && {
      ...status,
      uuid: printableUuid(status.uuid),
      userRights: `${status.userRights?.length ?? 0} rights`,
      userKey: status.userKey ? '****' : '',
      lastOnlineDateTime: date(status.lastOnlineDateTime),
      lastOfflineDateTime: date(status.lastOfflineDateTime),
      lastSleepWakeDateTime: date(status.lastSleepWakeDateTime),
    }
  );
}

const date = (time = 0) => (time > 0 ? new Date(time) : undefined);
