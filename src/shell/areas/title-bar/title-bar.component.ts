import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { TitleBarRef } from '../../layout/areas';
import { AppActionsComponent } from '../app-actions';
import { AppLabelComponent } from '../app-label';

/** Stands above an app in a side bar, and is the handle of a popup. */
@Component({
  selector: 'app-title-bar',
  imports: [AppLabelComponent, AppActionsComponent, NgTemplateOutlet, TooltipDirective, TranslatePipe],
  host: { class: 'pane-head', '(pointerdown)': 'drag($event)' },
  templateUrl: './title-bar.component.html',
  styleUrl: './title-bar.component.css',
})
export class TitleBarComponent {
  protected readonly app = inject(AppRef);
  private readonly bar = inject(TitleBarRef);

  protected readonly isPopup = computed(() => this.bar.area() === 'Popup');
  /** A list beside its form, of which only one is what the window shows. */
  protected readonly isMain = computed(() => this.app.layoutManager.centerAppRef() === this.app);
  protected readonly isFolded = computed(() => !this.app.layoutInfo().visible);
  protected readonly canFold = computed(
    () =>
      !this.isPopup() &&
      (this.isFolded() ? !this.app.layoutInfo().noRoom : !!this.app.titleFunctions().supportsMinimize),
  );

  /** Opens a folded app, and folds one that allows it. */
  protected choose(): void {
    const { appId, layoutManager } = this.app;
    if (this.canFold() && !this.isFolded()) layoutManager.toggleMinimize(appId);
    else layoutManager.selectApp(appId);
  }

  protected drag(event: PointerEvent): void {
    const control = event.target instanceof Element && event.target.closest('button, input, a');
    if (this.isPopup() && !control) this.bar.dragStart(event);
  }
}
