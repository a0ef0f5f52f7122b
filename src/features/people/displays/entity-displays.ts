import { Observable } from 'rxjs';
import { basesOfFamilies, layoutOf } from '#api/codec/message';
import type { ApiClientService } from '#api/contract/api-client';
import type { EntityId } from '#api/contract/messages';
import { EntityDisplay } from '#api/messages/data-access';
import { EqualityHelper } from '#foundation/contract/equality';
import { EventDispatcher, type Remover } from '#foundation/contract/events';
import { shownName } from '#foundation/contract/formats';
import { EntityDisplayService } from '#ui/frame/contract/entity-display';
import { iconOfDisplay } from './entity-icons';

/** Where messages of the server carry displays beside what they were asked for. */
const carriers = ['referenced', 'changedData', 'dependendData', 'entityDisplays'];

const isDisplay = (value: unknown): value is EntityDisplay => value instanceof EntityDisplay;

function displaysIn(content: unknown): EntityDisplay[] {
  const fields = (content ?? {}) as Readonly<Record<string, unknown>>;
  return carriers.flatMap((name) => fields[name] ?? []).filter(isDisplay);
}

let bases: ReadonlyMap<string, string> | undefined;

/** All kinds of contacts share their ids, as do those of lines and devices; so they are kept under one name. */
function baseOf(type: string): string {
  bases ??= new Map(
    [...basesOfFamilies()].flatMap((base) =>
      layoutOf(base).members.map((member) => [member.type.className, base.className] as const),
    ),
  );
  return bases.get(type) ?? type;
}

const keyOf = (type: string, id: EntityId) => `${baseOf(type)} ${id}`;

/** Whoever has made an entity has chosen its name, be it one of a million letters. */
function withShownNames(display: EntityDisplay): EntityDisplay {
  const { fullDisplay, shortDisplay } = display;
  const [full, short] = [shownName(fullDisplay), shownName(shortDisplay)];
  const isShown = full === (fullDisplay ?? '') && short === (shortDisplay ?? '');
  return isShown ? display : EntityDisplay.of({ ...display, fullDisplay: full, shortDisplay: short });
}

export class EntityDisplayServiceImpl extends EntityDisplayService {
  private readonly displays = new Map<string, EntityDisplay>();
  private readonly handlers = new Map<string, Set<(display: EntityDisplay) => void>>();
  private readonly added = new EventDispatcher<readonly EntityDisplay[]>();
  /** What was new in an answer, or has changed. */
  readonly onAdded = this.added.expose();
  private readonly stop: Remover;

  constructor(api: Pick<ApiClientService, 'onQueryContentFromServer'>) {
    super();
    this.stop = api.onQueryContentFromServer.on(({ content }) => this.update(displaysIn(content)));
  }

  get(type: string, id: EntityId | undefined): EntityDisplay | undefined {
    const display = id ? this.displays.get(keyOf(type, id)) : undefined;
    return display && [display.type, baseOf(type)].includes(type) ? display : undefined;
  }

  getCssIcon(type: string, id: EntityId | undefined, initial?: string): string | undefined {
    return iconOfDisplay(this.get(type, id) ?? {}) ?? initial;
  }

  update(displays: readonly EntityDisplay[] | undefined): void {
    const changed = (displays ?? []).filter((display) => this.add(display));
    if (changed.length) this.added.trigger(changed);
  }

  /** Answers whether anything is new; nobody but the views is told. */
  add(given: EntityDisplay): boolean {
    const display = withShownNames(given);
    const { type, id } = display;
    if (!type || !id) return false;
    const key = keyOf(type, id);
    const known = this.displays.get(key);
    // Some answers leave the rights out.
    const entered = display.rights ? display : EntityDisplay.of({ ...display, rights: known?.rights });
    if (EqualityHelper.equals(known, entered)) return false;
    this.displays.set(key, entered);
    for (const name of [key, baseOf(type)]) {
      for (const handler of [...(this.handlers.get(name) ?? [])]) handler(entered);
    }
    return true;
  }

  all(): EntityDisplay[] {
    return [...this.displays.values()];
  }

  onUpdateById(type: string, id: EntityId, handler: (display: EntityDisplay) => void): Remover {
    return this.register(keyOf(type, id), handler);
  }

  onUpdateByType(type: string, handler: (display: EntityDisplay) => void): Remover {
    const base = baseOf(type);
    return this.register(base, (display) => [display.type, base].includes(type) && handler(display));
  }

  observeById(type: string, id: EntityId): Observable<EntityDisplay> {
    return new Observable((subscriber) => {
      const known = this.get(type, id);
      if (known) subscriber.next(known);
      return this.onUpdateById(type, id, (display) => subscriber.next(display));
    });
  }

  destroy(): void {
    this.stop();
  }

  private register(name: string, handler: (display: EntityDisplay) => void): Remover {
    const handlers = this.handlers.get(name) ?? new Set();
    this.handlers.set(name, handlers.add(handler));
    return () => {
      handlers.delete(handler);
      if (!handlers.size && this.handlers.get(name) === handlers) this.handlers.delete(name);
    };
  }
}
