import type { RightsService } from '../../shell/contract/rights';

/** Whether the user decides about the time after a call. */
export const mayRework = (rights: Pick<RightsService, 'hasRight'>): boolean =>
  (['StartBusyReworking', 'ExtendBusyReworking', 'StopBusyReworking'] as const).some((right) =>
    rights.hasRight(right),
  );
