import { DestroyRef, untracked } from '@angular/core';
import { getLogger } from '../../../../foundation/contract/logging';
import { AppRef, type AppType, type InlineHost, type OpenedApp } from '../../contract/layout';
import type { LayoutManagerImpl } from '../layout-manager';
import type { LayoutState } from '../state/layout-state';
import { AppRefImpl } from './app-ref';

const log = getLogger('LayoutManager');

/** Apps that are shown inside others, where the layout places nothing. */
export class InlineApps {
  private readonly state: LayoutState;

  constructor(private readonly manager: LayoutManagerImpl) {
    this.state = manager.state;
  }

  async create<S, V>(type: AppType<S, V>, appId: string, host: InlineHost<S>): Promise<OpenedApp<S, V>> {
    const [views, component] = await Promise.all([this.state.views, type.load()]);
    if (host.component.injector.get(DestroyRef).destroyed) return undefined;

    const owner = untracked(() => this.state.getAppRef(host.ownerAppId));
    const layoutInfo = host.layoutInfo ?? owner?.layoutInfo ?? this.state.results.infoOfApp(appId);
    const ref = new AppRefImpl(
      this.manager,
      {
        appId,
        type,
        settings: this.restoredSettings(appId, type) ?? host.settings,
        area: owner?.createdInArea ?? 'Center',
        inline: { ownerAppId: owner?.appId, layoutInfo },
      },
      component,
    );
    const providers = [{ provide: AppRef, useValue: ref }];
    ref.componentRef = views.create(
      { type: component, className: 'app inlinedApp', element: ref.element, providers },
      host.component,
    );
    ref.componentRef.onDestroy(() => this.manager.remove(appId));
    this.state.addAppRef(ref);

    const sticky = untracked(ref.stickyTop);
    if (host.stickyTop && sticky) {
      const { bindings, stickyType } = sticky;
      const decorator = { type: stickyType, className: 'inlinedDecorator', bindings, providers };
      ref.stickyTopRef = views.create(decorator, host.stickyTop);
      ref.element.classList.add('withTop');
    }
    ref.componentRef.changeDetectorRef.detectChanges();
    ref.initialized(untracked(this.state.restoring));
    return ref;
  }

  /** From the last session; used once. */
  private restoredSettings<S>(appId: string, type: AppType<S>): S | undefined {
    const restored = this.state.restoredInlineApps.get(appId);
    if (!restored) return undefined;
    this.state.restoredInlineApps.delete(appId);
    if (restored.type === type.name) return restored.settings as S;
    log.w(
      `Invalid type for restored settings of inline app ${appId}: Is ${type.name}, but was loaded as ${restored.type}`,
    )();
    return undefined;
  }
}
