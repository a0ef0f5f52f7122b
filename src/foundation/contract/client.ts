export { clientPlatformLabel, EmbeddedInfo } from '../client-label';
export { PlatformInfo } from '../device';
export { environment } from '../environment';
