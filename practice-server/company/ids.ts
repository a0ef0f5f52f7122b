import { departments, type PersonData } from './people';

// The same at every start, so that tests and bookmarks can rely on them.
export const tenantId = 1;
export const companyId = 31;
export const locationId = 41;
export const addressBookId = 51;
export const voipDomainId = 61;
/** Agents of the call center, and the line on which customers reach them. */
export const supportTeamId = 81;
export const supportLineId = 82;
export const roleIds = { admin: 71, lead: 72, user: 73, none: 0 };

export const groupId = (department: string) => 11 + departments.indexOf(department);

type Person = Pick<PersonData, 'id'>;
export const userId = ({ id }: Person) => id + 100;
export const phoneId = ({ id }: Person) => id + 200;
export const voiceMailId = ({ id }: Person) => id + 300;
export const mobileId = ({ id }: Person) => id + 400;
export const addressId = ({ id }: Person) => id + 500;
export const appPhoneId = ({ id }: Person) => id + 700;
export const routeId = ({ id }: Person) => id + 600;
