import { SecurityContext } from '@angular/core';
import type { DomSanitizer } from '@angular/platform-browser';
import type { CustomBranding } from './custom-branding';

/** Dresses the page. The file comes from a server, so nothing in it may become a program. */
export function applyBranding(branding: CustomBranding, dark: boolean, sanitizer: DomSanitizer): void {
  const css = sanitizer.sanitize(SecurityContext.STYLE, branding.css ?? '');
  styleElement().textContent = css ?? '';

  const icons = (branding.favicon ?? []).filter(({ url }) => url);
  if (!icons.length) icons.push({ url: 'assets/branding/favicon.svg' });
  const links = icons.map(({ url, urlDarkMode, size }) => {
    const link = document.createElement('link');
    link.rel = 'icon';
    link.href = sanitizer.sanitize(SecurityContext.URL, (dark && urlDarkMode) || url) ?? '';
    if (size) link.setAttribute('sizes', size);
    return link;
  });
  const before = document.querySelectorAll('link[rel=icon]');
  // Without any, even for a moment, a browser looks for one by itself.
  document.head.append(...links);
  for (const old of before) old.remove();
}

function styleElement(): HTMLElement {
  const present = document.getElementById('customBrandingCss');
  if (present) return present;
  const element = document.createElement('style');
  element.id = 'customBrandingCss';
  document.head.append(element);
  return element;
}
