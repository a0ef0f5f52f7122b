import { Component, computed, inject } from '@angular/core';
import {
  DocuDialPlanRowClientService,
  DocuDialplanEntryClientService,
  type DocuSampleData,
  DocuUserRowClientService,
} from '#api/clients/documentation';
import type { ApiClientService } from '#api/contract/api-client';
import type { IEntityQueryService } from '#api/contract/entities';
import { organisationApps } from '#features/admin-organisation/contract/apps';
import { telephonyApps } from '#features/admin-telephony/contract/apps';
import { TranslateService } from '#foundation/contract/texts';
import { type EntityScreen, entityApp } from '#ui/forms/contract/entity-screen';
import { InlineAppComponent } from '#ui/forms/shared/inline-app.component';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { AppRef } from '#ui/frame/contract/layout';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';
import { ExampleComponent } from './example';
import { createDocuSampleData } from './sample-entities';

interface SampleList {
  readonly entityName: string;
  readonly client: new (api: ApiClientService, samples: DocuSampleData) => IEntityQueryService;
}

const lists: Readonly<Record<string, SampleList>> = {
  'dial-plans': { entityName: 'Dialplan', client: DocuDialPlanRowClientService },
  'dial-plan-entries': { entityName: 'DialplanEntry', client: DocuDialplanEntryClientService },
  users: { entityName: 'User', client: DocuUserRowClientService },
};

/** A list of the administration with samples to learn from, or with what the reader really has. */
@Component({
  selector: 'sample-list',
  imports: [InlineAppComponent, TranslatePipe],
  template: `
    @if (name() === 'dial-plan-entries' && !rights()?.has('AccessDialplanPage')) {
      <p class="muted">{{ 'documentation.dialPlans.sample' | translate }}</p>
    }
    <inline-app [attr.inert]="isReal() ? null : ''" [appType]="app()" (onAppInitialized)="search($event)" />
  `,
  styles: 'inline-app { display: block; width: 40rem; max-width: 100%; }',
})
export class SampleListComponent extends ExampleComponent {
  private readonly samples = createDocuSampleData(inject(TranslateService));
  protected readonly rights = dataEventToSignal(inject(RightsService).onRights);
  protected readonly isReal = computed(() => 'real' in this.parameters());
  protected readonly app = computed(() => {
    const { entityName, client } = lists[this.name()]!;
    const app = [...telephonyApps, ...organisationApps].find((type) => type.entityName === entityName)!;
    if (this.isReal()) return app;
    const { samples } = this;
    class SampleService extends client {
      constructor(api: ApiClientService) {
        super(api, samples);
      }
    }
    return entityApp(entityName, async () => {
      await app.load();
      return { ...(app.screen as EntityScreen), service: SampleService };
    });
  });

  constructor() {
    super();
    inject(EntityDisplayService, { optional: true })?.update([this.samples.getEntityDisplay('company1')]);
  }

  /** The parameter chooses among the samples. */
  protected search(app: AppRef): void {
    app.searchTerm.set(this.parameters().search ?? '');
  }
}
