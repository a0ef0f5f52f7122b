import type { Observable } from 'rxjs';
import { EntityDisplay } from '#api/messages/data-access';
import type { Clock } from '#foundation/clock';
import type { IEvent, Remover } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import { call, describeService, observable, oneWay } from '#foundation/contract/messaging';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';

interface SharedDisplay {
  readonly overwrite: boolean;
  readonly display: EntityDisplay;
}

export interface SharedDisplays {
  readonly types: readonly SharedDisplay[];
}

/** Names that the shell and the page have learnt. */
abstract class EntityDisplayBridge {
  abstract onEntityDisplays(): Observable<SharedDisplays>;
  abstract getNativeEntityDisplays(): Promise<SharedDisplays>;
  abstract addEntityDisplays(displays: SharedDisplays): void;
}

const rebuild = ({ types }: SharedDisplays): SharedDisplays => ({
  types: types.map(({ overwrite, display }) => ({
    overwrite: !!overwrite,
    display: EntityDisplay.of(display),
  })),
});

export const entityDisplayBridgeDescription = describeService(EntityDisplayBridge, 'entityDisplays', {
  onEntityDisplays: observable({ result: rebuild }),
  getNativeEntityDisplays: call({ result: rebuild }),
  addEntityDisplays: oneWay({ args: [rebuild] }),
});

/** The cache of the page, which also says what is new in it. */
interface Cache extends Pick<EntityDisplayService, 'get'> {
  readonly onAdded: IEvent<readonly EntityDisplay[]>;
  /** Tells only the views. */
  add(display: EntityDisplay): boolean;
}

const log = getLogger('NativeEntityDisplayService');
/** The short name follows from the others, and is no reason to draw anything anew. */
const compared = [
  'fullDisplay',
  'mimeType',
  'rights',
  'cssClass',
  'durationMs',
  'imageAttachmentId',
] as const satisfies readonly (keyof EntityDisplay)[];

/** What the page learns the shell knows a moment later, and the other way round. */
export class NativeEntityDisplayService {
  private readonly pending = new Map<string, SharedDisplay>();
  private readonly removers: Remover[];

  constructor(
    private readonly cache: Cache,
    private readonly bridge: EntityDisplayBridge,
    private readonly clock: Clock,
  ) {
    const subscription = bridge.onEntityDisplays().subscribe({
      next: (displays) => this.updateFromNative(displays),
      error: (error) => log.reason('Displays of the shell', error)(),
    });
    this.removers = [
      () => subscription.unsubscribe(),
      cache.onAdded.on((added) => {
        for (const display of added) this.broadcast({ overwrite: true, display });
      }),
    ];
    bridge.getNativeEntityDisplays().then(
      (displays) => this.updateFromNative(displays),
      (error) => log.reason('Displays of the shell', error)(),
    );
  }

  updateFromNative({ types }: SharedDisplays): void {
    const news = types.filter(({ display }) => {
      const known = this.cache.get(display.type ?? '', display.id);
      return !known || compared.some((name) => known[name] !== display[name]);
    });
    const inOrder = [
      ...news.filter(({ overwrite }) => overwrite),
      ...news.filter(({ overwrite }) => !overwrite),
    ];
    for (const { display } of inOrder) this.cache.add(display);
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }

  private broadcast(shared: SharedDisplay): void {
    const { type, id } = shared.display;
    if (!this.pending.size) this.clock.after(1, () => this.send());
    this.pending.set(`${type} ${id}`, shared);
  }

  private send(): void {
    const types = [...this.pending.values()];
    this.pending.clear();
    this.bridge.addEntityDisplays({ types });
  }
}
