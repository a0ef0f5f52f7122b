import { defer, NEVER, type Observable, startWith } from 'rxjs';
import type { ApiClientService } from '../contract/api-client';
import { type DaoQueryRequest, DaoQueryResponse, type IEntityQueryService } from '../contract/entities';
import type { Message } from '../contract/messages';
import type { Company, Person, Tenant } from '../messages/contacts';
import type { EntityDisplay } from '../messages/data-access';
import { type User, UserRow } from '../messages/users';

/** The built-in examples that the documentation shows. */
export abstract class DocuSampleData {
  abstract getApiClass(key: string): Message;
  abstract getEntityDisplay(key: string): EntityDisplay;
}

const keys = (name: string, first: number, last: number): string[] =>
  Array.from({ length: last - first + 1 }, (_, index) => `${name}${first + index}`);

/** Answers with examples, in place of a service that would ask the server. */
abstract class DocumentationClient implements IEntityQueryService {
  abstract readonly name: string;

  constructor(
    readonly api: ApiClientService,
    protected readonly samples: DocuSampleData,
  ) {}

  abstract observeQuery(request: DaoQueryRequest): Observable<DaoQueryResponse>;

  /** Only lists are shown, and those subscribe. */
  query(): Promise<DaoQueryResponse> {
    return Promise.resolve(new DaoQueryResponse());
  }

  protected answer(
    rows: () => Message[],
    referenced: string[],
    more?: Partial<DaoQueryResponse>,
  ): Observable<DaoQueryResponse> {
    const answer = () => {
      const full = rows();
      return DaoQueryResponse.of({
        full,
        referenced: referenced.map((key) => this.samples.getEntityDisplay(key)),
        fullCount: full.length,
        maxResults: 30,
        orderField: 'name',
        globalAccessRight: 'ReadWriteDeleteCreate',
        createAllowedEntityNames: ['Dialplan', 'DialplanEntry'],
        globalReadFieldList: ['ApiList'],
        globalWriteFieldList: [],
        acessRights: new Map(),
        customFieldDefinitions: new Map(),
        entityIdToCustomFieldDefinitions: new Map(),
        ...more,
      });
    };
    return defer(() => NEVER.pipe(startWith(answer())));
  }

  protected answerWith(keys: string[], ...moreReferenced: string[]): Observable<DaoQueryResponse> {
    const rows = () => keys.map((key) => this.samples.getApiClass(key));
    return this.answer(rows, [...moreReferenced, ...keys]);
  }
}

const entriesBySearch = new Map([
  ['2', keys('dialplanEntry', 3, 6)],
  ['3', keys('dialplanEntry', 7, 11)],
]);

export class DocuDialplanEntryClientService extends DocumentationClient {
  readonly name = 'DocuDialplanEntryClientService';

  observeQuery({ searchQuery = '' }: DaoQueryRequest): Observable<DaoQueryResponse> {
    return this.answerWith(entriesBySearch.get(searchQuery) ?? keys('dialplanEntry', 1, 2));
  }
}

export class DocuDialPlanRowClientService extends DocumentationClient {
  readonly name = 'DocuDialPlanRowClientService';

  observeQuery(): Observable<DaoQueryResponse> {
    return this.answerWith(keys('dialplanRow', 1, 4), 'company1');
  }
}

export class DocuUserRowClientService extends DocumentationClient {
  readonly name = 'DocuUserRowClientService';

  observeQuery(): Observable<DaoQueryResponse> {
    const row = (number: 1 | 2) =>
      UserRow.of({
        tenant: this.samples.getApiClass('tenant1') as Tenant,
        company: this.samples.getApiClass('company1') as Company,
        person: this.samples.getApiClass(`person${number}`) as Person,
        user: this.samples.getApiClass(`user${number}`) as User,
      });
    return this.answer(() => [row(1), row(2)], [], {
      orderField: 'loginName',
      createAllowedEntityNames: ['User'],
      globalReadFieldList: ['ApiListMfa', 'ApiListAdmin'],
    });
  }
}
