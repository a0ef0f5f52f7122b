import { defer, NEVER, type Observable, startWith } from 'rxjs';
import type { ApiClientService } from '../contract/api-client';
import { type DaoQueryRequest, DaoQueryResponse, type IEntityQueryService } from '../contract/entities';
import type { Message } from '../contract/messages';
import type { EntityDisplay } from '../messages/data-access';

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
    private readonly samples: DocuSampleData,
  ) {}

  abstract observeQuery(request: DaoQueryRequest): Observable<DaoQueryResponse>;

  /** Only lists are shown, and those subscribe. */
  query(): Promise<DaoQueryResponse> {
    return Promise.resolve(new DaoQueryResponse());
  }

  protected answer(rows: string[], referenced: string[]): Observable<DaoQueryResponse> {
    const answer = () =>
      DaoQueryResponse.of({
        full: rows.map((key) => this.samples.getApiClass(key)),
        referenced: referenced.map((key) => this.samples.getEntityDisplay(key)),
        fullCount: rows.length,
        maxResults: 30,
        orderField: 'name',
        globalAccessRight: 'ReadWriteDeleteCreate',
        createAllowedEntityNames: ['Dialplan', 'DialplanEntry'],
        globalReadFieldList: ['ApiList'],
        globalWriteFieldList: [],
        acessRights: new Map(),
        customFieldDefinitions: new Map(),
        entityIdToCustomFieldDefinitions: new Map(),
      });
    return defer(() => NEVER.pipe(startWith(answer())));
  }
}

const entriesBySearch = new Map([
  ['2', keys('dialplanEntry', 3, 6)],
  ['3', keys('dialplanEntry', 7, 11)],
]);

export class DocuDialplanEntryClientService extends DocumentationClient {
  readonly name = 'DocuDialplanEntryClientService';

  observeQuery({ searchQuery = '' }: DaoQueryRequest): Observable<DaoQueryResponse> {
    const entries = entriesBySearch.get(searchQuery) ?? keys('dialplanEntry', 1, 2);
    return this.answer(entries, entries);
  }
}

export class DocuDialPlanRowClientService extends DocumentationClient {
  readonly name = 'DocuDialPlanRowClientService';

  observeQuery(): Observable<DaoQueryResponse> {
    const rows = keys('dialplanRow', 1, 4);
    return this.answer(rows, ['company1', ...rows]);
  }
}
