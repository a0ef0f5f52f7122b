export { CallWhenOnlineRegisterHelper } from '../callbacks/call-when-online-register-helper';
export { OwnCallbacks } from '../callbacks/own-automatic-callback-requests';
export { OwnAutomaticCallbackRequestsComponent } from '../callbacks/own-automatic-callback-requests.component';
