import addressbooks from './addressbooks.json';
import adminOrganisation from './admin-organisation.json';
import adminTelephony from './admin-telephony.json';
import callScreens from './call-screens.json';
import callcenter from './callcenter.json';
import calls from './calls.json';
import chat from './chat.json';
import diagnostics from './diagnostics.json';
import documentation from './documentation.json';
import forms from './forms.json';
import headsets from './headsets.json';
import navigation from './navigation.json';
import notifications from './notifications.json';
import people from './people.json';
import phoneShell from './phone-shell.json';
import settings from './settings.json';
import shell from './shell.json';
import timeline from './timeline.json';
import tour from './tour.json';
import webrtc from './webrtc.json';
import welcome from './welcome.json';

export const texts = {
  ...addressbooks,
  ...adminOrganisation,
  ...adminTelephony,
  ...callScreens,
  ...callcenter,
  ...calls,
  ...chat,
  ...diagnostics,
  ...documentation,
  ...forms,
  ...headsets,
  ...navigation,
  ...notifications,
  ...people,
  ...phoneShell,
  ...settings,
  ...shell,
  ...timeline,
  ...tour,
  ...webrtc,
  ...welcome,
};
