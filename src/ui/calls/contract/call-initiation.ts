export { type CallAttempt, CallInitiationHelper } from '../guards/call-initiation-helper';
