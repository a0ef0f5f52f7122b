import type { PlannedEntry } from './planned-entry';

export const help: PlannedEntry = {
  id: 'navigation.help',
  entries: [
    { id: 'app.welcome', iconCssClass: 'icon-home', opens: 'WelcomeScreen', singletonEntry: true },
    { id: 'app.documentation', iconCssClass: 'icon-help', opens: 'Docu' },
    { id: 'app.errorReport', iconCssClass: 'icon-warning', click: (at) => at.reportError() },
    {
      id: 'app.changeLogEntry',
      iconCssClass: 'icon-changes',
      opens: 'ChangeLogApp',
      singletonEntry: true,
      when: (at) => at.isEnabled({ name: 'ChangeLogApp' }),
    },
    {
      id: 'app.whats-new',
      iconCssClass: 'icon-star',
      opens: 'WhatsNew',
      singletonEntry: true,
      settings: (at) => at.whatsNew,
      when: ({ embedded, whatsNew }) =>
        !embedded && whatsNew.newFeatures.length + whatsNew.olderFeatures.length > 0,
    },
    {
      id: 'app.tour',
      iconCssClass: 'icon-next',
      when: (at) => !at.embedded,
      click: (at) => at.startTour(),
    },
    {
      id: 'link.privacyPolicyUrl',
      iconCssClass: 'icon-lock',
      when: (at) => !!at.privacyPolicyUrl,
      click: (at) => openExternalUrl(at.privacyPolicyUrl),
    },
  ],
};

/** The page learns nothing of ours. */
function openExternalUrl(url: string | undefined): void {
  if (url) open(url, '_blank', 'noopener,noreferrer');
}
