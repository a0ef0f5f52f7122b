import type { AppType } from '#ui/frame/contract/layout';

export const dialpadApp: AppType = {
  name: 'Dialpad',
  load: () => import('../placing/dialpad-app.component').then((file) => file.DialpadAppComponent),
};

/** Offered by an app with a field for numbers: there go the keys that no call takes. */
export interface KeyReceiver {
  /** `isTyped` is false for a mark that only shows that a key was pressed. */
  insertAtCursor(text: string, isTyped: boolean): void;
}
