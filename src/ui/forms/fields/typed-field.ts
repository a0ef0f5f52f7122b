import { computed, Directive, signal, type WritableSignal } from '@angular/core';
import { FormFieldBase } from './form-field';

/** A field in which people write something that may not be a value yet. Until it is, the form keeps the text. */
@Directive()
export abstract class TypedFieldBase<Value> extends FormFieldBase<Value> {
  private readonly outside = signal<string | undefined>(undefined);

  protected get typed(): WritableSignal<string | undefined> {
    return this.state()?.typed ?? this.outside;
  }

  override readonly canUndo = computed(() => {
    const state = this.state();
    const isUnfinished = state?.typed() !== undefined && this.hasErrors();
    return !!state && (state.modified() || isUnfinished) && !this.isDisabled();
  });

  override reset(): void {
    this.typed.set(undefined);
    super.reset();
  }

  /** What was picked, or is shown as the server has it, can't be taken back by the browser. */
  protected override writes(): boolean {
    return this.typed() !== undefined;
  }

  protected leave(): void {
    if (!this.hasErrors()) this.typed.set(undefined);
  }
}
