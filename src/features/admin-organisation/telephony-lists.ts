import { inject } from '@angular/core';
import { telephonyApps } from '#features/admin-telephony/contract/apps';
import type { AnyEntity, FormGroup } from '#ui/forms/contract/entity-screen';
import type { FormState } from '#ui/forms/contract/form-state';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';

type Telephony = 'Route' | 'Device' | 'AutoconfigDevice';

/** The lines and devices that belong to whatever a form shows, where the server has them. */
export const telephonyLists = (
  filters: Readonly<Record<Telephony, (entity: AnyEntity) => object>>,
  { visible = () => true, tabKey }: { visible?: (form: FormState) => boolean; tabKey?: string } = {},
): readonly FormGroup<AnyEntity, never>[] =>
  Object.entries(filters).flatMap(([entityName, filter]) =>
    telephonyApps
      .filter((app) => app.entityName === entityName)
      .map((list) => ({
        tabKey,
        visible: (form) => form.showsOne() && visible(form) && inject(AccessCheckerService).isEnabled(list),
        // Lines and accounts need more than their owner, phones don't.
        fields: [{ list, filter, hideCreate: entityName !== 'AutoconfigDevice', pageSize: 5 }],
      })),
  );
