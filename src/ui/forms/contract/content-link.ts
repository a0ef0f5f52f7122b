import { InjectionToken, type Type } from '@angular/core';
import type { StringContentType } from '#api/messages/custom-fields';

const linkTypes = ['Url', 'Tel', 'Fax', 'Jid', 'Email'] as const satisfies readonly StringContentType[];
export type LinkType = (typeof linkTypes)[number];

export const linkTypeOf = (type: StringContentType | undefined): LinkType | undefined =>
  linkTypes.find((known) => known === type);

/** Shows a text of such a type so that it can be used at once; it has the inputs `type` and `value`. */
export const ContentLink = new InjectionToken<Type<unknown>>('ContentLink');
