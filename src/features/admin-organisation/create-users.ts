import { inject } from '@angular/core';
import { ContactClientService } from '#api/clients/entities';
import { PersonCreateUserRequest } from '#api/messages/contact-requests';
import { type Contact, Person } from '#api/messages/contacts';
import { Group } from '#api/messages/organisation';
import { Role } from '#api/messages/roles';
import type { EntityAction } from '#ui/forms/contract/entity-screen';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { RightsService } from '#ui/frame/contract/rights';

const { BooleanNotNull, LookupNotNull, Set: SetOf, SetNotNull } = FieldTypes;

/** Gives people a login. */
export const createUsers: EntityAction<Contact> = {
  labelKey: 'app.contact.details.create-user.multiselect',
  iconCssClass: 'icon-key',
  visible: (form) =>
    inject(RightsService).hasRight(form.multiselect() ? 'Administrator' : 'CreateUsers') &&
    form.objects().every((contact) => contact instanceof Person && !contact.usersIds?.length),
  fields: [
    { name: 'roleIds', labelKey: 'generic.roles', type: SetNotNull(LookupNotNull(Role)) },
    { name: 'groupIds', labelKey: 'generic.groups', type: SetOf(LookupNotNull(Group)) },
    { name: 'emailAsLogin', labelKey: 'contact.emailAsLogin', type: BooleanNotNull },
  ],
  async run(api, ids, _, chosen) {
    const request = PersonCreateUserRequest.of({ personIds: ids.map(Number), ...chosen });
    const { rejectionReasonByPersonId } = await new ContactClientService(api).createUsers(request);
    return [...(rejectionReasonByPersonId ?? [])].map(([id, reason]) => ({
      id,
      messageKey: reason || 'generic.error.unspecified',
    }));
  },
};
