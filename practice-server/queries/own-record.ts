/*
 * Stands in front of the general handler for user updates and stores three narrow changes itself:
 * own settings, the demand for a second factor, and the own picture. Each is recognised by its
 * list of fields; a request that fits none goes on unchanged.
 */
import { Person } from '#api/messages/contacts';
import { DaoUpdateRequest, DaoUpdateResponse } from '#api/messages/data-access';
import { UserResponse } from '#api/messages/user-administration';
import { Settings, User } from '#api/messages/users';
import { readValue, writeValue } from '../entities/values';
import type { Server } from '../server';
import { type Handler, requireLogin } from './exchange';

/** Everybody may change the own settings and the own picture, also without a right to change users. */
export function ownRecord({ company }: Pick<Server, 'company'>, others: Handler): Handler {
  return (content, exchange) => {
    const { role, user: asker } = requireLogin(exchange.asker).account;
    const { userId = 0, userPersonId } = asker;
    if (!(content instanceof DaoUpdateRequest)) return others(content, exchange);
    const { updateFields: fields = [], updateData: data, ids, requestType } = content;
    // Exactly one id is needed; a request for [7, 8] is not own, even for user 7.
    const isOwn = requestType === 'Update' && ids?.length === 1 && ids[0] === userId;
    const given = data instanceof UserResponse ? data.user : data;

    // The length counts because every() is true for an empty list. A single field outside the
    // settings sends the whole request on.
    if (isOwn && given && fields.length && fields.every((path) => path.startsWith('settings.'))) {
      // Works on a copy, so the stored user stays as it is until put.
      const user = company.get('User', userId)!.deepCopy() as User;
      user.settings ??= new Settings();
      for (const path of fields) writeValue(user, path, readValue(given, path));
      company.put('User', user);
      return DaoUpdateResponse.of({ success: true, ids });
    }
    const mayRequire = isOwn || (role === 'admin' && ids?.length === 1);
    // Matches only when this is the sole field, so nothing else sent along gets lost unnoticed.
    if (mayRequire && given instanceof User && fields.join() === 'requireMultiFactorAuthentication') {
      const user = company.get('User', ids?.[0]) as User;
      const { requireMultiFactorAuthentication } = given;
      company.put('User', User.of({ ...user, requireMultiFactorAuthentication }));
      return DaoUpdateResponse.of({ success: true, ids });
    }
    if (isOwn && data instanceof UserResponse && fields.join() === 'person.personImages') {
      // The contact comes from the asker's account, not from the request.
      const person = company.get('Contact', userPersonId) as Person;
      company.put('Contact', Person.of({ ...person, personImages: data.person?.personImages }));
      return DaoUpdateResponse.of({ success: true, ids });
    }
    return others(content, exchange);
  };
}
