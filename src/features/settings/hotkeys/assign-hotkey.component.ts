import { Component, computed, DestroyRef, inject, input, signal, untracked } from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { type Hotkey, HotkeyService } from '#ui/frame/contract/hotkeys';
import { asLabel, hotkeyToLabel, hotkeyToText } from '#ui/frame/shared/hotkey-label';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SettingBinding } from '../shared/binding';
import { guardInput } from '../shared/guard-input';
import { SettingNameComponent } from '../shared/setting.component';
import { hotkeyProblem, isHotkey, pressedHotkey } from './pressed';

/** Keys for one action: whoever is in the field presses them. */
@Component({
  selector: 'assign-hotkey',
  imports: [SettingNameComponent, TooltipDirective, TranslatePipe],
  host: { class: 'setting' },
  template: `
    <setting-name [label]="label()" [hint]="isListening() ? 'settings.hotkey.hint' : hint()" [problem]="problem()" />
    <div class="line">
      <input
        class="input"
        readonly
        [value]="shown()"
        [placeholder]="'settings.hotkey.none' | translate"
        [attr.aria-label]="label() | translate"
        [attr.aria-description]="'settings.hotkey.hint' | translate"
        [attr.aria-invalid]="!!problem() || null"
        (focus)="listen()"
        (blur)="leave()"
        (keydown)="press($event)"
      />
      @if (pressed()) {
        <button
          class="btn btn-icon btn-quiet"
          type="button"
          [disabled]="!!mistake()"
          [text-tooltip]="'generic.save' | translate"
          (click)="store()"
        >
          <i class="icon icon-check" aria-hidden="true"></i>
        </button>
      }
      <button
        class="btn btn-icon btn-quiet"
        type="button"
        [disabled]="!pressed() && !binding().value()"
        [text-tooltip]="((pressed() ? 'generic.undo' : 'settings.hotkey.remove') | translate) + ': ' + (label() | translate)"
        (click)="discard()"
      >
        <i [class]="'icon icon-' + (pressed() ? 'undo' : 'close')" aria-hidden="true"></i>
      </button>
    </div>
  `,
  styles: '.input { width: 13rem; }',
})
export class AssignHotkeyComponent {
  /** Keys of texts. */
  readonly label = input.required<string>();
  readonly hint = input<string>();
  readonly binding = input.required<SettingBinding<string>>();
  /** The keys of all other actions. */
  readonly taken = input<readonly string[]>([]);
  /** Whether the system and other programs leave these keys to us; only asked of those that work everywhere. */
  readonly isFree = input<(hotkey: Hotkey) => Promise<boolean>>();

  private readonly texts = inject(TranslateService);
  private readonly hotkeys = inject(HotkeyService);
  /** Waits until the user keeps or drops it. */
  protected readonly pressed = signal<Hotkey | undefined>(undefined);
  private readonly refused = signal<Hotkey | undefined>(undefined);
  protected readonly mistake = computed(() => {
    const [pressed, own] = [this.pressed(), this.binding().value()];
    if (!pressed || isHotkey(pressed, own)) return undefined;
    if (pressed === this.refused()) return 'settings.hotkey.takenElsewhere';
    const others = this.taken().filter((keys) => keys && keys !== own);
    return hotkeyProblem(pressed, others) ?? (this.hotkeys.isRegistered(pressed) && 'settings.hotkey.taken');
  });
  protected readonly problem = computed(() => {
    const key = this.mistake();
    return key ? { key } : this.binding().problem?.();
  });
  protected readonly shown = computed(() => {
    const pressed = this.pressed();
    return pressed ? hotkeyToLabel(pressed, this.texts) : asLabel(this.binding().value(), this.texts);
  });
  protected readonly isListening = signal(false);
  private resume = () => {};

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leave());
    guardInput({
      // Keys that can't be used go as soon as the field is left.
      isUnsaved: computed(() => !!this.pressed() && !(this.isListening() && this.mistake())),
      isSaving: computed(() => this.binding().processing()),
      save: () => this.store(),
      undo: () => this.pressed.set(undefined),
    });
  }

  /** Meanwhile, keys that do something already only show that they are taken. */
  protected listen(): void {
    this.resume();
    this.resume = this.hotkeys.pause();
    this.isListening.set(true);
  }

  protected leave(): void {
    this.resume();
    this.resume = () => {};
    this.isListening.set(false);
    if (this.mistake()) this.pressed.set(undefined);
  }

  protected press(event: KeyboardEvent): void {
    const hotkey = pressedHotkey(event);
    const [key] = hotkey.keys;
    const isAlone = !hotkey.modifiers.some((name) => name !== 'shift');
    if (key === 'tab' && isAlone) return;
    event.preventDefault();
    event.stopPropagation();
    if (!key || event.repeat) return;
    if (isAlone && key === 'enter') void this.store();
    else if (isAlone && key === 'esc') this.discard();
    else this.pressed.set(hotkey);
  }

  protected discard(): void {
    if (untracked(this.pressed)) this.pressed.set(undefined);
    else void untracked(this.binding).set('');
  }

  protected async store(): Promise<void> {
    const pressed = untracked(this.pressed);
    if (!pressed || untracked(this.mistake)) return;
    const isFree = await untracked(this.isFree)?.(pressed);
    if (untracked(this.pressed) !== pressed) return;
    if (isFree === false) {
      this.refused.set(pressed);
      return;
    }
    void untracked(this.binding).set(hotkeyToText(pressed));
    this.pressed.set(undefined);
  }
}
