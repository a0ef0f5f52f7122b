import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  untracked,
} from '@angular/core';
import { PresenceService } from '#features/people/contract/presence';
import { systemClock } from '#foundation/clock';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { DialogService } from '#ui/widgets/dialog';
import { TranslatePipe } from '#ui/widgets/translate';
import { UnsavedSettings } from './unsaved-settings';

/** Says what is not saved yet, for as long as that is so, and asks whoever goes elsewhere meanwhile. */
@Component({
  selector: 'unsaved-bar',
  imports: [TranslatePipe],
  host: { class: 'line' },
  template: `
    @if (names(); as names) {
      <span class="grow" role="status">{{ 'settings.unsaved' | translate: names }}</span>
      <button class="btn" type="button" [disabled]="isSaving()" (click)="undo()">
        {{ 'form.discard.confirm' | translate }}
      </button>
      <button
        class="btn btn-solid"
        type="button"
        [attr.aria-busy]="isSaving()"
        [disabled]="isSaving()"
        (click)="save()"
      >
        {{ 'generic.save' | translate }}
      </button>
    }
  `,
  styles: `
    :host {
      /* The sign of a lost connection lies on the lowest line. */
      padding: var(--space-3) var(--space-5) var(--space-4);
      border-top: 1px solid var(--border);
      background: var(--surface);
    }
    :host:empty { display: none; }
    .grow { font-weight: var(--weight-strong); }
    .btn { flex: none; }
  `,
})
export class UnsavedBarComponent {
  /** 0 for the user. */
  readonly personId = input(0);

  private readonly app = inject(AppRef);
  private readonly dialogs = inject(DialogService);
  private readonly texts = inject(TranslateService);
  private readonly unsaved = inject(UnsavedSettings);
  private readonly inputs = computed(() => this.unsaved.of(this.personId()));
  protected readonly names = computed(() => {
    const names = this.inputs().map(({ name }) => this.texts.getTranslation(name));
    return [...new Set(names)].join(', ');
  });
  protected readonly isSaving = computed(() => this.inputs().some((input) => input.isSaving()));

  constructor() {
    // Nobody has to look for the field in which they are typing.
    afterRenderEffect(() => {
      if (this.names()) document.activeElement?.scrollIntoView({ block: 'nearest' });
    });
    const isVisible = computed(() => this.app.layoutInfo().visible);
    // "Later" holds until the user comes back here.
    const isAsked = linkedSignal({ source: isVisible, computation: () => false });
    const me = dataEventToSignal(inject(PresenceService).onOwnGlobalPersonPresence);
    const { layoutManager } = this.app;
    // During a call, people have other things to do, and its view leads back to the page. On a phone, the menu covers it.
    const isLeft = computed(
      () =>
        !isVisible() &&
        !me()?.inCall &&
        !layoutManager.areaVisible('Navigation') &&
        layoutManager.centerAppRef()?.backToTarget() !== this.app,
    );
    const isForgotten = computed(
      () => isLeft() && !isAsked() && this.inputs().some(({ isSaving }) => !isSaving()),
    );
    effect((onCleanup) => {
      if (!isForgotten()) return;
      const ask = () => {
        isAsked.set(true);
        void this.askToSave();
      };
      // What was refused leads back to the page by itself.
      onCleanup(systemClock.after(0, ask));
    });
  }

  /** Whoever goes elsewhere may take for saved what is not. */
  private async askToSave(): Promise<void> {
    const isWanted = await this.dialogs.ask({
      title: this.texts.getTranslation('settings.unsaved', untracked(this.names)),
      text: this.texts.getTranslation('settings.unsaved.text'),
      confirm: this.texts.getTranslation('generic.save'),
      cancel: this.texts.getTranslation('settings.unsaved.later'),
    });
    if (isWanted && !(await this.save())) this.app.focus();
  }

  protected save(): Promise<boolean> {
    return this.unsaved.save(untracked(this.inputs));
  }

  protected undo(): void {
    for (const input of this.inputs()) input.undo();
  }
}
