import { computed, Injectable, inject } from '@angular/core';
import { VoipSettingsInfoService } from '#features/settings/contract/voip-settings';
import { latestOf } from '#ui/frame/contract/signals';

/** The calls that the server sets up by itself for the user, or to the user. */
@Injectable({ providedIn: 'root' })
export class OwnCallbacks {
  private readonly settings = inject(VoipSettingsInfoService);
  private readonly own = latestOf(() => this.settings.observePerson(0));
  readonly outgoing = computed(() => this.own()?.outgoingCallbacks ?? []);
  readonly incoming = computed(() => this.own()?.incomingCallbacks ?? []);
  readonly count = computed(() => this.outgoing().length + this.incoming().length);
}
