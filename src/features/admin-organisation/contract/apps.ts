import { type EntityApp, entityApp } from '#ui/forms/contract/entity-screen';

/** People and companies, which other entities refer to by their own names. */
export const contactApp: EntityApp = entityApp(
  'Contact',
  () => import('../contacts').then((file) => file.contactScreen),
  { pageSize: 15, classes: { Person: { listType: 'Person' }, Company: { listType: 'Company' } } },
);
export const holidayApp = entityApp('Holiday', () =>
  import('../holidays').then((file) => file.holidayScreen),
);
export const userAppKeyApp = entityApp('UserAppKey', () =>
  import('../users/app-keys').then((file) => file.userAppKeyScreen),
);

const secondFactors = () => import('../users/second-factor-screens');
export const otpMethodApp = entityApp('UserOtpAuthenticationMethod', () =>
  secondFactors().then((file) => file.otpMethodScreen),
);
export const emailMethodApp = entityApp('UserEmailAuthenticationMethod', () =>
  secondFactors().then((file) => file.emailMethodScreen),
);
export const knownDeviceApp = entityApp('UserAuthenticatedDevice', () =>
  import('../users/known-devices').then((file) => file.knownDeviceScreen),
);

export const voiceMenuSoundApp = entityApp('PersonalIvrConfigurationSoundFile', () =>
  import('../voice-menus').then((file) => file.voiceMenuSoundScreen),
);

const masterData = () => import('../master-data');

/** The screens for whatever describes the company. */
export const organisationApps: readonly EntityApp[] = [
  contactApp,
  holidayApp,
  userAppKeyApp,
  otpMethodApp,
  emailMethodApp,
  knownDeviceApp,
  voiceMenuSoundApp,
  entityApp('AddressBook', () =>
    import('../address-books/address-books').then((file) => file.addressBookScreen),
  ),
  entityApp('Bank', () => masterData().then((file) => file.bankScreen)),
  entityApp('BankAccount', () => masterData().then((file) => file.bankAccountScreen)),
  entityApp('BillingType', () => masterData().then((file) => file.billingTypeScreen)),
  entityApp('Campaign', () => masterData().then((file) => file.campaignScreen)),
  entityApp('Category', () => import('../categories').then((file) => file.categoryScreen)),
  entityApp('Division', () => masterData().then((file) => file.divisionScreen)),
  entityApp('Document', () => import('../documents').then((file) => file.documentScreen)),
  entityApp('Group', () => import('../groups/groups').then((file) => file.groupScreen)),
  entityApp('HolidayCollection', () => import('../holidays').then((file) => file.holidayCollectionScreen)),
  entityApp('Location', () => import('../locations').then((file) => file.locationScreen)),
  entityApp('NumberBlock', () => import('../number-blocks').then((file) => file.numberBlockScreen)),
  entityApp('PersonalIvrConfiguration', () => import('../voice-menus').then((file) => file.voiceMenuScreen)),
  entityApp('Role', () => import('../roles/roles').then((file) => file.roleScreen)),
  entityApp('ScriptTemplate', () => import('../voice-menus').then((file) => file.scriptTemplateScreen)),
  entityApp('Tariff', () => masterData().then((file) => file.tariffScreen)),
  entityApp('Team', () => import('../teams/teams').then((file) => file.teamScreen)),
  entityApp('Tenant', () => import('../tenants').then((file) => file.tenantScreen)),
  entityApp('User', () => import('../users/users').then((file) => file.userScreen)),
  entityApp('VoipCall', () => import('../call-records').then((file) => file.callRecordScreen)),
];
