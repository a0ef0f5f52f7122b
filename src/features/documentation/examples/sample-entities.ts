import type { DocuSampleData } from '#api/clients/documentation';
import type { Message } from '#api/contract/messages';
import { Address, Company, Person, Tenant } from '#api/messages/contacts';
import { EntityDisplay } from '#api/messages/data-access';
import { Dialplan, DialplanEntry } from '#api/messages/numbers';
import { User } from '#api/messages/users';
import type { TranslateService } from '#foundation/contract/texts';

/** No server counts that far. */
const companyId = Number.MAX_SAFE_INTEGER;

const emergency = { plaintextDestinations: '110\n112', finished: true };

/** What rules of a dial plan can be for; the text of each says what it does. */
const rules: readonly Partial<DialplanEntry>[] = [
  emergency,
  { plaintextDestinations: '0*', matches: '^0(\\d+)', replace: '$1' },

  emergency,
  { plaintextDestinations: '00*', matches: '^00(\\d+)', replace: '+$1', finished: true },
  { plaintextDestinations: '0*', matches: '^0(\\d+)', replace: '+49$1', finished: true },
  { plaintextDestinations: '*', matches: '^(\\d+)', replace: '+49221$1' },

  ...['+49 221 5550181', '+49 221 5550140', '+49 170 5550123', '+49 30 5550177', '+49 89 5550199'].map(
    (replace, index) => ({ plaintextDestinations: `80${index + 1}`, replace }),
  ),
];

/** Made up for the handbook, in the reader's language. */
export function createDocuSampleData(texts: Pick<TranslateService, 'getTranslation'>): DocuSampleData {
  const text = (key: string) => texts.getTranslation(`documentation.sample.${key}`);
  const entities = new Map<string, Message>([
    ['tenant1', Tenant.of({ id: -1, name: text('company') })],
    ['company1', Company.of({ id: companyId, name: text('company') })],
  ]);

  const people = ['tour.person.female.name', 'tour.person.extra.name'].map((key) =>
    texts.getTranslation(key).split(' '),
  );
  for (const [index, [firstName = '', lastName = '']] of people.entries()) {
    const number = index + 1;
    const externaldivision = text(index ? 'role.2' : 'role');
    const personAddress = Address.of({ internalNumber: `10${number}` });
    entities.set(`person${number}`, Person.of({ firstName, lastName, personAddress, externaldivision }));
    entities.set(
      `user${number}`,
      User.of({ id: -number, loginName: firstName.toLowerCase(), lastPasswordUse: new Date() }),
    );
  }
  for (const number of [1, 2, 3, 4])
    entities.set(
      `dialplanRow${number}`,
      Dialplan.of({ id: -number, companyId, name: text(`dialPlan.${number}`), parentsFirst: number > 1 }),
    );
  for (const [index, rule] of rules.entries()) {
    const number = index + 1;
    const description = text(`rule.${number}`);
    entities.set(`dialplanEntry${number}`, DialplanEntry.of({ ...rule, id: -number, description }));
  }

  const getApiClass = (key: string) => {
    const entity = entities.get(key);
    if (!entity) throw new Error(`There is no sample ${key}`);
    return entity;
  };
  return {
    getApiClass,
    getEntityDisplay(key) {
      const entity = getApiClass(key) as Dialplan | DialplanEntry | Company;
      const fullDisplay = 'name' in entity ? entity.name : entity.description;
      return EntityDisplay.of({ id: entity.id, type: entity.getClassName(), fullDisplay });
    },
  };
}
