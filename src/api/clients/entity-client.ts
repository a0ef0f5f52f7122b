import { map, type Observable, throwError } from 'rxjs';
import { CopyHelper } from '#foundation/copy';
import { requestInfo } from '../client/api-client';
import type { MessageClass } from '../codec/message';
import { isA } from '../contract/api-client';
import { ApiClientError } from '../contract/api-client-error';
import {
  type DaoQueryRequest,
  DaoQueryResponse,
  type DaoUpdateRequest,
  DaoUpdateResponse,
  type IEntityQueryService,
  type IEntityUpdateService,
} from '../contract/entities';
import { ErrorMessage, type Query, QueryBuilder } from '../contract/envelope';
import type { Message } from '../contract/messages';
import { applyChangedRows } from './changed-rows';
import { ClientService } from './client-service';

/** A class of services that read one kind of entity on a path of the server. */
export function entityReader(name: string, requestClass: MessageClass, queryPath: string) {
  return class extends ClientService implements IEntityQueryService {
    readonly name = name;

    query(request: DaoQueryRequest): Promise<DaoQueryResponse> {
      if (this.isForeign(request)) return Promise.reject('InvalidQuery');
      return this.api.simplePromiseSingleResponse(
        isA(DaoQueryResponse),
        QueryBuilder.query(queryPath, request),
      );
    }

    observeQuery(request: DaoQueryRequest): Observable<DaoQueryResponse> {
      if (this.isForeign(request)) return throwError(() => 'InvalidQuery');
      const withChanges = request.deepCopy();
      withChanges.enableChangedUpdates = true;
      const query = QueryBuilder.subscribe(queryPath, withChanges);
      return this.api.simpleObserveSingleResponse(isA(DaoQueryResponse), query).pipe(map(keepRows(query)));
    }

    /** The filters of another entity would be taken for none. */
    protected isForeign({ request }: DaoQueryRequest | DaoUpdateRequest): boolean {
      return request !== undefined && !(request instanceof requestClass);
    }
  };
}

/** A class of services that also change the entities; `path` leads to both operations. */
export function entityClient(
  name: string,
  requestClass: MessageClass,
  path: string,
  updatePath = `${path}/update`,
) {
  return class extends entityReader(name, requestClass, `${path}/query`) implements IEntityUpdateService {
    update(request: DaoUpdateRequest): Promise<DaoUpdateResponse> {
      if (this.isForeign(request)) return Promise.reject('InvalidQuery');
      return this.api.simplePromiseSingleResponse(
        isA(DaoUpdateResponse),
        QueryBuilder.query(updatePath, request),
      );
    }
  };
}

/** Makes full lists of the answers to one subscription, which after the first one hold changed rows only. */
function keepRows(query: Query): (answer: DaoQueryResponse) => DaoQueryResponse {
  const request = requestInfo(query);
  let rows: (Message | undefined)[] | undefined;
  return (answer) => {
    const { full, changed } = answer;
    if (!changed) {
      rows = CopyHelper.deepCopyArray(full) ?? [];
      return answer;
    }
    if (!rows) {
      const msg = 'Subscription update, but previous data is not defined';
      throw new ApiClientError('ErrorResponse', { ...request, errorMessage: ErrorMessage.of({ msg }) });
    }
    rows = applyChangedRows(rows, changed);
    // A copy, as forms change the entities they are given.
    const copy = CopyHelper.deepCopyArray(rows) as Message[];
    return DaoQueryResponse.of({ ...answer, changed: undefined, full: copy });
  };
}
