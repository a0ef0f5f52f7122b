export { CallDisplayComponent } from '../cards/call-display.component';
export { ConferenceCallComponent } from '../cards/conference-call.component';
export { CallPlaces } from '../places/call-places';
