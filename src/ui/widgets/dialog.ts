import { DIALOG_DATA, Dialog, DialogRef } from '@angular/cdk/dialog';
import { Component, Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';

/** Asked only when something could be lost; whatever can be undone gets a notification with "undo" instead. */
export interface Question {
  readonly title: string;
  /** What is to be lost, in its own words. */
  readonly about?: string;
  readonly text: string;
  /** Names the action, such as "Hang up and log out". */
  readonly confirm: string;
  readonly cancel: string;
  readonly tone?: 'danger';
}

@Component({
  selector: 'ui-question',
  host: { class: 'dialog' },
  template: `
    <h2 class="title" id="question-title">{{ question.title }}</h2>
    @if (question.about) { <p class="quote" id="question-about">{{ question.about }}</p> }
    <p class="muted" id="question-text">{{ question.text }}</p>
    <div class="dialog-actions">
      <button class="btn" type="button" (click)="dialog.close(false)">{{ question.cancel }}</button>
      <button
        type="button"
        [class]="'btn btn-solid' + (question.tone ? ' tone-' + question.tone : '')"
        (click)="dialog.close(true)"
      >
        {{ question.confirm }}
      </button>
    </div>
  `,
  styles: '.quote { white-space: pre-line; }',
})
class QuestionComponent {
  protected readonly question = inject<Question>(DIALOG_DATA);
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
}

@Injectable({ providedIn: 'root' })
export class DialogService {
  private readonly dialogs = inject(Dialog);

  /** False as well when the user closes the dialog without an answer. */
  async ask(question: Question): Promise<boolean> {
    const dialog = this.dialogs.open<boolean>(QuestionComponent, {
      data: question,
      role: 'alertdialog',
      ariaLabelledBy: 'question-title',
      ariaDescribedBy: 'question-about question-text',
      backdropClass: 'dialog-backdrop',
      // The way back of a phone may have led to the question; it also closes it, by its key.
      closeOnNavigation: false,
    });
    return (await firstValueFrom(dialog.closed, { defaultValue: false })) === true;
  }
}
