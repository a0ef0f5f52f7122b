import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input, output } from '@angular/core';
import type { Nodes } from 'mdast';
import { LoginService } from '#api/contract/login';
import { DocuCustomComponent } from '../examples/docu-custom.component';
import { escapeRegex } from '../markdown/text';
import { isDocuUrl, parseDocuUrl } from '../viewer/links';
import { chapterLink } from './chapter-link-popup';

/** A click on a link, which the viewer follows. */
export interface MarkdownNavigateEvent {
  /** As it stands in the text. */
  readonly url: string;
  readonly event: Event;
}

/** All that stands in a line: text, emphasis, links, pictures and examples. */
@Component({
  selector: '[md-inline]',
  imports: [DocuCustomComponent, NgTemplateOutlet],
  templateUrl: './markdown-inline.component.html',
  styleUrl: './markdown-inline.component.css',
})
export class MarkdownInlineComponent {
  readonly node = input.required<Nodes>({ alias: 'md-inline' });
  readonly searchTerm = input<string | undefined>('', { alias: 'md-inline-searchTerm' });
  readonly navigate = output<MarkdownNavigateEvent>();
  private readonly login = inject(LoginService);

  protected childrenOf(node: Nodes): readonly Nodes[] {
    return 'children' in node ? node.children : [];
  }

  /** Every second piece is what was searched for. */
  protected pieces(text: string): readonly string[] {
    const term = this.searchTerm()?.trim();
    return term ? text.split(new RegExp(`(${escapeRegex(term)})`, 'i')) : [text];
  }

  /** Pictures of the handbook lie beside its texts. */
  protected pictureUrl(url: string): string {
    return /^\w+:/.test(url) ? url : `assets/documentation/${url}`;
  }

  /** For whoever opens a link on a page of its own, or copies it. */
  protected addressOf(url: string): string {
    const place = isDocuUrl(url) ? parseDocuUrl(url) : undefined;
    return place ? chapterLink(this.login.baseUrl ?? '', place.file, place.chapter) : url;
  }

  protected follow(event: MouseEvent, url: string): void {
    event.stopPropagation();
    if (event.ctrlKey || event.metaKey || event.shiftKey) return;
    event.preventDefault();
    this.navigate.emit({ url, event });
  }
}
