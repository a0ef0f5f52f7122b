export { clientPlatformLabel, EmbeddedInfo, type EmbeddedType } from '../client-label';
export { PlatformInfo } from '../device';
export { environment } from '../environment';
