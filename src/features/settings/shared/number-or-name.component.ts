import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { dialoutNumberOf } from '#features/people/shared/dialout-number';
import { afterPause } from '#features/people/shared/search-as-typed';
import { PhonenumberHelper } from '#foundation/contract/phone-numbers';
import { latestOf } from '#ui/frame/contract/signals';
import { PendingInput } from '#ui/widgets/pending-input';
import { TranslatePipe } from '#ui/widgets/translate';

const mostPeople = 8;
let count = 0;

/** A number to call; a name finds the numbers of colleagues, and is none itself. */
@Component({
  selector: 'number-or-name',
  imports: [TranslatePipe],
  template: `
    <input
      #field
      class="input"
      type="tel"
      autocomplete="off"
      [attr.list]="people().length ? listId : null"
      [disabled]="disabled()"
      [attr.id]="fieldId()"
      [attr.aria-label]="label()"
      [attr.aria-invalid]="isRefused() || invalid() || null"
      [placeholder]="'profile.target.number' | translate"
      [value]="name() ?? shownIn(field)"
      (input)="write(field.value)"
      (blur)="isRefused.set(!!name())"
    />
    <datalist [id]="listId">
      @for (person of people(); track person.number) { <option [value]="person.number">{{ person.name }}</option> }
    </datalist>
    @if (isRefused()) { <small class="problem" role="alert">{{ 'settings.noNumber' | translate: name() }}</small> }
  `,
  styles: `
    :host { display: grid; gap: var(--space-1); }
    .input { width: 100%; min-width: 0; }
    .problem { color: var(--danger); white-space: normal; }
  `,
})
export class NumberOrNameComponent {
  /** For a `<label>` outside; without one, say it in `label`. */
  readonly fieldId = input<string>();
  readonly label = input<string>();
  readonly invalid = input(false);
  readonly number = input('');
  readonly disabled = input(false);
  readonly numberChange = output<string>();

  protected readonly listId = `number-or-name-${count++}`;
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /** What is typed and can't be dialled. */
  readonly name = signal<string | undefined>(undefined);
  protected readonly isRefused = signal(false);

  private readonly presences = inject(PresenceService);
  private readonly searched = afterPause(() => this.name()?.trim() ?? '');
  private readonly found = latestOf(() => {
    const searchTerm = this.searched();
    const search = { searchTerm, withPhoneNumberOnly: true, maxResults: mostPeople };
    return searchTerm ? this.presences.observePresenceList(0, search) : undefined;
  });
  protected readonly people = computed(() =>
    (this.found()?.presences ?? []).flatMap((person) => {
      const number = dialoutNumberOf(person);
      return number ? { number, name: person.displayName } : [];
    }),
  );

  private readonly pending = inject(PendingInput);
  private accept: (() => void) | undefined;

  constructor() {
    // Nobody can mend what is there while all redirections are to be removed.
    effect(() => {
      if (this.disabled()) this.giveUp();
    });
    inject(DestroyRef).onDestroy(() => this.giveUp());
  }

  /** The blank that was just typed is not part of the number yet, and must not go before the next digit comes. */
  protected shownIn(field: HTMLInputElement): string {
    return field.value.trim() === this.number() ? field.value : this.number();
  }

  protected write(text: string): void {
    if (!text.trim() || PhonenumberHelper.isValidPhoneNumber(text)) {
      this.giveUp();
      this.numberChange.emit(PhonenumberHelper.readNumber(text));
      return;
    }
    this.name.set(text);
    this.isRefused.set(false);
    this.accept ??= this.pending.refuse(
      () => this.giveUp(),
      () => {
        this.field().nativeElement.focus();
        this.isRefused.set(true);
      },
    );
  }

  /** The field shows again what holds. */
  giveUp(): void {
    this.name.set(undefined);
    this.isRefused.set(false);
    this.accept?.();
    this.accept = undefined;
  }
}
