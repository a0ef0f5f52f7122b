import { inject, Pipe, type PipeTransform } from '@angular/core';
import type { UserRight } from '../../../api/messages/roles';
import { RightsService } from '../../shell/contract/rights';
import { dataEventToSignal } from '../../shell/contract/signals';

export type Rights = UserRight | readonly Rights[];

/** For what only some may see: `@if ('AccessUserPage' | hasRights)`; of several rights, all are needed. */
@Pipe({ name: 'hasRights', pure: false }) // not pure, as rights can change while somebody is logged in
export class HasRightsPipe implements PipeTransform {
  private readonly rights = dataEventToSignal(inject(RightsService).onRights);

  transform(wanted: Rights | undefined): boolean {
    if (typeof wanted === 'string') return !!this.rights()?.has(wanted);
    return !!wanted?.length && wanted.every((right) => this.transform(right));
  }
}
