import type { Remover } from '#foundation/contract/events';
import type { EntityDisplayService } from '#ui/frame/contract/entity-display';
import type { ParticipantDisplay } from '../contract/call-model';

type Displays = Pick<EntityDisplayService, 'get' | 'onUpdateByType'>;
type Named = 'Contact' | 'Route';

/** Companies are called by their short name, if they have one. */
export function nameOfEntity(displays: Pick<Displays, 'get'>, type: Named, id: number): string | undefined {
  const { type: kind, shortDisplay, fullDisplay } = displays.get(type, id) ?? {};
  return (kind === 'Company' && shortDisplay) || fullDisplay;
}

/** Gives parties their names of whom the server has told no more than who they are. */
export class KnownNames {
  private readonly awaited = new Set<string>();
  private readonly removers: readonly Remover[];

  /** A name can come after its call; then there are `news`. */
  constructor(
    private readonly displays: Displays,
    news: () => void,
  ) {
    this.removers = (['Contact', 'Route'] as const).map((type) =>
      displays.onUpdateByType(type, ({ id }) => {
        if (this.awaited.delete(`${type} ${id}`)) news();
      }),
    );
  }

  addTo(party: ParticipantDisplay): ParticipantDisplay {
    const { displayName, anonymous, showRoute, routeId, displayPersonId, displayCompanyId } = party;
    const isLine = showRoute && Number(routeId) > 0;
    const id = Number(isLine ? routeId : displayPersonId || displayCompanyId);
    if (displayName?.trim() || anonymous || !(id > 0)) return party;
    const type = isLine ? 'Route' : 'Contact';
    const name = nameOfEntity(this.displays, type, id);
    if (!name) this.awaited.add(`${type} ${id}`);
    return name ? { ...party, displayName: name } : party;
  }

  destroy(): void {
    for (const remove of this.removers) remove();
  }
}
