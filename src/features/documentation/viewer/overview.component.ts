import { Component, computed, inject, input, signal } from '@angular/core';
import { TourService } from '#features/tour/contract/tour';
import { AppRef } from '#ui/frame/contract/layout';
import { TranslatePipe } from '#ui/widgets/translate';
import { DocumentationService, type FaqItem } from '../contract/documentation-service';
import { DocuPreviewComponent } from '../shared/docu-preview.component';
import { QuestionsComponent } from './questions.component';
import type { DocumentationReader } from './reader';

/** All topics, and the questions that many ask. */
@Component({
  selector: 'docu-overview',
  imports: [DocuPreviewComponent, QuestionsComponent, TranslatePipe],
  template: `
    <header>
      <h1 class="display">{{ 'documentation.title' | translate }}</h1>
      <p class="muted">{{ 'documentation.intro' | translate }}</p>
    </header>
    @if (tour && !app.viewPortInfo().small) {
      <div class="banner tone-accent">
        <i class="icon icon-next" aria-hidden="true"></i>
        <span class="grow">{{ 'documentation.tour' | translate }}</span>
        <button class="btn" type="button" (click)="tour.start()">{{ 'tour.info.open' | translate }}</button>
      </div>
    }
    @for (group of groups(); track group.heading) {
      <section>
        <h2 class="heading">{{ group.heading }}</h2>
        <div class="topics">
          @for (entry of group.entries; track entry.file) {
            <docu-preview [entry]="entry" (openFile)="reader().open($event)" />
          }
        </div>
      </section>
    }
    @if (questions().length) {
      <section class="questions">
        <h2 class="heading">{{ 'documentation.faq' | translate }}</h2>
        <docu-questions [questions]="questions()" (openFile)="reader().open($event)" />
      </section>
    }
  `,
  styles: `
    :host { display: block; max-width: 68rem; margin-inline: auto; }
    header { margin-bottom: var(--space-5); }
    .banner { margin-bottom: var(--space-4); }
    .topics { display: grid; grid-template-columns: repeat(auto-fill, minmax(18rem, 1fr)); gap: var(--space-2); }
    section { margin-top: var(--space-6); }
    .questions { max-width: var(--page); }
  `,
})
export class OverviewComponent {
  readonly reader = input.required<DocumentationReader>();

  protected readonly app = inject(AppRef);
  protected readonly tour = inject(TourService, { optional: true });
  private readonly service = inject(DocumentationService);
  /** What the user may read can change meanwhile, which makes the reader ready anew. */
  protected readonly groups = computed(() => {
    const groups = Map.groupBy(
      this.reader().isReady() ? this.service.entries : [],
      ({ heading = '' }) => heading,
    );
    return [...groups].map(([heading, entries]) => ({ heading, entries }));
  });
  protected readonly questions = signal<readonly FaqItem[]>([]);

  constructor() {
    const files = this.service.questions.map(({ file }) => this.service.frontmatterFaq(file));
    void Promise.all(files).then((found) => this.questions.set(found.flat()));
  }
}
