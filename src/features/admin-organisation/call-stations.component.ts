import { Component, computed, inject } from '@angular/core';
import type { Data } from '#api/contract/messages';
import type { CallTargetDevice, CallTargetRoute } from '#api/messages/active-calls';
import type { VoipCallRow } from '#api/messages/voip-calls';
import { DateHelper } from '#foundation/contract/dates';
import { DurationTextHelper } from '#ui/forms/fields/duration-text';
import { FormStateDirective } from '#ui/forms/fields/form-state.directive';
import { EntityDisplayComponent } from '#ui/forms/shared/entity-display.component';
import { TranslatePipe } from '#ui/widgets/translate';

/** The way of a call: each line that it was offered to, why it went on from the last one, and what rang there. */
@Component({
  selector: 'call-stations',
  imports: [EntityDisplayComponent, TranslatePipe],
  template: `
    @if (stations().length) {
      <h3 class="title">{{ 'voipCall.targets' | translate }}</h3>
      <ol>
        @for (station of stations(); track $index) {
          <li>
            <span class="line">
              @if (station.routeId) {
                <entity-display className="Route" [id]="station.routeId" [fallback]="station.resolvedName ?? ''" />
              } @else {
                <span class="cut">{{ station.resolvedName || station.dialedNumber }}</span>
              }
              <small class="push num">{{ timeOf(station.starttime) }}</small>
            </span>
            @if (station.redirectReason !== 'None') {
              <small>{{ 'callTargetRoute.redirectReason' | translate }}: {{ 'VoipCall.routeRedirectReason.' + station.redirectReason | translate }}</small>
            }
            @if (station.info) { <small>{{ station.info }}</small> }
            <small>{{ 'voipCall.internalRingDuration' | translate }}: {{ durationOf(station.internalRingDuration) }}</small>
            @for (device of station.targetDevices; track $index) {
              <span class="device">
                @if (device.deviceId) {
                  <entity-display className="Device" [id]="device.deviceId" [fallback]="device.displayName ?? ''" />
                } @else {
                  {{ device.displayName }}
                }
                <small>{{ 'CallTargetDeviceParticipationStatus.' + device.status | translate }}</small>
                @for (line of notesOn(device); track $index) { <small class="note">{{ line }}</small> }
              </span>
            }
          </li>
        }
      </ol>
    }
  `,
  styles: `
    ol { display: grid; gap: var(--space-4); margin: var(--space-3) 0 0; padding: 0; list-style: none; }
    li, .device { display: grid; gap: var(--space-1); }
    .device { margin-top: var(--space-1); border-inline-start: 2px solid var(--border); padding-inline-start: var(--space-3); }
    .note { overflow-wrap: anywhere; }
  `,
})
export class CallStationsComponent {
  private readonly form = inject(FormStateDirective).state;
  protected readonly stations = computed((): readonly Data<CallTargetRoute>[] => {
    const [row] = this.form().objects() as readonly Data<VoipCallRow>[];
    return row?.voipCall?.targets ?? [];
  });

  protected timeOf(date: Date | undefined): string {
    return date ? DateHelper.formatTime(date) : '';
  }

  protected durationOf(seconds: number): string {
    return DurationTextHelper.format(seconds * 1000);
  }

  /** Why it ended, and for those who may know it, with what the device spoke to the server. */
  protected notesOn(device: Data<CallTargetDevice>): readonly string[] {
    const { closeReason, closeReasonInfo, peerHostPort, requestUri, userAgent } = device;
    const reason = [closeReason, closeReasonInfo].filter(Boolean).join(': ');
    return [reason, userAgent, requestUri, peerHostPort].flatMap((text) => text?.trim() || []);
  }
}
