import { inject, Pipe, type PipeTransform, SecurityContext } from '@angular/core';
import { DomSanitizer, type SafeValue } from '@angular/platform-browser';

type Clean = (sanitizer: DomSanitizer, value: string) => SafeValue;

/** Scripts are missing on purpose: no text may become a program. */
const kinds: Readonly<Record<string, Clean>> = {
  html: (sanitizer, value) =>
    sanitizer.bypassSecurityTrustHtml(sanitizer.sanitize(SecurityContext.HTML, value) ?? ''),
  style: (sanitizer, value) =>
    sanitizer.bypassSecurityTrustStyle(sanitizer.sanitize(SecurityContext.STYLE, value) ?? ''),
  url: (sanitizer, value) =>
    sanitizer.bypassSecurityTrustUrl(sanitizer.sanitize(SecurityContext.URL, value) ?? ''),
  resourceUrl: (sanitizer, value) => {
    const { href, protocol } = new URL(value, document.baseURI);
    if (!/^https?:$/.test(protocol)) throw new Error('Only pages can be shown in a frame');
    return sanitizer.bypassSecurityTrustResourceUrl(href);
  },
};

/** For content that the view would refuse or change; what could run is taken out before. */
@Pipe({ name: 'sanitize' })
export class SanitizePipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(value: string, kind: string): SafeValue {
    const clean = Object.hasOwn(kinds, kind) && kinds[kind];
    if (!clean) throw new Error(`Invalid safe type specified: ${kind}`);
    return clean(this.sanitizer, value);
  }
}
