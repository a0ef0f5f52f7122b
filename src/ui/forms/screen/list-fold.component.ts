import { afterNextRender, Component, computed, ElementRef, Injector, inject, input } from '@angular/core';
import { toggled } from '#foundation/contract/helpers';
import { injectSetting, type StoredSettingInfo } from '#ui/frame/contract/settings-store';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { FoldComponent } from '#ui/widgets/fold';

const foldedLists: StoredSettingInfo<readonly string[]> = {
  key: 'app.entityLists.folded',
  storeLocation: 'Local',
  defaultValue: [],
};

/** The title of a list within a form, which folds it away there and in every form that has the same one. */
@Component({
  selector: 'list-fold',
  imports: [FoldComponent],
  template: `
    <button type="button" ui-fold [open]="!folded()" (click)="toggle()"><ng-content /></button>
  `,
  styles: `
    :host { display: block; }
    button { padding: var(--space-1) 0; color: inherit; font: inherit; font-weight: var(--weight-strong); }
  `,
})
export class ListFoldComponent {
  readonly entityName = input.required<string>();
  private readonly stored = injectSetting(foldedLists);
  private readonly names = dataEventToSignal(this.stored);
  readonly folded = computed(() => this.names().includes(this.entityName()));
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected async toggle(): Promise<void> {
    const names = await this.stored.update((folded) => toggled(folded, this.entityName()));
    if (!names.includes(this.entityName()))
      afterNextRender({ read: () => this.bringIntoView() }, { injector: this.injector });
  }

  /** What is unfolded below the edge would go unnoticed. */
  private bringIntoView(): void {
    const rows = this.element.closest('header')?.nextElementSibling;
    const observer = new IntersectionObserver(([entry]) => {
      observer.disconnect();
      if (entry && entry.intersectionRatio < 0.25) rows?.scrollIntoView({ block: 'center' });
    });
    if (rows) observer.observe(rows);
  }
}
