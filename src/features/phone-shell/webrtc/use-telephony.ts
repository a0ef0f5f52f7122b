import { createBridge } from '../bridge/bridges';
import { webRtcBridgeDescription } from '../bridge/web-rtc-bridge';
import { installNativeWebRtc } from './install';

/** Once for a page. */
export const useTelephonyOfPhone = (): Promise<void> =>
  installNativeWebRtc(createBridge(webRtcBridgeDescription));
