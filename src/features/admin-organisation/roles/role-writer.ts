import { RoleDetailsClientService } from '#api/clients/organisation';
import { DaoUpdateFieldHint, DaoUpdateRequest, type DaoUpdateResponse } from '#api/messages/data-access';
import { Role, RoleDetails } from '#api/messages/roles';
import { changesBy } from './role-rights';

const choices = 'rightToApplyByGroup';

/** Several roles keep the rights that nobody has chosen about, so what goes and what comes are a request each. */
export class RoleWriter extends RoleDetailsClientService {
  override async update(request: DaoUpdateRequest): Promise<DaoUpdateResponse> {
    const updateFields = request.updateFields ?? [];
    if (!updateFields.includes(choices)) return super.update(request);
    const { rightsGroups, rightToApplyByGroup, role } = request.updateData as RoleDetails;
    const groups = (rightsGroups ?? []).filter((group) => group !== undefined);
    const { given, taken } = changesBy(groups, rightToApplyByGroup ?? new Map());

    const send = (rights: string[], hint: Partial<DaoUpdateFieldHint>) =>
      super.update(
        DaoUpdateRequest.of({
          ...request,
          updateData: RoleDetails.of({ role: Role.of({ ...role, rights }) }),
          updateFields: [...updateFields.filter((name) => name !== choices), 'role.rights'],
          fieldHints: new Map([['role.rights', DaoUpdateFieldHint.of(hint)]]),
        }),
      );
    const answer = taken.length ? await send(taken, { removeFromCollection: true }) : undefined;
    return answer && (!answer.success || !given.length) ? answer : send(given, { extendCollection: true });
  }
}
