import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { exchangedTexts } from '#ui/frame/contract/language';
import { TranslatePipe } from './translate';

@Component({ imports: [TranslatePipe], template: `{{ 'greeting' | translate: 'Anna' }}` })
class GreetingComponent {}

it('shows a company’s own words as soon as they are known', async () => {
  let greeting = 'Hello';
  const texts = {
    onLanguageChange: new DataEventDispatcher(),
    getTranslation: (_key: string, [name]: string[]) => `${greeting} ${name}`,
  };
  TestBed.configureTestingModule({ providers: [{ provide: TranslateService, useValue: texts }] });
  const fixture = TestBed.createComponent(GreetingComponent);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent).toBe('Hello Anna');
  greeting = 'Ahoy';
  exchangedTexts.update((count) => count + 1);
  await fixture.whenStable();
  expect(fixture.nativeElement.textContent).toBe('Ahoy Anna');
});
