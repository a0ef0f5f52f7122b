import { Component, computed, inject, input } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { injectRequest } from '#ui/frame/shared/request';
import { DialogService } from '#ui/widgets/dialog';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { SettingComponent } from '../shared/setting.component';
import { secondFactorApp } from './second-factor-app';
import { type SecondFactor, type SecondFactorKind, secondFactorsOf } from './second-factors';

/** With what the user proves a login, beside the password. */
@Component({
  selector: 'second-factor-list',
  imports: [SettingComponent, TooltipDirective, TranslatePipe],
  host: { class: 'settings' },
  template: `
    <ui-setting label="settings.secondFactor" hint="settings.secondFactor.hint">
      <div class="line">
        @for (kind of mayChange(); track kind) {
          <button #create class="btn" type="button" (click)="open(create, kind)">
            <i [class]="'icon icon-' + icons[kind]" aria-hidden="true"></i>
            {{ 'settings.secondFactor.' + kind | translate }}
          </button>
        }
      </div>
    </ui-setting>
    @for (method of methods.all(); track method.kind + method.id) {
      <ui-setting [text]="method.name" [note]="(method.active ? 'settings.secondFactor.active' : 'settings.secondFactor.inactive') | translate">
        @if (mayChange().includes(method.kind)) {
          <div class="line">
            @if (!method.active) {
              <button #activate class="btn" type="button" (click)="open(activate, method.kind, method.id)">
                {{ 'settings.secondFactor.activate' | translate }}
              </button>
            }
            <button
              class="btn btn-icon btn-quiet"
              type="button"
              [text-tooltip]="'generic.delete' | translate"
              [disabled]="request.running()"
              (click)="remove(method)"
            >
              <i class="icon icon-delete" aria-hidden="true"></i>
            </button>
          </div>
        }
      </ui-setting>
    }
  `,
  styles: '.line { flex-wrap: wrap; }',
})
export class SecondFactorListComponent {
  readonly userId = input.required<number>();
  /** The kinds that may be created and removed. */
  readonly mayChange = input<readonly SecondFactorKind[]>([]);

  private readonly app = inject(AppRef);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  protected readonly request = injectRequest();
  protected readonly icons = { Otp: 'qr', Email: 'mail' };
  protected readonly methods = secondFactorsOf(this.userId);
  readonly hasActive = computed(() => this.methods.all().some(({ active }) => active));

  protected open(anchor: HTMLElement, kind: SecondFactorKind, id?: number): void {
    const settings = { kind, id };
    void this.app.openAssociatePopup(anchor, 'second-factor', secondFactorApp, settings);
  }

  protected async remove(method: SecondFactor): Promise<void> {
    if (!(await this.ask('settings.secondFactor.remove', method.name))) return;
    await this.request.run(() => this.methods.remove(method), 'secondFactor.failed');
  }

  private ask(key: string, name: string): Promise<boolean> {
    return this.dialogs.ask({
      title: this.texts.getTranslation(`${key}.question`, [name]),
      text: this.texts.getTranslation(`${key}.text`),
      confirm: this.texts.getTranslation(`${key}.confirm`),
      cancel: this.texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
  }
}
