import { Component, computed, effect, inject, resource, untracked } from '@angular/core';
import { RouteRowClientService } from '#api/clients/entities';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryRequest } from '#api/messages/data-access';
import { RouteRequest, RouteRow } from '#api/messages/route-administration';
import { CollectionEditComponent } from '#ui/forms/fields/collection-edit.component';
import { FormFieldBase } from '#ui/forms/fields/form-field';

/** For which lines a new phone rings: at first for those of the person it is for. */
@Component({
  selector: 'phone-lines',
  imports: [CollectionEditComponent],
  template: `
    <collection-edit
      [field]="field()"
      [labelKey]="labelKey()"
      [labelDescriptionKey]="labelDescriptionKey()"
    />
  `,
})
export class PhoneLinesComponent extends FormFieldBase<readonly number[]> {
  private readonly service = new RouteRowClientService(inject(ApiClientService));
  private readonly personId = computed(() => this.form?.state().value<number>('autoconfigDevice.personId'));
  private readonly ownLines = resource({
    params: () => this.personId() || undefined,
    loader: async ({ params: routesByPersonId }) => {
      const request = RouteRequest.of({ mode: 'PersonRoute', routesByPersonId });
      const { full = [] } = await this.service.query(
        DaoQueryRequest.of({ request, fieldList: ['ApiList'], queryEntityDisplays: true }),
      );
      return full.flatMap((row) => (row instanceof RouteRow && row.route?.id) || []);
    },
  });

  constructor() {
    super();
    effect(() => {
      const lines = this.ownLines.hasValue() ? this.ownLines.value() : undefined;
      if (!this.personId()) untracked(() => this.reset());
      else if (lines) untracked(() => this.fill(lines));
    });
  }

  /** Whoever has not yet written anything can leave the form without a question. */
  private fill(lines: readonly number[]): void {
    const form = this.form?.state();
    const isUntouched = !form?.modified();
    this.setValue(lines);
    if (isUntouched) form?.adopt();
  }
}
