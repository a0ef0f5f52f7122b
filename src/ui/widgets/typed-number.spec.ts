import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { TypedNumberDirective } from './typed-number';

@Component({
  imports: [TypedNumberDirective],
  template: '<input #field type="number" [typed-number]="stored()" (input)="store(field.valueAsNumber)" />',
})
class SecondsComponent {
  readonly stored = signal(20);

  protected store(seconds: number): void {
    if (seconds > 0) this.stored.set(seconds);
  }
}

it('lets people empty the field and write in their own way, and follows what is stored elsewhere', async () => {
  const fixture = TestBed.createComponent(SecondsComponent);
  await fixture.whenStable();
  const field = fixture.nativeElement.querySelector('input') as HTMLInputElement;
  expect(field.value).toBe('20');
  const typed = ['2', '', '0', '05'];
  const shown: string[] = [];
  for (const value of typed) {
    fireEvent.input(field, { target: { value } });
    await fixture.whenStable();
    shown.push(field.value);
  }
  expect(shown).toEqual(typed);
  expect(fixture.componentInstance.stored()).toBe(5);
  fixture.componentInstance.stored.set(30);
  await fixture.whenStable();
  expect(field.value).toBe('30');
});
