import { SecurityContext } from '@angular/core';
import type { DomSanitizer } from '@angular/platform-browser';
import type { CustomBranding } from './custom-branding';

/** Dresses the page. The file comes from a server, so nothing in it may become a program. */
export function applyBranding(branding: CustomBranding, dark: boolean, sanitizer: DomSanitizer): void {
  const css = sanitizer.sanitize(SecurityContext.STYLE, branding.css ?? '');
  styleElement().textContent = css ?? '';

  const icons = (branding.favicon ?? []).filter(({ url }) => url);
  if (!icons.length) icons.push({ url: 'assets/branding/favicon.svg' });
  for (const old of document.querySelectorAll('link[rel=icon]')) old.remove();
  for (const { url, urlDarkMode, size } of icons) {
    const link = document.createElement('link');
    link.rel = 'icon';
    link.href = sanitizer.sanitize(SecurityContext.URL, (dark && urlDarkMode) || url) ?? '';
    if (size) link.setAttribute('sizes', size);
    document.head.append(link);
  }
}

function styleElement(): HTMLElement {
  const present = document.getElementById('customBrandingCss');
  if (present) return present;
  const element = document.createElement('style');
  element.id = 'customBrandingCss';
  document.head.append(element);
  return element;
}
