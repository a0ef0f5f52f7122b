import { DestroyRef, inject } from '@angular/core';
import type { NotificationText } from '#ui/frame/contract/notification';
import { NotificationService } from '#ui/frame/contract/notifications';

/** Tells of a failure where its form no longer can: it was closed in the belief that all was well. Runs where `inject` works. */
export function injectFailedLater(): (reason: unknown, title: NotificationText) => void {
  const notifications = inject(NotificationService);
  const form = inject(DestroyRef);
  return (reason, title) => {
    if (form.destroyed) notifications.publishError(reason, title);
  };
}
