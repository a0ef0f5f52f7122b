import type { AppRef } from '#ui/frame/contract/layout';

/** Leads back from an app to the one through which it was opened, while that is still there. */
export function backFrom(app: AppRef | undefined): (() => void) | undefined {
  const target = app?.backToTarget();
  if (typeof target === 'function') return target;
  const isOpen = !!target && !!app?.layoutManager.getAppRef(target.appId);
  return isOpen ? () => target.focus() : undefined;
}
