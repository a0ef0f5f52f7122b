import type { Observable } from 'rxjs';
import type { Data, EntityId } from '#api/contract/messages';
import type { EntityDisplay } from '#api/messages/data-access';
import type { Remover } from '#foundation/contract/events';

/**
 * How whatever the server stores is shown by name, as far as any answer has told it; nothing is asked for. People and
 * companies are also found as "Contact".
 */
export abstract class EntityDisplayService {
  abstract get(type: string, id: EntityId | undefined): Data<EntityDisplay> | undefined;
  /** The style class of an icon. */
  abstract getCssIcon(type: string, id: EntityId | undefined, initial?: string): string | undefined;
  /** Enters what was made here, such as an uploaded document; what answers bring along is known before they arrive. */
  abstract update(displays: readonly Data<EntityDisplay>[] | undefined): void;

  abstract onUpdateById(type: string, id: EntityId, handler: (display: Data<EntityDisplay>) => void): Remover;
  abstract onUpdateByType(type: string, handler: (display: Data<EntityDisplay>) => void): Remover;
  /** Begins with what is known. */
  abstract observeById(type: string, id: EntityId): Observable<Data<EntityDisplay>>;
}
