import { Directive, ElementRef, inject, input, model } from '@angular/core';

const steps: Readonly<Record<string, (at: number, count: number) => number>> = {
  ArrowRight: (at, count) => (at + 1) % count,
  ArrowLeft: (at, count) => (at - 1 + count) % count,
  Home: () => 0,
  End: (_, count) => count - 1,
};

/** A row of tabs, of which one is selected: `<div class="tabs" [(ui-tabs)]="tab">`. */
@Directive({ selector: '[ui-tabs]', host: { role: 'tablist', '(keydown)': 'move($event)' } })
export class TabsDirective<T extends string = string> {
  readonly selected = model.required<T>({ alias: 'ui-tabs' });

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected move(event: KeyboardEvent): void {
    const tabs = [...this.element.querySelectorAll<HTMLElement>('[role=tab]')];
    const at = tabs.indexOf(event.target as HTMLElement);
    const step = steps[event.key];
    if (!step || at < 0) return;
    event.preventDefault();
    const next = tabs[step(at, tabs.length)];
    next?.focus();
    next?.click();
  }
}

/** One of them: `<button class="tab" ui-tab="calls">`; the view it shows carries its name as `ui-tab-panel`. */
@Directive({
  selector: '[ui-tab]',
  host: {
    role: 'tab',
    type: 'button',
    '[id]': `'tab-' + name()`,
    '[attr.aria-selected]': 'selected',
    '[attr.aria-controls]': `selected ? 'panel-' + name() : null`,
    '[tabIndex]': 'selected ? 0 : -1',
    '(click)': 'tabs.selected.set(name())',
  },
})
export class TabDirective {
  readonly name = input.required<string>({ alias: 'ui-tab' });

  protected readonly tabs = inject(TabsDirective);
  protected get selected(): boolean {
    return this.tabs.selected() === this.name();
  }
}

/** Without a name it is no panel: a view that has no tabs at the moment. */
@Directive({
  selector: '[ui-tab-panel]',
  host: {
    '[attr.role]': `name() ? 'tabpanel' : null`,
    '[attr.id]': `name() ? 'panel-' + name() : null`,
    '[attr.aria-labelledby]': `name() ? 'tab-' + name() : null`,
  },
})
export class TabPanelDirective {
  readonly name = input.required<string>({ alias: 'ui-tab-panel' });
}
