import type { EntityId } from '#api/messages/envelope';
import type { AppType } from '#ui/frame/contract/layout';
import type { EntityAction } from '../contract/entity-screen';
import type { FormState } from '../contract/form-state';
import type { EntityActionComponent } from './entity-action.component';

/** An action that is about to start, with the entities that it is for. */
export interface AskedAction {
  readonly action: EntityAction;
  readonly className: string;
  readonly ids: readonly EntityId[];
  readonly form: FormState;
  /** What had been filled in before it failed. */
  readonly tried: object | undefined;
  readonly start: (values: object) => void;
}

export const entityActionApp: AppType<unknown, EntityActionComponent> = {
  name: 'EntityAction',
  load: () => import('./entity-action.component').then((file) => file.EntityActionComponent),
};
