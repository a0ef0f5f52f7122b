/*
 * Fills in the tenant of a new object when the query finds exactly one. A computed signal tells
 * whether the form still lacks a tenant, the resource asks the server only while that is so, and
 * an effect writes the single answer into the form's content.
 */
import { Component, computed, effect, inject, resource, untracked } from '@angular/core';
import { TenantClientService } from '../../../api/clients/entities';
import { ApiClientService } from '../../../api/contract/api-client';
import { type Tenant, TenantRequest } from '../../../api/messages/contacts';
import { DaoQueryRequest } from '../../../api/messages/data-access';
import { CopyHelper } from '../../../foundation/copy';
import { FormStateDirective } from '../../forms/fields/form-state.directive';

/** Something new begins with its tenant where there is only one to choose; shows nothing itself. */
@Component({ selector: 'only-tenant', template: '' })
export class OnlyTenantComponent {
  private readonly form = inject(FormStateDirective).state;
  private readonly isMissing = computed(() => {
    const form = this.form();
    return form.mode() === 'Create' && !form.field('tenantId').disabled() && !form.base().tenantId;
  });

  constructor() {
    const service = new TenantClientService(inject(ApiClientService));
    const tenants = resource({
      // Undefined params keep the resource idle, so forms that edit something or already have a
      // tenant send no query.
      params: () => (this.isMissing() ? {} : undefined),
      loader: async () => {
        // Two results are enough to tell a single tenant from several.
        const request = DaoQueryRequest.of({ request: new TenantRequest(), maxResults: 2 });
        const { full = [] } = await service.query(request);
        return full as unknown as readonly Tenant[];
      },
    });
    effect(() => {
      // value() throws after a failed load, hence hasValue() first.
      const [only, other] = tenants.hasValue() ? tenants.value() : [];
      // The form may have changed while the query ran.
      if (!only || other || !this.isMissing()) return;
      // It is what the form begins with, no change that could be lost.
      untracked(() =>
        this.form().content.update((content) => ({
          ...content,
          objects: content.objects.map((object) =>
            Object.assign(CopyHelper.deepCopy(object), { tenantId: only.id }),
          ),
        })),
      );
    });
  }
}
