import { Directive, ElementRef, effect, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { DocumentationService } from '../contract/documentation-service';

/** A title or description; words that the glossary explains do so when they are pointed at. */
@Directive({ selector: '[glossary-html]' })
export class GlossaryHtmlDirective {
  readonly html = input('', { alias: 'glossary-html' });

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const sanitizer = inject(DomSanitizer);
    const service = inject(DocumentationService);
    effect(() => {
      element.innerHTML = sanitizer.sanitize(SecurityContext.HTML, this.html()) ?? '';
      for (const mark of element.querySelectorAll<HTMLElement>('.highlighted-glossary-term')) {
        const word = mark.textContent.toLowerCase();
        mark.style.textDecoration = 'underline dotted';
        mark.title = service.glossaries.find(({ term }) => term.toLowerCase() === word)?.description ?? '';
      }
    });
  }
}
