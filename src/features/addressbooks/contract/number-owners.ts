import type { Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { LruCache } from '#foundation/lru-cache';
import type {
  EntryAndAdressbookName,
  LocalAddressbookService,
} from '#host/contract/local-addressbook-service';

const log = getLogger('CachingLocalAddressbookService');

interface Known {
  answer?: EntryAndAdressbookName;
  /** Good for as long as the address books are the ones that were asked. */
  state?: number;
  asking?: Promise<EntryAndAdressbookName | undefined>;
}

/** Remembers whose a number is, as views ask for the same ones again and again. */
export class CachingLocalAddressbookService {
  private readonly known = new LruCache<string, Known>(1000);
  private readonly stopListening: Remover;
  /** Another number after each change of the address books. */
  private state = 0;

  constructor(private readonly service: LocalAddressbookService) {
    this.stopListening = service.availableAddressbooks.on(() => this.clearCache());
  }

  async findByNumber(number: string): Promise<EntryAndAdressbookName | undefined> {
    const known = this.known.get(number);
    return known?.state === this.state ? known.answer : this.ask(number);
  }

  /** Answers at once; when more has to be found out first, `onLoaded` says when it is worth asking again. */
  findByNumberCached(number: string, onLoaded?: () => void): EntryAndAdressbookName | undefined {
    const known = this.known.get(number);
    if (known?.state !== this.state) {
      this.ask(number).then(onLoaded, (error) => {
        log.reason('Find the owner of a number', error, { logErrorAsWarn: true })();
        onLoaded?.();
      });
    }
    // What was true a moment ago stays on the screen while it is looked up again.
    return known?.answer;
  }

  clearCache(): void {
    this.state++;
  }

  destroy(): void {
    this.stopListening();
  }

  private ask(number: string): Promise<EntryAndAdressbookName | undefined> {
    const known: Known = this.known.get(number) ?? {};
    this.known.set(number, known);
    const { state } = this;
    known.asking ??= this.service
      .findByNumberUncached(number)
      .then((answer) => {
        known.answer = answer;
        return answer;
      })
      .finally(() => {
        // After a failure, too, or a view that asks again each time would never stop.
        known.state = state;
        known.asking = undefined;
      });
    return known.asking;
  }
}
