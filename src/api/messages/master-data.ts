/**
 * What the administration of a tenant keeps as lists to choose from: billing types, tariffs, banks, kinds of
 * tasks, categories and campaigns.
 */
import { inUsedLanguage } from '#foundation/i18n/locale';
import {
  bool,
  contents,
  date,
  double,
  entities,
  enumeration,
  id,
  int32,
  int64,
  list,
  type MemberOf,
  Message,
  map,
  OptionalInt64,
  one,
  optionalInt64,
  Text,
  text,
  unordered,
} from '../codec/fields';
import { Tenant } from './contacts';
import {
  CustomBoolFieldDefinition,
  CustomDateFieldDefinition,
  CustomStringFieldDefinition,
} from './custom-fields';

/** How often something is charged. */
export type IntervalType = MemberOf<typeof IntervalType>;
export const IntervalType = enumeration('IntervalType', [
  'OneTimePerInvoiceRun',
  'Usage',
  'Monthly',
  'Weekly',
  'Yearly',
  'OneTime',
  'None',
]);

export class BillingType extends Message {
  static override className = 'BillingType';
  static override wireOrder = [5, 4, 3, 2];

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  name_i18n = map(Text, 'name_i18n', 4);
  intervalType = one(IntervalType, 'intervalType', 5, 'None');

  get name() {
    return inUsedLanguage(this.name_i18n);
  }
}

export class BillingTypeRequest extends Message {
  static override className = 'BillingTypeRequest';
  static override wireOrder = [3, 2];

  tenantId = int64('tenantId', 2);
  intervalType = one(IntervalType, 'intervalType', 3);
}

export class Tariff extends Message {
  static override className = 'Tariff';

  id = int64('id', 2);
  productId = int64('pr', 3);
  productGroupId = int64('pg', 4);
  companyId = int64('co', 5);
  name = text('na', 6);
  version = int32('ve', 7);
  currencySymbol = text('cur', 8, 'EUR');
  displayName = text('dn', 9);
  flatCharge = double('fc', 10);
  intervalId = int64('in', 11);
}

export class TariffRequest extends Message {
  static override className = 'TariffRequest';
  static override tag = { ta: 'TariffRequest' };

  tariffId = int64('tariffId', 2);
}

/** Decides what a task of this kind asks for; `…Required` makes the field before it a must. */
export class TaskType extends Message {
  static override className = 'TaskType';
  static override wireOrder = [68, 6, 5, 4, 69, 67];

  id = int64('id', 2);
  tenantId = int64('te', 3);
  name_i18n = map(Text, 'na', 4);
  description_i18n = map(Text, 'desc', 5);
  iconsIds = list(OptionalInt64, 'ico', 6);
  hideCloseButton = bool('hcb', 7);
  defaultTitle = text('dt', 8);
  titleEditable = bool('ted', 9, true);
  sendButton = bool('sb', 10);
  detailContent = bool('dco', 11);
  subTaskAllowed = bool('sta', 12);
  openClosedStatus = bool('ocs', 13);
  direction = bool('di', 14);
  directionRequired = bool('dir', 15);
  dueDates = bool('dd', 16);
  autoFillStartDate = bool('afsd', 17, true);
  sendDate = bool('sd', 18);
  sendDateRequired = bool('sdr', 19);
  receiveDate = bool('rd', 20);
  receiveDateRequired = bool('rdr', 21);
  priority = bool('prio', 22);
  location = bool('lo', 23);
  completion = bool('com', 24);
  company = bool('co', 25);
  companyRequired = bool('cor', 26);
  companyLocation = bool('clo', 27);
  companyLocationRequired = bool('clor', 28);
  customerInformation = bool('cin', 29);
  contactPerson = bool('cp', 30);
  contactPersonRequired = bool('cpr', 31);
  contactPerson2 = bool('cp2', 32);
  billOfDelivery = bool('bod', 33);
  billOfDeliveryRequired = bool('bidr', 34);
  contract = bool('cn', 35);
  contractRequired = bool('cnr', 36);
  product = bool('pr', 37);
  productRequired = bool('prr', 38);
  cmsObject = bool('cmso', 39);
  cmsObjectRequired = bool('cmsor', 40);
  division = bool('div', 41);
  divisionRequired = bool('divr', 42);
  defaultDivisionId = int64('ddiv', 43);
  category = bool('cat', 44);
  categoryRequired = bool('catr', 45);
  defaultCategoryId = int64('dcat', 46);
  attendants = bool('atts', 47);
  lead = bool('ld', 48);
  leadRequired = bool('ldr', 49);
  campaign = bool('ca', 50);
  campaignRequired = bool('car', 51);
  agent = bool('ag', 52);
  automated = bool('auro', 53);
  hidden = bool('hi', 54);
  /** Can stand for itself, rather than below another task. */
  visibleAsRoot = bool('var', 55, true);
  additionalContact = bool('ac', 56);
  billable = bool('bi', 57);
  billAsDelivery = bool('bad', 58);
  baseUnits = text('baun', 59);
  fromTo = bool('ft', 60);
  busy = bool('bu', 61, true);
  visibleInCompanyCreate = bool('vic', 62);
  visibleInCompanyDetails = bool('vicd', 63);
  visibleInCallLog = bool('vicl', 64);
  defaultSubTaskTypeId = int64('dstt', 65);
  taskTypeGroupId = int64('ttg', 66);
  customStringFields = list(CustomStringFieldDefinition, 'cuss', 67);
  customDateFields = list(CustomDateFieldDefinition, 'cusd', 68);
  customBoolFields = list(CustomBoolFieldDefinition, 'cusb', 69);

