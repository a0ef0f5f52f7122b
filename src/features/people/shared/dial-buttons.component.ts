import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { CallControlSettingsService } from '#features/calls/contract/call-control-settings';
import { CallInitiationHelper } from '#features/calls/contract/call-initiation';
import { deviceTypeIcons } from '#features/calls/shared/dial-target';
import { PhoneNumberService } from '#features/timeline/contract/phone-numbers';
import type { MediaStreamType } from '#features/webrtc/contract/media';
import { ClipboardButtonComponent } from '#ui/forms/shared/clipboard-button.component';
import { AccessCheckerService } from '#ui/frame/contract/access-checker';
import { AppSettingsService } from '#ui/frame/contract/app-settings';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { UiModeService } from '#ui/frame/contract/ui-mode';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';

/** Calls a number, with or without a picture, or hands it to the telephone program of this device. */
@Component({
  selector: 'dial-buttons',
  imports: [ClipboardButtonComponent, TooltipDirective, TranslatePipe],
  host: { style: 'display: contents' },
  template: `
    <button
      #audio
      class="btn btn-solid"
      type="button"
      [disabled]="!canCall()"
      [attr.aria-busy]="!!waiting()"
      [title]="deviceOffline() ? ('app.dial-card.deviceOffline' | translate) : ''"
      (click)="call('Audio')"
    >
      <i class="icon" [class]="icon()" aria-hidden="true"></i>{{ 'dial.call' | translate }}
    </button>
    @if (hasVideo()) {
      <button
        class="btn btn-icon"
        type="button"
        [disabled]="!canCall()"
        [text-tooltip]="'people.call.video' | translate"
        (click)="call('Video')"
      >
        <i class="icon icon-video" aria-hidden="true"></i>
      </button>
    }
    @if (dialWithOs()) {
      @if (telLink(); as url) {
        <a class="btn btn-icon" [href]="url" [text-tooltip]="'people.call.os' | translate">
          <i class="icon icon-mobile" aria-hidden="true"></i>
        </a>
      } @else if (internal()) {
        <button
          class="btn btn-icon"
          type="button"
          disabled
          [attr.aria-label]="'people.call.os' | translate"
          [title]="'app.dial-card.dialWithOs.phoneNumberIsInternal' | translate"
        >
          <i class="icon icon-mobile" aria-hidden="true"></i>
        </button>
      }
    }
    @if (showCopyNumber()) {
      <clipboard-button [text]="phoneNumberToCall() ?? ''" (onError)="reportCopyFailure($event)" />
    }
    @if (asksForReason()) {
      <input
        #reason
        class="input reason"
        maxlength="100"
        [disabled]="!!failure()"
        [placeholder]="'app.dial-card.call-justification' | translate"
        [attr.aria-label]="'app.dial-card.call-justification' | translate"
        [title]="'app.dial-card.call-justification.description' | translate"
        [value]="justification()"
        (input)="justification.set(reason.value)"
        (keydown.enter)="call('Audio')"
      />
    }
  `,
  styles: '.reason { order: 1; flex-basis: 100%; }',
})
export class DialButtonsComponent {
  readonly phoneNumberToCall = input<string>();
  readonly disable = input(false);
  /** Lets the user say why, which colleagues see while it rings. */
  readonly callJustificationEnabled = input(false, { transform: booleanAttribute });
  readonly showCopyNumber = input(false, { transform: booleanAttribute });
  /** A call has been asked for. */
  readonly onInitiateCall = output();
  readonly onInitiateCallSuccess = output();

  private readonly destroyRef = inject(DestroyRef);
  private readonly calls = inject(CallInitiationHelper);
  private readonly notifications = inject(NotificationService);
  private readonly rights = inject(RightsService);
  private readonly features = inject(AccessCheckerService);
  private readonly numbers = inject(PhoneNumberService, { optional: true });
  private readonly settings = inject(CallControlSettingsService);
  private readonly device = dataEventToSignal(this.settings.callDeviceSettings);
  private readonly available = dataEventToSignal(this.settings.availableCallDeviceSettings);
  private readonly simpleUi = dataEventToSignal(inject(UiModeService).simpleUi);
  protected readonly dialWithOs = dataEventToSignal(inject(AppSettingsService).dialWithOs);
  protected readonly waiting = dataEventToSignal(this.calls.waiting.onChange);
  protected readonly failure = dataEventToSignal(this.calls.failure.onChange);
  protected readonly deviceOffline = computed(() => !!this.device() && !this.device()?.type);
  /** From what the user calls, unless that is this application itself. */
  protected readonly icon = computed(() => {
    const { type = 'WebRTC' } = this.device() ?? {};
    return type === 'WebRTC' ? 'icon-phone' : deviceTypeIcons[type];
  });
  protected readonly canCall = computed(
    () =>
      !this.disable() &&
      !this.deviceOffline() &&
      !!this.phoneNumberToCall()?.trim() &&
      (!this.waiting() || this.calls.isEmergency(this.phoneNumberToCall())),
  );
  protected readonly hasVideo = computed(
    () =>
      this.device()?.type === 'WebRTC' &&
      this.rights.hasRight('VideoCalls') &&
      !!this.available()?.webRtcTypes.includes('Video'),
  );

  /** On a card it counts whose number it is; while somebody types, only what it looks like. */
  private readonly ownership = resource({
    params: () => this.phoneNumberToCall()?.trim() || undefined,
    loader: async ({ params }) => {
      if (!this.numbers) return false;
      return this.callJustificationEnabled()
        ? this.numbers.isInternalNumber(params)
        : !(await this.numbers.isPublicNumber(params));
    },
  });
  protected readonly internal = computed(() => this.ownership.hasValue() && this.ownership.value());
  /** Nobody outside the company's telephony knows its internal numbers. */
  protected readonly telLink = computed(() => {
    const number = this.phoneNumberToCall()?.replaceAll(/[^\d+*#]/g, '');
    return number && !this.disable() && !this.internal() ? `tel:${encodeURIComponent(number)}` : undefined;
  });
  protected readonly justification = signal('');
  protected readonly asksForReason = computed(
    () =>
      this.callJustificationEnabled() &&
      this.internal() &&
      !this.simpleUi() &&
      this.rights.hasRight('AdminCallJournal') &&
      this.features.isEnabled({ name: 'callJustification' }) &&
      this.features.hasMinApiVersion('2.2.246'),
  );

  private readonly audio = viewChild.required<ElementRef<HTMLElement>>('audio');
  private readonly isAwaited = signal(false);

  constructor() {
    afterRenderEffect(() => {
      if (!this.isAwaited() || !this.canCall()) return;
      this.isAwaited.set(false);
      this.audio().nativeElement.focus();
    });
  }

  /** The next Enter calls; where the number is not known yet, the keyboard comes with it. */
  focus(): void {
    this.isAwaited.set(true);
  }

  protected reportCopyFailure(error: unknown): void {
    this.notifications.publishError(error, { key: 'app.clipboard.copy.failed' });
  }

  call(type: MediaStreamType): void {
    const justification = this.asksForReason() ? this.justification().trim() : '';
    this.calls.call(this.phoneNumberToCall(), {
      type,
      justification: justification || undefined,
      started: () => this.onInitiateCall.emit(),
      // Most cards close as soon as it rings.
      success: () => this.destroyRef.destroyed || this.onInitiateCallSuccess.emit(),
    });
  }
}
