import { Component } from '@angular/core';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { isWebAddress, openUrlOnCall, urlPlaceholders } from '../contract/open-url-on-call';
import { bindPart, bindStored } from '../shared/binding';
import { SettingChoiceComponent, SettingSwitchComponent } from '../shared/setting-controls.component';
import { SettingTextComponent } from '../shared/setting-text.component';

/** Which page opens when somebody calls. */
@Component({
  selector: 'open-url-on-call',
  imports: [
    SettingChoiceComponent,
    SettingSwitchComponent,
    SettingTextComponent,
    TooltipDirective,
    TranslatePipe,
  ],
  template: `
    <setting-text
      #address
      label="settings.openUrl"
      hint="settings.openUrl.hint"
      type="url"
      placeholder="settings.openUrl.example"
      [maxLength]="2000"
      [check]="check"
      [binding]="url"
    />
    <dl class="setting">
      @for (placeholder of placeholders; track placeholder.term) {
        <div class="line">
          <dt>
            <button
              type="button"
              [text-tooltip]="'settings.openUrl.insert' | translate"
              (mousedown)="$event.preventDefault()"
              (click)="address.insert(placeholder.term)"
            >
              <code>{{ placeholder.term }}</code>
            </button>
          </dt>
          <dd class="muted">{{ 'settings.openUrl.' + placeholder.name | translate }}</dd>
        </div>
      }
    </dl>
    <setting-choice label="settings.openUrl.trigger" [options]="triggers" [binding]="trigger" />
    <setting-switch label="settings.openUrl.onlyExternal" [binding]="onlyExternal" />
    <setting-switch label="settings.openUrl.onlyGroupRoutes" [binding]="onlyGroupRoutes" />
  `,
  styles: `
    dl { margin: 0; display: grid; gap: var(--space-1); }
    dd { margin: 0; }
    button { color: var(--accent); cursor: pointer; }
  `,
})
export class OpenUrlOnCallComponent {
  private readonly setting = bindStored(openUrlOnCall);
  protected readonly url = bindPart(this.setting, 'url');
  protected readonly trigger = bindPart(this.setting, 'trigger');
  protected readonly onlyExternal = bindPart(this.setting, 'onlyExternal');
  protected readonly onlyGroupRoutes = bindPart(this.setting, 'onlyGroupRoutes');

  protected readonly placeholders = urlPlaceholders;
  protected readonly triggers = (['ringing', 'accept'] as const).map((value) => ({
    value,
    labelKey: `settings.openUrl.${value}`,
  }));
  protected readonly check = (url: string) =>
    !url || isWebAddress(url) ? undefined : 'settings.openUrl.invalid';
}
