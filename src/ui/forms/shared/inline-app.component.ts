import {
  Component,
  effect,
  inject,
  input,
  output,
  untracked,
  ViewContainerRef,
  viewChild,
} from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import { IdGenerator } from '#foundation/contract/formats';
import { AppRef, type AppType, LayoutManager } from '#ui/frame/contract/layout';

/** Any app inside another one, which it belongs to and ends with. */
@Component({
  selector: 'inline-app',
  template: '<ng-container #place />',
})
export class InlineAppComponent {
  readonly appType = input.required<AppType>();
  readonly appSettings = input<unknown>();
  readonly onAppInitialized = output<AppRef>();
  readonly onAppClosed = output<AppRef>();

  private readonly owner = inject(AppRef, { optional: true });
  private readonly layout = inject(LayoutManager);
  private readonly place = viewChild.required('place', { read: ViewContainerRef });

  constructor() {
    let shown: unknown;
    let close = () => {};
    effect(() => {
      const [type, settings, place] = [this.appType(), this.appSettings(), this.place()];
      const wanted = { type: type.name, settings };
      if (EqualityHelper.equals(wanted, shown)) return;
      shown = wanted;
      close();
      close = untracked(() => this.show(type, settings, place));
    });
  }

  /** Answers how to end it, which may be before it has begun. */
  private show(type: AppType, settings: unknown, component: ViewContainerRef): () => void {
    let ended = false;
    let app: AppRef | undefined;
    const ownerAppId = this.owner?.appId;
    const id = `${ownerAppId ?? 'solo'}-inline-${type.name}-${IdGenerator.createId()}`;
    void this.layout.createInlineApp(type, id, { component, ownerAppId, settings }).then((opened) => {
      app = opened;
      if (!opened) return;
      if (ended) opened.close();
      else {
        opened.onClose(() => this.onAppClosed.emit(opened));
        this.onAppInitialized.emit(opened);
      }
    });
    return () => {
      ended = true;
      app?.close();
    };
  }
}
