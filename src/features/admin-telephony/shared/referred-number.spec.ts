import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { ApiClientService } from '#api/contract/api-client';
import { DaoQueryResponse } from '#api/messages/data-access';
import { VoipDomain } from '#api/messages/voip-domains';
import { FieldTypes } from '#ui/forms/contract/field-types';
import { describeFields } from '#ui/forms/contract/fields';
import { FormState } from '#ui/forms/contract/form-state';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { englishTexts } from '#ui/widgets/testing';
import { ReferredNumberComponent } from './referred-number.component';

class Domains {
  query = async () => new DaoQueryResponse();
}

const discountId = FieldTypes.LookupNull({ className: 'Discount' });
const fields = describeFields(VoipDomain, {}, { discountId });
const form = new FormState({ fields, objects: [new VoipDomain()], editAllowed: true });

@Component({
  imports: [FormStateDirective, ReferredNumberComponent],
  template: `
    <div [cform]="form"><referred-number field="discountId" label="Discount" [reference]="reference" /></div>
  `,
})
class DomainComponent {
  readonly form = form;
  readonly reference = { className: 'Discount', service: Domains, idOf: () => undefined } as never;
}

it('takes a number, alone or with its name, and says that a name alone is none', async () => {
  TestBed.configureTestingModule({
    providers: [
      englishTexts,
      { provide: ApiClientService, useValue: {} },
      { provide: EntityDisplayService, useValue: { get: () => undefined } },
    ],
  });
  form.setMode('Modify');
  const fixture = TestBed.createComponent(DomainComponent);
  document.body.append(fixture.nativeElement);
  const write = async (value: string) => {
    fireEvent.input(screen.getByLabelText('Discount'), { target: { value } });
    await fixture.whenStable();
    return [form.check(), form.value('discountId')];
  };
  await fixture.whenStable();
  expect(await write('7 Regulars')).toEqual([true, 7]);
  expect(await write('Regulars')).toEqual([false, 7]);
  screen.getByText('This is not a number.');
  expect(await write('')).toEqual([true, 0]);
});
