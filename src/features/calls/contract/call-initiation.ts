export { CallInitiationHelper } from '../guards/call-initiation-helper';
export { OneClickCallService } from '../guards/one-click-call-service';
