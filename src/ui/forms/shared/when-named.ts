import { type Observable, race, timer } from 'rxjs';
import type { EntityId } from '#api/messages/envelope';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';

const longestWaitMs = 3000;

/** The name of what was just saved comes with its form; whoever shows the entity next needs it. */
export const whenNamed = (
  displays: Pick<EntityDisplayService, 'observeById'>,
  entityName: string,
  id: EntityId,
): Observable<unknown> => race(displays.observeById(entityName, id), timer(longestWaitMs));
