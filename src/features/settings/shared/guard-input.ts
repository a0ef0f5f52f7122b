import { afterNextRender, DestroyRef, ElementRef, effect, Injector, inject } from '@angular/core';
import { FormStateDirective, FormTabDirective } from '#ui/forms/fields/form-state.directive';
import { SECTION_ID } from './setting.component';
import { type UnsavedInput, UnsavedSettings } from './unsaved-settings';

/** Without a name, it has that of its section. */
type GuardedInput = Omit<UnsavedInput, 'name' | 'show'> & { readonly name?: string };

const scrollTo = (element: HTMLElement) =>
  (element.querySelector('[aria-invalid=true]') ?? element).scrollIntoView({ block: 'center' });

/**
 * For what is saved by a button: the page says so for as long as it waits, and neither goes by the way, nor does the form
 * of somebody else whose settings these are. Answers what the page knows of it. Runs where `inject` works.
 */
export function guardInput(input: GuardedInput): UnsavedInput {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const injector = inject(Injector);
  const section = inject(SECTION_ID, { optional: true });
  const guarded: UnsavedInput = {
    name: `settings.section.${section}`,
    show: () => afterNextRender({ read: () => scrollTo(element) }, { injector }),
    ...input,
  };
  inject(DestroyRef).onDestroy(inject(UnsavedSettings).add(guarded));
  const form = inject(FormStateDirective, { optional: true });
  const tab = inject(FormTabDirective, { optional: true });
  if (form) {
    const { isUnsaved } = input;
    effect((onCleanup) => onCleanup(form.state().addDraft({ tab: tab?.name() ?? '', isUnsaved })));
  }
  return guarded;
}
