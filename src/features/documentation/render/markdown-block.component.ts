import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, forwardRef, inject, input, output } from '@angular/core';
import type { RootContent } from 'mdast';
import { getLogger } from '#foundation/contract/logging';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { DocumentationService } from '../contract/documentation-service';
import type { MarkdownTree } from '../contract/markdown';
import { DocuCustomComponent } from '../examples/docu-custom.component';
import { namedConditions } from './conditions';
import { DocuNodeDirective } from './docu-node';
import { DocuHeadingComponent } from './heading.component';
import { MarkdownInlineComponent, type MarkdownNavigateEvent } from './markdown-inline.component';

const log = getLogger('MarkdownBlockComponent');

/** A topic, or a part of one, with headings, lists, tables, and blocks that not everybody sees. */
@Component({
  selector: 'md-block, article[md-block]',
  imports: [
    ClipboardButtonComponent,
    DocuCustomComponent,
    DocuHeadingComponent,
    DocuNodeDirective,
    MarkdownInlineComponent,
    NgTemplateOutlet,
    forwardRef(() => MarkdownBlockComponent),
  ],
  templateUrl: './markdown-block.component.html',
  styleUrl: './markdown-block.component.css',
})
export class MarkdownBlockComponent {
  readonly markdownTree = input<MarkdownTree>();
  /** In place of a whole topic. */
  readonly markdownRoot = input<{ readonly children: readonly object[] }>();
  readonly searchTerm = input<string>();
  /** The topic's file; without it, headings have no links of their own. */
  readonly selectedFile = input<string>();
  readonly isNested = input(false);

  readonly navigate = output<MarkdownNavigateEvent>();

  private readonly service = inject(DocumentationService);
  protected readonly isAllowed = namedConditions();

  protected readonly nodes = computed(
    () => (this.markdownTree()?.tops ?? this.markdownRoot()?.children ?? []) as readonly RootContent[],
  );

  protected hasRights(names: unknown): boolean {
    return this.service.hasRights(names);
  }

  protected pos(node: RootContent): number | undefined {
    return node.position?.start.line;
  }

  protected copyFailed(error: unknown): void {
    log.reason('Copy an example', error, { logErrorAsWarn: true })();
  }
}
