import { booleanAttribute, computed, Directive, inject, input } from '@angular/core';
import { StatusAppService } from '#features/chat/contract/own-status';
import type { PhoneStatus } from '#features/people/contract/presence';
import { dataEventToSignal } from '#ui/frame/contract/signals';

const colours: Partial<Record<PhoneStatus, string>> = {
  Online: 'var(--success)',
  Dnd: 'var(--danger)',
  Talking: 'var(--danger)',
  BusyReworking: 'var(--danger)',
};

/** The button that does with a call what the user's own phone can do now has a rim in the colour of that phone. */
@Directive({ selector: '[phoneRim]', host: { '[style.box-shadow]': 'rim()' } })
export class PhoneRimDirective {
  readonly phoneRim = input(true, { transform: booleanAttribute });

  private readonly status = inject(StatusAppService, { optional: true });
  private readonly phone = this.status && dataEventToSignal(this.status.currentPhoneStatus);
  private readonly ringing = this.status && dataEventToSignal(this.status.currentRingingStatus);
  protected readonly rim = computed(() => {
    if (!this.phoneRim()) return null;
    const rings = this.ringing?.() === 'RingingIncoming';
    const colour = rings ? 'var(--warning)' : (colours[this.phone?.() ?? 'Unknown'] ?? 'var(--text-muted)');
    return `inset 0 0 0 1px color-mix(in oklab, ${colour} 50%, transparent)`;
  });
}
