import { MobileNativeHelper } from '#foundation/platform/shell';
import type { AppBridge } from '../bridge/app-bridge';
import { appBridge } from '../bridge/bridges';

export type ShellClipboard = Pick<AppBridge, 'clipboardReadImage' | 'clipboardReadText'>;

/** On iPhones, pages don't get all that was copied, but the app around them does. */
export const shellClipboard: ShellClipboard | undefined = MobileNativeHelper.nativeIos
  ? appBridge()
  : undefined;
