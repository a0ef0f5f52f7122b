import { inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import type { Data, EntityId } from '#api/contract/messages';
import type { EntityDisplay } from '#api/messages/data-access';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';

export type OutsideCompany = (id: EntityId | undefined) => Data<EntityDisplay> | undefined;

/** Where somebody from outside works. The user's own company says nothing about a colleague. */
export function injectOutsideCompany(): OutsideCompany {
  const displays = inject(EntityDisplayService);
  const { user } = inject(LoginService);
  return (id) => (id === user.value?.userCompanyId ? undefined : displays.get('Contact', id));
}
