import { TestBed } from '@angular/core/testing';
import { screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { LoginService } from '#api/contract/login';
import type { LinkType } from '#ui/forms/contract/content-link';
import { ApplicationLinkComponent } from './application-link.component';

it.each<[LinkType, string, string | undefined, string?]>([
  ['Email', 'anna@orvane.example', 'mailto:anna@orvane.example'],
  [
    'Email',
    'anna@orvane.example?bcc=eve@evil.example',
    'mailto:anna@orvane.example%3Fbcc%3Deve@evil.example',
  ],
  ['Url', 'www.orvane.example/a b', 'https://www.orvane.example/a%20b', 'www.orvane.example'],
  ['Url', 'orvane.example:8190/a', 'https://orvane.example:8190/a', 'orvane.example'],
  ['Url', 'phone.example/a?id=7', 'https://phone.example/a?id=7&download=true', 'phone.example'],
  ['Url', 'javascript:alert(1)', undefined],
  ['Fax', '+49 221 4710', undefined],
])('an %s "%s" leads to %s', (type, value, expected, shown = value) => {
  const login = { provide: LoginService, useValue: { baseUrl: 'https://phone.example/' } };
  TestBed.configureTestingModule({ providers: [login] });
  const link = TestBed.createComponent(ApplicationLinkComponent);
  link.componentRef.setInput('type', type);
  link.componentRef.setInput('value', value);
  link.detectChanges();
  document.body.replaceChildren(link.nativeElement);
  expect(link.nativeElement.textContent.trim()).toBe(shown);
  expect(screen.queryByRole('link')?.getAttribute('href') ?? undefined).toBe(expected);
});
