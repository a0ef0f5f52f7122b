import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { type OptionSelectChange, OptionSelectComponent, type StatusOption } from './option-select.component';

const option = (value: string, editValue?: string): StatusOption<string> => ({
  value,
  labelKey: value,
  iconCssClass: '',
  type: 'Text',
  editValue,
});

it('tells a status together with its text, and nothing twice', async () => {
  const texts = {
    getTranslation: (key: string, args: unknown[] = []) => [key, args].flat().join(' '),
    onLanguageChange: new DataEventDispatcher('de'),
  };
  TestBed.configureTestingModule({ providers: [{ provide: TranslateService, useValue: texts }] });
  const fixture = TestBed.createComponent(OptionSelectComponent<string>);
  fixture.componentRef.setInput('options', [option('Online', 'Here'), option('Away')]);
  fixture.componentRef.setInput('value', 'Online');
  const changes: OptionSelectChange<string>[] = [];
  fixture.componentInstance.valueChange.subscribe((change) => changes.push(change));
  const prepared: OptionSelectChange<string>[] = [];
  fixture.componentInstance.textChange.subscribe((change) => prepared.push(change));
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const type = (status: string, text: string) => {
    const field = screen.getByRole<HTMLInputElement>('textbox', { name: `option-text.message ${status}` });
    field.value = text;
    field.dispatchEvent(new Event('input'));
    return field;
  };
  const write = (status: string, text: string) => type(status, text).dispatchEvent(new Event('change'));

  screen.getByRole('button', { name: 'Online' }).click();
  write('Away', 'At lunch');
  expect({ changes, prepared }).toEqual({
    changes: [],
    prepared: [{ selection: 'Away', value: 'At lunch' }],
  });
  write('Online', 'Upstairs');
  screen.getByRole('button', { name: 'Away' }).click();
  expect(changes).toEqual([
    { selection: 'Online', value: 'Upstairs' },
    { selection: 'Away', value: 'At lunch' },
  ]);

  // Its popup closes while the field still has the keyboard.
  type('Online', 'Downstairs');
  fixture.destroy();
  expect(changes.slice(2)).toEqual([{ selection: 'Online', value: 'Downstairs' }]);
});
