import { CdkMenu, CdkMenuItemRadio, CdkMenuTrigger } from '@angular/cdk/menu';
import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  linkedSignal,
  output,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { TranslateService } from '#foundation/contract/texts';
import { AppRef } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { GenericSearchComponent } from '#ui/widgets/search';
import { TooltipDirective } from '#ui/widgets/tooltip';
import { TranslatePipe } from '#ui/widgets/translate';
import { EmojiFinder, type FoundEmoji } from './emoji-finder';
import type { EmojiFinderAppSettings } from './emoji-picker-app';
import { EmojiPreferences } from './emoji-preferences';

const maxFound = 100;
const tones = ['✋', '✋🏻', '✋🏼', '✋🏽', '✋🏾', '✋🏿'];

/** All emojis by group and by name, those that the user likes first. */
@Component({
  selector: 'emoji-finder-app',
  imports: [
    CdkMenu,
    CdkMenuItemRadio,
    CdkMenuTrigger,
    GenericSearchComponent,
    KeyListDirective,
    KeyListItemDirective,
    TooltipDirective,
    TranslatePipe,
  ],
  templateUrl: './emoji-finder-app.component.html',
  styleUrl: './emoji-finder-app.component.css',
})
export class EmojiFinderAppComponent {
  readonly emojiSelection = output<string>();

  private readonly app = inject<AppRef<EmojiFinderAppSettings>>(AppRef);
  private readonly preferences = inject(EmojiPreferences);
  private readonly texts = inject(TranslateService);
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');
  private readonly loaded = resource({ loader: () => EmojiFinder.load(this.texts.usedLanguage) });
  private readonly finder = computed(() => (this.loaded.hasValue() ? this.loaded.value() : undefined));
  private readonly used = dataEventToSignal(
    this.app.appSettings().reaction ? this.preferences.topReactions : this.preferences.topEmojis,
  );

  protected readonly tones = tones;
  protected readonly skinTone = dataEventToSignal(this.preferences.emojiSkinTonePreference, {
    initialValue: 0,
  });
  protected readonly searchTerm = signal('');
  protected readonly recent = computed(() => this.preferences.top(this.used() ?? {}));
  protected readonly groups = computed(() => this.finder()?.groups ?? []);
  protected readonly searching = computed(() => this.searchTerm().trim() !== '');
  protected readonly found = computed(() => this.finder()?.search(this.searchTerm(), maxFound) ?? []);
  /** As many as there is room for. */
  protected readonly columns = signal(1);

  constructor() {
    this.app.setLayoutingPreferences({
      sizes: [{ width: 453, height: 380 }],
      preferPopupPlacement: ['TopRightAligned', 'TopLeftAligned', 'BottomRightAligned', 'BottomLeftAligned'],
      disableScroll: true,
    });
    afterRenderEffect(() => {
      const grid = this.found().length && this.list()?.nativeElement.querySelector('.emojis');
      if (grid) this.columns.set(getComputedStyle(grid).gridTemplateColumns.split(' ').length);
    });
  }

  protected toned({ emoji, skins }: FoundEmoji): string {
    return skins[this.skinTone() - 1] ?? emoji;
  }

  /** The group whose emojis are at the top. */
  protected readonly activeGroup = linkedSignal(() =>
    this.recent().length ? 'recent' : `${this.groups()[0]?.id}`,
  );

  protected followScroll(): void {
    const list = this.list()?.nativeElement;
    if (!list) return;
    const top = list.getBoundingClientRect().top + 1;
    const heads = [...list.querySelectorAll<HTMLElement>('[data-group]')];
    const active = heads.findLast((head) => head.getBoundingClientRect().top <= top)?.dataset.group;
    if (active) this.activeGroup.set(active);
  }

  protected scrollTo(group: string): void {
    this.list()?.nativeElement.querySelector(`[data-group="${group}"]`)?.scrollIntoView({ block: 'start' });
  }
}
