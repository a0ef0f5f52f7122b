import { TestBed } from '@angular/core/testing';
import { expect, it, vi } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { type DaoQueryRequest, DaoQueryResponse } from '#api/contract/entities';
import { LoginService } from '#api/contract/login';
import type { Query } from '#api/messages/envelope';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { RightsService } from '#ui/frame/contract/rights';
import { ConditionLookupComponent } from './condition-lookup.component';
import type { LookupKind } from './condition-sources';

const [ownCompany, otherCompany] = [1, 31];

it.each<[LookupKind, boolean, object | undefined, object]>([
  ['Route', true, undefined, { companyId: otherCompany }],
  ['Person', true, { companyIds: undefined }, { companyIds: [otherCompany] }],
  ['Person', false, { companyIds: [ownCompany] }, { companyIds: [ownCompany] }],
])(
  'offers a %s of the chosen company to whoever may see others: %s',
  async (kind, mayLeave, before, after) => {
    const asked: unknown[] = [];
    const api = {
      simplePromiseSingleResponse: async (_: unknown, { content }: Query) => {
        asked.push((content as DaoQueryRequest).request);
        return new DaoQueryResponse();
      },
    };
    const texts = { getTranslation: (key: string) => key, onLanguageChange: new DataEventDispatcher('en') };
    TestBed.configureTestingModule({
      providers: [
        { provide: ApiClientService, useValue: api },
        { provide: EntityDisplayService, useValue: { get: () => undefined } },
        { provide: LoginService, useValue: { user: { value: { userCompanyId: ownCompany } } } },
        { provide: RightsService, useValue: { hasRight: () => mayLeave } },
        { provide: TranslateService, useValue: texts },
      ],
    });
    const lookup = TestBed.createComponent(ConditionLookupComponent);
    lookup.componentRef.setInput('label', 'generic.list');
    lookup.componentRef.setInput('kind', kind);
    await vi.waitFor(() => expect(asked).toHaveLength(1));
    lookup.componentRef.setInput('companyId', otherCompany);
    await vi.waitFor(() => expect(asked).toHaveLength(2));
    const expected = (request: object | undefined) => request && expect.objectContaining(request);
    expect(asked).toEqual([expected(before), expected(after)]);
  },
);
