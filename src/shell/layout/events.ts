import { DataEventDispatcher, EventDispatcher } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { AppRef } from '#ui/frame/contract/layout';
import type { ViewPortInfo } from '#ui/frame/contract/view-port';
import type { LayoutState } from './state/layout-state';

const log = getLogger('LayoutManager');

/** Tells services, which can't follow signals, what a layout pass has changed. */
export class LayoutEvents {
  readonly onViewPortInfo = new DataEventDispatcher<ViewPortInfo>();
  readonly onAfterLayout = new EventDispatcher();
  readonly onAppRefChange = new EventDispatcher();
  readonly onFocusOrderChanged = new EventDispatcher();
  readonly onCenterAppRefChange = new EventDispatcher<AppRef | undefined>();
  /** The code of an app that somebody wants to see can't be loaded. */
  readonly onPartMissing = new EventDispatcher();
  private last: { readonly apps?: unknown; readonly order?: string; readonly center?: AppRef } = {};

  constructor(private readonly state: LayoutState) {}

  afterPass(): void {
    const { last, state } = this;
    const now = {
      apps: state.appRefs(),
      order: state.store
        .getAppsByFocus()
        .map(({ id }) => id)
        .join(),
      center: state.getAppRef(state.results.centerAppId()),
    };
    this.last = now;
    tell(() => this.onViewPortInfo.trigger(state.results.viewPortInfo()));
    if (now.apps !== last.apps) tell(() => this.onAppRefChange.trigger());
    if (now.order !== last.order) tell(() => this.onFocusOrderChanged.trigger());
    if (now.center !== last.center) tell(() => this.onCenterAppRefChange.trigger(now.center));
    tell(() => this.onAfterLayout.trigger());
  }
}

/** A listener that fails must not keep the window from being laid out. */
function tell(trigger: () => void): void {
  try {
    trigger();
  } catch (error) {
    log.e('Failed to tell of a new layout', error)();
  }
}
