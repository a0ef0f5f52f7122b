export { CallDisplayComponent } from '../cards/call-display.component';
export { ConferenceCallComponent } from '../cards/conference-call.component';
export { OpenPanels } from '../panels/open-panels';
export { CallPlaces } from '../places/call-places';
