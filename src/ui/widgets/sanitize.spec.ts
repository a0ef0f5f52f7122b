import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import { SanitizePipe } from './sanitize';

@Component({
  selector: 'test-title',
  imports: [SanitizePipe],
  template: `<p [innerHTML]="title() | sanitize: 'html'"></p>`,
})
class TitleComponent {
  readonly title = input.required<string>();
}

it('keeps the marks of a search and drops what could run', () => {
  const fixture = TestBed.createComponent(TitleComponent);
  fixture.componentRef.setInput('title', 'How to <mark>call</mark><img src="x" onerror="alert(1)">');
  fixture.detectChanges();
  const { innerHTML } = fixture.nativeElement.querySelector('p');
  expect(innerHTML).toBe('How to <mark>call</mark><img src="x">');
});

it.each([
  ['HTML', '', 'Invalid safe type specified: HTML'],
  ['script', 'alert(1)', 'Invalid safe type specified: script'],
  ['resourceUrl', 'javascript:alert(1)', 'Only pages can be shown in a frame'],
])('refuses the kind %s for "%s"', (kind, value, message) => {
  const pipe = TestBed.runInInjectionContext(() => new SanitizePipe());
  expect(() => pipe.transform(value, kind)).toThrow(message);
});
