import { NgTemplateOutlet } from '@angular/common';
import { Component, input, output } from '@angular/core';
import type { Nodes } from 'mdast';
import { DocuCustomComponent } from '../examples/docu-custom.component';
import { escapeRegex } from '../markdown/text';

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

  protected follow(event: Event, url: string): void {
    event.stopPropagation();
    event.preventDefault();
    this.navigate.emit({ url, event });
  }
}
