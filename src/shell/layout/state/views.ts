import {
  type Binding,
  type ComponentRef,
  createComponent,
  EnvironmentInjector,
  Injector,
  type Provider,
  reflectComponentType,
  type Type,
  type ViewContainerRef,
  type ViewRef,
} from '@angular/core';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('LayoutManager');

/** The page's element for a component, made first so that the component may use it from the start. */
export function createHostElement(component: Type<unknown>): HTMLElement {
  return document.createElement(reflectComponentType(component)?.selector.match(/^[\w-]+/)?.[0] ?? 'div');
}

export interface ViewToCreate<V> {
  readonly type: Type<V>;
  /** What the style sheet calls such a view. */
  readonly className: string;
  readonly element?: HTMLElement;
  readonly providers?: Provider[];
  readonly bindings?: readonly Binding[];
  /** At the end, unless given. */
  readonly index?: number;
}

/** All that the layout places stands side by side on the page, in the order in which the Tab key goes through it. */
export class LayoutViews {
  constructor(private readonly container: ViewContainerRef) {}

  /** Fails as the component's constructor does; a fault while it is shown stays its own. */
  create<V>(view: ViewToCreate<V>, container = this.container): ComponentRef<V> {
    const { bindings, index, providers = [], type } = view;
    const element = view.element ?? createHostElement(type);
    const { injector } = container;
    const created = createComponent(type, {
      hostElement: element,
      environmentInjector: injector.get(EnvironmentInjector),
      elementInjector: Injector.create({ providers, parent: injector }),
      bindings: [...(bindings ?? [])],
      onError: (error) => log.e(`Failed to show ${element.localName}`, error)(),
    });
    // The component's own classes replaced all others.
    element.classList.add(...view.className.split(' '));
    container.insert(created.hostView, index);
    return created;
  }

  indexOf(view: ViewRef): number {
    return this.container.indexOf(view);
  }

  /** Moves views only where their order differs, as an element that is moved forgets what it has scrolled to. */
  arrange(views: readonly ViewRef[], after: ViewRef): void {
    undisturbed(() => {
      let index = this.indexOf(after);
      for (const view of views) {
        const at = this.indexOf(view);
        if (at < 0) continue;
        index += 1;
        if (at === index) continue;
        if (at < index) index -= 1;
        this.container.move(view, index);
      }
    });
  }
}

/** Takes a component off the page, whatever it does at its end. */
export function destroyComponent(component: ComponentRef<unknown> | undefined): void {
  undisturbed(() => {
    // It may be ending with the view around it, which would lose its way to the others if this one left now.
    if (!component?.hostView.destroyed) component?.destroy();
  });
}

const changes: (() => void)[] = [];

/**
 * One change of the page after the other: what leaves its place loses the keyboard, and a field that notices may close its
 * list in the middle of it. Angular would lose its way among the views.
 */
function undisturbed(change: () => void): void {
  // Whoever is at it goes on with this one.
  if (changes.push(change) > 1) return;
  for (; changes[0]; changes.shift()) {
    try {
      changes[0]();
    } catch (error) {
      log.e('Failed to rearrange the page', error)();
    }
  }
}
