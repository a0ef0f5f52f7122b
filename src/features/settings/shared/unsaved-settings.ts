import { Injectable, inject, type Signal, signal, untracked } from '@angular/core';
import type { Remover } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { discardQuestion } from '#ui/forms/shared/discard-question';
import { DialogService } from '#ui/widgets/dialog';

/** What is saved by a button, where all else is stored at once. */
export interface UnsavedInput {
  /** The key of a text. */
  readonly name: string;
  readonly isUnsaved: Signal<boolean>;
  /** The server has not answered yet. */
  readonly isSaving: Signal<boolean>;
  save(): unknown;
  undo(): void;
  /** Brings it back in sight when it could not be saved. */
  show(): void;
  /** Whose settings these are, 0 for the user. */
  readonly personId?: Signal<number>;
  /** Goes with the profile, so that another one would take its place. */
  readonly isInProfile?: boolean;
}

/** Whatever is typed in the settings of this window and still waits to be saved. */
@Injectable({ providedIn: 'root' })
export class UnsavedSettings {
  private readonly inputs = signal<readonly UnsavedInput[]>([]);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);

  add(input: UnsavedInput): Remover {
    this.inputs.update((others) => [...others, input]);
    return () => this.inputs.update((all) => all.filter((other) => other !== input));
  }

  of(personId: number): readonly UnsavedInput[] {
    return this.inputs().filter((input) => (input.personId?.() ?? 0) === personId && input.isUnsaved());
  }

  /** Answers whether nothing is left; what is left can be seen then. */
  async save(inputs: readonly UnsavedInput[]): Promise<boolean> {
    for (const input of inputs) await input.save();
    const refused = inputs.find(({ isUnsaved }) => untracked(isUnsaved));
    refused?.show();
    return !refused;
  }

  /** Asks whoever chooses another profile before that costs what they have typed for this one. */
  async mayChangeProfile(personId: number): Promise<boolean> {
    const lost = untracked(() => this.of(personId)).filter(({ isInProfile }) => isInProfile);
    if (lost.length && !(await this.dialogs.ask(discardQuestion(this.texts)))) return false;
    for (const input of lost) input.undo();
    return true;
  }
}
