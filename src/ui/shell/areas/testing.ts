import type { Provider } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DataEventDispatcher } from '../../../foundation/contract/events';
import type { AppNotification } from '../../notifications/contract/notification';
import { NotificationService } from '../../notifications/contract/notifications';
import { openTestWindow } from '../layout/testing';
import { MainFrame } from './main-frame';
import { frameServices } from './provide';

/** A main window with all its bars, and what is reported in it. */
export async function openTestFrame(providers: readonly Provider[] = []) {
  const reported = new DataEventDispatcher<readonly AppNotification[]>([]);
  const notifications = { onChanged: reported, markDisplayed: () => {} };
  const window = await openTestWindow(
    [frameServices, { provide: NotificationService, useValue: notifications }, ...providers],
    [],
  );
  await TestBed.inject(MainFrame).show();
  await window.settle();
  return { ...window, reported, notifications };
}
