import { Directive, ElementRef, effect, inject, input } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { DocumentationService } from '../contract/documentation-service';
import type { MarkdownNode } from '../contract/markdown';

/** Tells where a part of a topic stands, so that search results lead there. */
@Directive({ selector: '[docu-node]' })
export class DocuNodeDirective {
  readonly node = input.required<MarkdownNode>({ alias: 'docu-node' });

  constructor() {
    const service = inject(DocumentationService);
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const viewer = inject(AppRef).elementRef.nativeElement;
    effect(() => service.registerNode(this.node(), viewer, element));
  }
}
