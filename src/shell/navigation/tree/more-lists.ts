import type { PlannedEntry } from './planned-entry';

/** Lists that few companies use. */
export const moreLists: PlannedEntry = {
  id: 'navigation.moreLists',
  right: 'Administrator',
  when: (at) => at.experimental,
  entries: [
    { id: 'app.billingType.list', iconCssClass: 'icon-billing', opens: 'BillingTypeApp' },
    { id: 'app.campaign.list', iconCssClass: 'icon-campaign', opens: 'CampaignApp' },
    { id: 'app.document.list', iconCssClass: 'icon-file', opens: 'DocumentApp' },
    { id: 'app.bank.list', iconCssClass: 'icon-bank', opens: 'BankApp' },
    { id: 'app.tariff.list', iconCssClass: 'icon-note', opens: 'TariffApp' },
    { id: 'app.voipCall.list', iconCssClass: 'icon-phone', opens: 'VoipCallApp' },
  ],
};
