import type { LayoutManager } from '#ui/frame/contract/layout';

/** Resolves once a starting window has opened what it opens by itself, which would cover what the user wants. */
export async function afterStart(
  layout: Pick<LayoutManager, 'awaitFullyLoaded' | 'onFullyLoaded'>,
): Promise<void> {
  if (layout.onFullyLoaded.value === false) await layout.awaitFullyLoaded();
}
