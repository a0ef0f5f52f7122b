import { Component, computed, effect, inject, signal } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { documentationApp } from '../contract/documentation-app';
import type { DocumentationReader } from './reader';
import { DocumentationTocComponent } from './toc.component';

/** The chapters of whatever the handbook shows, beside it and in sight while one reads. */
@Component({
  selector: 'documentation-toc-app',
  imports: [DocumentationTocComponent, TranslatePipe],
  template: `
    @if (reader()?.toc()?.length) {
      <documentation-toc [toc]="reader()!.toc()" [selected]="reader()!.selectedChapter()" (chapterOnClick)="reader()!.scrollToChapter($event)" />
    } @else {
      <p class="empty muted">{{ 'documentation.toc.empty' | translate }}</p>
    }
  `,
  styles: ':host { display: block; padding: var(--space-2); }',
})
export class TocAppComponent {
  private readonly app = inject(AppRef);
  private readonly handbook = computed(() =>
    this.app.layoutManager.getAppRefsByType(documentationApp).find(({ inlineApp }) => !inlineApp),
  );
  protected readonly reader = signal<DocumentationReader | undefined>(undefined);

  constructor() {
    this.app.setTitle('documentation.toc', undefined, 'icon-chapters');
    effect(() => {
      const handbook = this.handbook();
      this.reader.set(undefined);
      handbook?.onAfterInitialized(() => this.reader.set(handbook.instance.reader));
    });
  }
}
