import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TranslatePipe } from '#ui/widgets/translate';
import { flattenToc, type TocEntry } from './toc';

/** The chapters of a topic, as a list or, where there is little room, as a field to choose from. */
@Component({
  selector: 'documentation-toc',
  imports: [KeyListDirective, KeyListItemDirective, TranslatePipe],
  template: `
    @if (compact()) {
      <select class="input" [attr.aria-label]="'documentation.toc' | translate" (change)="choose($event)">
        @for (chapter of chapters(); track chapter.id) {
          <option [value]="chapter.id" [selected]="chapter.id === selected()?.id">{{ chapter.title }}</option>
        }
      </select>
    } @else {
      <nav ui-key-list [attr.aria-label]="'documentation.toc' | translate">
        @for (chapter of chapters(); track chapter.id) {
          <button
            class="menu-item"
            type="button"
            ui-key-item
            [attr.aria-current]="chapter.id === selected()?.id || null"
            [style.padding-inline-start.rem]="0.5 + 0.75 * (chapter.level - topLevel())"
            (click)="chapterOnClick.emit(chapter)"
          >
            <span class="cut">{{ chapter.title }}</span>
          </button>
        }
      </nav>
    }
  `,
  styles: `.menu-item { text-align: start; }`,
})
export class DocumentationTocComponent {
  readonly toc = input.required<readonly TocEntry[]>();
  readonly selected = input<TocEntry>();
  readonly compact = input(false, { transform: booleanAttribute });
  readonly chapterOnClick = output<TocEntry>();

  protected readonly chapters = computed(() => flattenToc(this.toc()).filter(({ title }) => title));

  /** Topics begin with a heading of any size. */
  protected readonly topLevel = computed(() => Math.min(...this.chapters().map(({ level }) => level)));

  protected choose(event: Event): void {
    const id = Number((event.target as HTMLSelectElement).value);
    const chapter = this.chapters().find((entry) => entry.id === id);
    if (chapter) this.chapterOnClick.emit(chapter);
  }
}
