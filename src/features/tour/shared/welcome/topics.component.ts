import { Component, computed, inject } from '@angular/core';
import { openDocumentation } from '#features/documentation/contract/documentation-app';
import { DocumentationService } from '#features/documentation/contract/documentation-service';
import { DocuPageId } from '#features/documentation/contract/pages';
import { DocuPreviewComponent } from '#features/documentation/shared/docu-preview.component';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { TranslatePipe } from '#ui/widgets/translate';

/** What newcomers ask first. */
const files: readonly string[] = [
  DocuPageId.QUICK_START,
  DocuPageId.CALL_CONTROL,
  DocuPageId.STATUS,
  DocuPageId.TIMELINES,
  DocuPageId.AUDIO_DEVICES,
  DocuPageId.FAQ,
];

/** A few topics of the handbook. */
@Component({
  selector: 'welcome-topics',
  imports: [DocuPreviewComponent, TranslatePipe],
  template: `
    @if (topics().length) {
      <h2 class="title">{{ 'welcome.screen.docu' | translate }}</h2>
      <div class="card">
        @for (topic of topics(); track topic.file) {
          <docu-preview [entry]="topic" (openFile)="open($event)" />
        }
      </div>
    }
  `,
  styles: `
    .title { margin-bottom: var(--space-3); }
    .card { display: grid; grid-template-columns: repeat(auto-fit, minmax(min(100%, 20rem), 1fr)); padding: var(--space-1); }
  `,
})
export class WelcomeTopicsComponent {
  private readonly app = inject(AppRef);
  private readonly handbook = inject(DocumentationService);
  private readonly isReady = dataEventToSignal(this.handbook.onInitDone);

  protected readonly topics = computed(() => {
    const { entries, questions } = this.handbook;
    const known = this.isReady() ? [...entries, ...questions] : [];
    return files.flatMap((name) => known.find(({ file }) => file === name) ?? []);
  });

  protected open(file: string): void {
    void openDocumentation(this.app.layoutManager, file);
  }
}
