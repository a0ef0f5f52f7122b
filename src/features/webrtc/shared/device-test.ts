export { MediaDeviceTestPopupComponent } from '../device-test/media-device-test-popup.component';
