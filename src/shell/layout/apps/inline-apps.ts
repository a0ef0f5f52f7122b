import { computed, DestroyRef, type Signal, signal, untracked } from '@angular/core';
import { EqualityHelper } from '#foundation/contract/equality';
import { getLogger } from '#foundation/contract/logging';
import type { AppRef, AppType, InlineHost, OpenedApp } from '#ui/frame/contract/layout';
import type { AppLayoutInfo, Box } from '#ui/frame/contract/view-port';
import { createAppLayoutInfo, layoutInfosEqual } from '../geometry/layout-info';
import { layoutBox } from '../geometry/position-helper';
import { makeSpace } from '../geometry/space';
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
    const box = signal<Box | undefined>(undefined, { equal: EqualityHelper.equals });
    const settings = this.restoredSettings(appId, type) ?? host.settings;
    const inline = { ownerAppId: owner?.appId, layoutInfo: this.layoutInfoAt(box, owner) };
    const area = owner?.createdInArea ?? 'Center';
    const ref = new AppRefImpl(this.manager, { appId, type, settings, area, inline }, component);
    const { providers } = ref;
    ref.componentRef = views.create(
      { type: component, className: 'app inlinedApp', element: ref.element, providers },
      host.component,
    );
    ref.componentRef.onDestroy(() => this.manager.remove(appId));
    this.state.addAppRef(ref);

    const sticky = untracked(ref.stickyTop);
    if (host.stickyTop && sticky) {
      const decorator = { type: sticky.stickyType, className: 'inlinedDecorator', providers };
      ref.stickyTopRef = views.create({ ...decorator, bindings: sticky.bindings }, host.stickyTop);
      ref.element.classList.add('withTop');
    }
    ref.componentRef.changeDetectorRef.detectChanges();
    this.follow(ref, box);
    ref.initialized(untracked(this.state.restoring));
    return ref;
  }

  private layoutInfoAt(box: Signal<Box | undefined>, owner: AppRef | undefined): Signal<AppLayoutInfo> {
    const info = () => {
      const place = box();
      const zIndex = (owner?.layoutInfo().layoutSpace?.zIndex ?? 0) + 1;
      const space = place && makeSpace({ ...place, zIndex });
      return createAppLayoutInfo(space, this.manager.viewPortInfo(), owner?.area());
    };
    return computed(info, { equal: layoutInfosEqual });
  }

  /** The app around it decides where it stands, so its element is the only one to ask. */
  private follow(app: AppRefImpl, box: ReturnType<typeof signal<Box | undefined>>): void {
    const measure = () => {
      const shown = app.element.getClientRects().length > 0;
      const zoom = untracked(this.state.zoomPercentage);
      box.set(shown ? layoutBox(app.element.getBoundingClientRect(), zoom) : undefined);
    };
    const resizes = new ResizeObserver(measure);
    resizes.observe(app.element);
    const stopFollowing = this.manager.onAfterLayout.on(measure);
    app.onClose(() => {
      resizes.disconnect();
      stopFollowing();
    });
    measure();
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