  get name() {
    return inUsedLanguage(this.name_i18n);
  }

  get description() {
    return inUsedLanguage(this.description_i18n);
  }
}

export class TaskTypeRequest extends Message {
  static override className = 'TaskTypeRequest';
  static override tag = { ta: 'TaskTypeRequest' };

  taskTypeId = int64('taskTypeId', 2);
}

/** A selection of tasks that a user has saved. */
export class TaskViewConfig extends Message {
  static override className = 'TaskViewConfig';
  static override wireOrder = [5, 7, 8, 3, 6, 2, 4];

  id = int64('id', 2);
  tenantId = int64('te', 3);
  userId = int64('us', 4);
  companyId = int64('co', 5);
  name = text('na', 6);
  divisionsIds = unordered(OptionalInt64, 'dvs', 7);
  categoriesIds = unordered(OptionalInt64, 'ca', 8);
}

export class TaskViewConfigRequest extends Message {
  static override className = 'TaskViewConfigRequest';
  static override tag = { ta: 'TaskViewConfigRequest' };

  taskViewConfigId = int64('taskViewConfigId', 2);
}

export class Category extends Message {
  static override className = 'Category';
  static override wireOrder = [6, 7, 5, 4, 3, 2];

  id = int64('id', 2);
  tenantId = int64('tenantId', 3);
  name_i18n = map(Text, 'name_i18n', 4);
  description_i18n = map(Text, 'description_i18n', 5);
  showInFilter = bool('showInFilter', 6, true);
  hidden = bool('hidden', 7);

  get name() {
    return inUsedLanguage(this.name_i18n);
  }

  get description() {
    return inUsedLanguage(this.description_i18n);
  }
}

export class CategoryRequest extends Message {
  static override className = 'CategoryRequest';
  static override tag = { ca: 'CategoryRequest' };
  static override wireOrder = [3, 2];

  categoryId = int64('categoryId', 2);
  showHidden = bool('showHidden', 3);
}

export class Campaign extends Message {
  static override className = 'Campaign';
  static override wireOrder = [7, 8, 3, 4, 5, 2, 6];

  id = int64('id', 2);
  teamId = int64('teamId', 3);
  name = text('name', 4);
  description = text('description', 5);
  activeFlag = bool('activeFlag', 6);
  beginDate = date('beginDate', 7);
  endDate = date('endDate', 8);
}

export class CampaignRow extends Message {
  static override className = 'CampaignRow';
  static override wireOrder = [2, 4, 3];

  campaign = one(Campaign, 'campaign', 2);
  tenant = one(Tenant, 'tenant', 3);
  serializedId = id('serializedId', 4);

  get id() {
    return this.serializedId;
  }
}

export class CampaignRequest extends Message {
  static override className = 'CampaignRequest';
  static override tag = { ca: 'CampaignRequest' };

  campaignId = int64('campaignId', 2);
}

export class Bank extends Message {
  static override className = 'Bank';
  static override wireOrder = [4, 3, 2, 5];

  id = int64('id', 2);
  name = text('name', 3);
  bankCode = text('bankCode', 4);
  swift = text('swift', 5);
}

export class BankRequest extends Message {
  static override className = 'BankRequest';

  bankId = int64('bankId', 2);
}

export class BankAccount extends Message {
  static override className = 'BankAccount';
  static override wireOrder = [6, 3, 8, 4, 7, 2, 5, 9];

  id = int64('id', 2);
  companyId = int64('companyId', 3);
  name = text('name', 4);
  accountNumber = text('accountNumber', 5);
  bankCode = text('bankCode', 6);
  bankName = text('bankName', 7);
  iban = text('iban', 8);
  swift = text('swift', 9);
}

/** The bank is either typed in, or chosen from the list by `bankId`. */
export class BankAccountDetails extends Message {
  static override className = 'BankAccountDetails';
  static override wireOrder = [2, 4, 5, 3, 6];

  bankAccount = one(BankAccount, 'bankAccount', 2);
  selectBank = bool('selectBank', 3);
  bankId = optionalInt64('bankId', 4);
  ignoreValidationErrors = bool('ignoreValidationErrors', 5);
  serializedId = id('serializedId', 6);

  get id() {
    return this.serializedId;
  }
}

export class BankAccountRequest extends Message {
  static override className = 'BankAccountRequest';
  static override wireOrder = [4, 3, 2, 6, 5];

  bankAccountId = int64('bankAccountId', 2);
  companyId = int64('companyId', 3);
  bankCode = text('bankCode', 4);
  swift = text('swift', 5);
  bankName = text('bankName', 6);
}

contents({
  940: BillingTypeRequest,
  941: TariffRequest,
  942: TaskTypeRequest,
  943: TaskViewConfigRequest,
  944: CategoryRequest,
  945: CampaignRow,
  946: CampaignRequest,
  947: BankRequest,
  948: BankAccountDetails,
  949: BankAccountRequest,
});

entities({
  965: BillingType,
  966: Tariff,
  967: TaskType,
  968: TaskViewConfig,
  969: Category,
  970: Campaign,
  971: Bank,
  972: BankAccount,
});
