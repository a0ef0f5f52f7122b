import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  effect,
  Injector,
  inject,
  viewChild,
} from '@angular/core';
import { activeCallsApp } from '#features/call-screens/contract/apps';
import { EmbeddedInfo } from '#foundation/contract/client';
import { TranslateService } from '#foundation/contract/texts';
import { type AppRef, LayoutManager } from '#ui/frame/contract/layout';
import { PopupAnchorDirective } from '#ui/frame/shared/popup-anchor';
import { CountPipe } from '#ui/widgets/count';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { AreaRef } from '../../layout/areas';
import { AppLabelComponent } from '../app-label';
import { openAppsApp, sideBarsApp } from '../apps';
import { highlight } from '../highlight';
import { closeByMiddleClick, isCloseKey } from '../open-apps';
import { registerTabKeys } from './tab-keys';
import { Tabs } from './tabs';

/** The apps of the center, the way back and forward between them, and what stands beside it. */
@Component({
  selector: 'tab-bar-area',
  imports: [
    AppLabelComponent,
    CountPipe,
    KeyListDirective,
    KeyListItemDirective,
    PopupAnchorDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  providers: [Tabs],
  host: {
    class: 'tabs window-tabs',
    role: 'navigation',
    '[class.bare]': 'isBare()',
    '[attr.aria-label]': 'name',
  },
  templateUrl: './tab-bar-area.component.html',
  styleUrl: './tab-bar-area.component.css',
})
export class TabBarAreaComponent {
  protected readonly name = inject(TranslateService).getTranslation('tab-bar.opened-tabs');
  protected readonly tabs = inject(Tabs);
  protected readonly layout = inject(LayoutManager);
  /** Another page shows little more than the calls, so there is nothing to choose from. */
  protected readonly isBare = computed(
    () =>
      EmbeddedInfo.embedded && this.tabs.list().every(({ app }) => app.appType.name === activeCallsApp.name),
  );
  protected dragged: AppRef | undefined;
  private readonly backButton = viewChild.required<ElementRef<HTMLElement>>('back');
  private readonly forwardButton = viewChild.required<ElementRef<HTMLElement>>('forward');
  protected readonly closeByMiddleClick = closeByMiddleClick;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly openApps = { info: () => ({ type: openAppsApp, subId: 'open-apps' }) };
  protected readonly sideBars = { info: () => ({ type: sideBarsApp, subId: 'side-bars' }) };

  constructor() {
    registerTabKeys(this.tabs, (way) => {
      const button = way === 'navigateBackward' ? this.backButton() : this.forwardButton();
      highlight(button.nativeElement);
    });
    const injector = inject(Injector);
    const { layoutInfo } = inject(AreaRef);
    effect(() => {
      layoutInfo();
      // Its name may have become longer.
      this.layout.centerAppRef()?.titleInfo();
      this.tabs.list();
      // The tab that is selected now has yet to be drawn as such.
      afterNextRender(() => this.showSelected(), { injector });
    });
  }

  private showSelected(): void {
    this.host.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }

  protected press(event: KeyboardEvent, app: AppRef): void {
    if (!isCloseKey(event)) return;
    const tabs = [...this.host.querySelectorAll<HTMLElement>('[role=tab]')];
    const at = tabs.indexOf(event.currentTarget as HTMLElement);
    if (app.closeByUser()) (tabs[at + 1] ?? tabs[at - 1])?.focus();
  }

  /** Which the middle button does elsewhere. */
  protected keepFromScrolling(event: MouseEvent): void {
    if (event.button === 1) event.preventDefault();
  }

  protected dragOver(app: AppRef): void {
    if (this.dragged && this.dragged !== app) this.tabs.put(this.dragged, app);
  }

  protected closeAt(event: Event, app: AppRef): void {
    // A finger sees the cross of the open tab only, and the numbers of all others.
    if ((event as PointerEvent).pointerType === 'touch' && app !== this.layout.centerAppRef()) return;
    event.stopPropagation();
    app.closeByUser();
  }

  protected toggleSideBars({ hideSidebars }: AppRef): void {
    hideSidebars.update((hidden) => !hidden);
  }
}
