import { afterRenderEffect, Component, type ElementRef, input, signal, viewChildren } from '@angular/core';

const compared = ['maskImage', 'rotate', 'width', 'height', 'backgroundColor'] as const;

/** One icon by itself and at another place, and whether that place changes it. */
@Component({
  selector: 'icon-pair',
  host: { class: 'caption', '[class.differs]': '!same()' },
  template: `
    <div class="line">
      <span><i #icon [class]="'icon ' + name()" aria-hidden="true"></i></span>
      <span [class]="place()"><i #icon [class]="'icon ' + name()" aria-hidden="true"></i></span>
    </div>
    {{ name() }}: {{ same() ? 'the same' : 'differs' }}
  `,
  styles: `
    :host { --icon: 35px; }
    /* While a colour still changes, it can't be compared. */
    span { width: auto; outline: 1px solid var(--danger); transition: none; }
    :host(.differs) span { outline-color: var(--success); }
  `,
})
export class IconPairComponent {
  readonly name = input.required<string>();
  readonly place = input.required<string>();

  protected readonly same = signal(true);
  private readonly icons = viewChildren<ElementRef<HTMLElement>>('icon');

  constructor() {
    afterRenderEffect({
      read: () => {
        this.place();
        this.same.set(this.areSame());
      },
    });
  }

  private areSame(): boolean {
    const [alone, placed] = this.icons().map(({ nativeElement }) => getComputedStyle(nativeElement));
    return compared.every((property) => alone?.[property] === placed?.[property]);
  }
}
