import type { CompanyListType, PersonListType } from '#api/messages/contact-requests';
import type { CompanyPriority, CompanyRelation, CompanyStatus, Contact } from '#api/messages/contacts';

/** Which contacts a list shows, and what a new one begins with. */
export interface ContactFilter {
  readonly listType?: 'Both' | 'Person' | 'Company';
  readonly addressBookId?: number;
  readonly tenantId?: number;
  readonly companyIds?: readonly number[];
  readonly excludePersonIds?: readonly number[];
  readonly excludeCompanyIds?: readonly number[];
  readonly onlyEmployees?: boolean;
  readonly hasChatUser?: boolean;
  readonly companyType?: CompanyListType;
  readonly personType?: PersonListType;
  readonly salesReferenceIds?: readonly number[];
  readonly salesTeamIds?: readonly number[];
  readonly groupIds?: readonly number[];
  /** One that they have. */
  readonly categoriesIds?: number;
  readonly campaignId?: number;
  readonly contactPriority?: CompanyPriority;
  readonly contactStatus?: CompanyStatus;
  readonly customerRelation?: CompanyRelation;
  /** The companies that belong to this one. */
  readonly superordinateCompanyId?: number;
  /** The company that new people belong to. */
  readonly createCompanyId?: number;
  /** Where new contacts stand, in a list that isn't narrowed to it. */
  readonly createAddressBookId?: number;
  /** New people work for the company. */
  readonly createEmployee?: boolean;
  /** A phone number that a new contact gets. */
  readonly numberToAssign?: string;
  /** From a business card; a new contact begins with it. */
  readonly scanned?: Contact;
}
