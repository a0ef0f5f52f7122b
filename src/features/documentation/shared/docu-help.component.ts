import { Component, inject, input } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { openDocumentation } from '../contract/documentation-app';

/** A small question mark beside a heading or a label, which opens the handbook at the right place. */
@Component({
  selector: 'docu-help',
  imports: [TooltipDirective, TranslatePipe],
  template: `
    <button
      class="btn btn-quiet btn-s btn-icon btn-round"
      type="button"
      [attr.aria-label]="'documentation.help' | translate"
      [text-tooltip]="'documentation.help' | translate"
      (click)="$event.stopPropagation(); getHelp()"
    >
      <i class="icon icon-help" aria-hidden="true"></i>
    </button>
  `,
  styles: ':host { display: inline-block; vertical-align: middle; }',
})
export class DocuHelpComponent {
  readonly file = input<string>();
  readonly chapter = input<string>();

  private readonly app = inject(AppRef);

  async getHelp(): Promise<void> {
    const opened = await openDocumentation(this.app.layoutManager, this.file(), this.chapter());
    opened?.backToTarget.set(this.app);
  }
}
