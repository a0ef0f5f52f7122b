export { MediaDeviceTestComponent } from '../device-test/media-device-test.component';
export { MediaDeviceTestPopupComponent } from '../device-test/media-device-test-popup.component';
