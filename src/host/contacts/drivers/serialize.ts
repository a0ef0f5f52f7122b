import { Observable } from 'rxjs';
import { PromiseHelper } from '#foundation/contract/promises';
import type { LocalAddressbookProvider } from '../service/provider';

/** Other programs and accounts answer one search after the other; one that nobody waits for any more is left out. */
export function serializeSearchRequests(provider: LocalAddressbookProvider): LocalAddressbookProvider {
  const queue = PromiseHelper.serialize();
  return {
    readyToUse: provider.readyToUse,
    findAddressbooks: (force) => provider.findAddressbooks(force),
    findByText: (...args) =>
      new Observable((subscriber) => {
        const search = async () => {
          if (subscriber.closed) return;
          await new Promise<void>((resolve) => {
            const running = provider.findByText(...args).subscribe(subscriber);
            running.add(resolve);
          });
        };
        void queue.invoke(search);
      }),
    findByNumber: (...args) => queue.invoke(() => provider.findByNumber(...args)),
    updateNumberContext: (context) => provider.updateNumberContext(context),
    reconfigure: (config) => provider.reconfigure(config),
    performAction: (action) => provider.performAction(action),
    onDestroy: () => provider.onDestroy(),
  };
}
