import { Component, computed, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { PendingInput } from '#ui/widgets/pending-input';
import { englishTexts } from '#ui/widgets/testing';
import { ChooseNamesComponent, type Named } from './choose-names.component';

const everybody: readonly Named[] = [
  { key: 1, name: 'Lena Hartmann' },
  { key: 2, name: 'Nele Petersen' },
  { key: 3, name: 'Ruth Abendroth' },
  { key: 4, name: 'Jonas Keller', isTaken: true },
];

@Component({
  imports: [ChooseNamesComponent],
  template: `<choose-names label="Who" [found]="found()" [(chosen)]="chosen" (searched)="words.set($event)" />`,
})
class InvitationComponent {
  readonly words = signal('');
  readonly answers = signal(true);
  readonly chosen = signal<readonly Named[]>([]);
  readonly found = computed(() => {
    const words = this.words();
    const names = everybody.filter(({ name }) => name.toLowerCase().includes(words));
    return this.answers() ? { words, names } : undefined;
  });
}

it.each([
  ['Enter after each, long before the server answers', 'ruth⏎nele⏎', ['Ruth', 'Nele'], ''],
  ['no Enter after the last one', 'ruth⏎lena', ['Ruth', 'Lena'], ''],
  ['a second Enter for the same one', 'ruth⏎ruth⏎', ['Ruth'], ''],
  ['a slip, which drops nobody', 'ruth⏎petersn⏎', ['Ruth'], 'petersn'],
  ['somebody who belongs to it already', 'ruth⏎jonas⏎', ['Ruth'], 'jonas'],
  ['one of several, without saying which', 'ruth⏎e', ['Ruth'], 'e'],
  ['a name that is given up', 'ruth⏎lena⎋', ['Ruth'], ''],
])('chooses whose names are typed: %s', async (_, typed, chosen, left) => {
  TestBed.configureTestingModule({ providers: [englishTexts] });
  const fixture = TestBed.createComponent(InvitationComponent);
  document.body.replaceChildren(fixture.nativeElement);
  await fixture.whenStable();
  const { componentInstance: invitation } = fixture;
  const field = screen.getByRole<HTMLInputElement>('searchbox', { name: 'Who' });
  const [last, ...others] = typed.replace('⎋', '').split('⏎').toReversed();
  invitation.answers.set(false);
  for (const value of others.toReversed()) {
    fireEvent.input(field, { target: { value } });
    fireEvent.keyDown(field, { key: 'Enter' });
    await fixture.whenStable();
  }
  if (last) fireEvent.input(field, { target: { value: last } });
  if (typed.endsWith('⎋')) fireEvent.keyDown(field, { key: 'Escape' });
  const invited = TestBed.inject(PendingInput).settled();
  invitation.answers.set(true);
  await fixture.whenStable();
  expect(await invited).toBe(!left);
  expect(invitation.chosen().map(({ name }) => name.split(' ')[0])).toEqual(chosen);
  expect([field.value, field.getAttribute('aria-invalid')]).toEqual([left, left ? 'true' : null]);
});
