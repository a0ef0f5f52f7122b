import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  effect,
  forwardRef,
  inject,
  linkedSignal,
  signal,
  untracked,
  viewChild,
  viewChildren,
} from '@angular/core';
import { LoginService } from '#api/contract/login';
import { DocuHelpComponent } from '#features/documentation/shared/docu-help.component';
import { systemClock } from '#foundation/clock';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService, textIfKnown } from '#foundation/contract/texts';
import { type AppHooks, AppRef, type ScrollPosition } from '#ui/frame/contract/layout';
import { dataEventToSignal } from '#ui/frame/contract/signals';
import { AppSearchComponent } from '#ui/frame/shared/app-search';
import { FocusHelper } from '#ui/frame/shared/focus-helper';
import { StillMissingComponent } from '#ui/frame/shared/still-missing.component';
import { KeyListDirective, KeyListItemDirective } from '#ui/widgets/key-list';
import { rem } from '#ui/widgets/media';
import { TranslatePipe } from '#ui/widgets/translate';
import type { SectionId } from '../contract/sections';
import { SettingsPage } from '../contract/settings-app';
import { VoipSettingsInfoService } from '../contract/voip-settings';
import { UnsavedBarComponent } from '../shared/unsaved-bar.component';
import { UnsavedSettings } from '../shared/unsaved-settings';
import type { Chapter } from './chapters';
import { offeredChapters } from './offered-chapters';
import { openPrintView, printWord } from './print-view';
import { searchChapters } from './search';
import { SectionComponent } from './section.component';

const searchMsecs = 500;
/** In rem, too narrow for the list of chapters beside the settings. */
const narrow = 43;
/** People read the upper part of a page: what begins there is where they are. */
const readShare = 0.2;

const log = getLogger('UnifiedSettings');

/** Settings that stand among others, though they can be asked for by a name of their own. */
const placeOf: Readonly<Record<string, SectionId>> = {
  oneClickCall: 'dialoutDevice',
  notificationsChat: 'notificationsVisual',
  conferenceSettings: 'activeCallsSettings',
};

interface Place {
  readonly section: string;
  readonly offset: number;
}

/** All settings on one long page, with a list of its chapters. */
@Component({
  selector: 'unified-settings-app',
  imports: [
    AppSearchComponent,
    DocuHelpComponent,
    KeyListDirective,
    KeyListItemDirective,
    SectionComponent,
    StillMissingComponent,
    TranslatePipe,
    UnsavedBarComponent,
  ],
  providers: [{ provide: SettingsPage, useExisting: forwardRef(() => UnifiedSettingsAppComponent) }],
  host: { '[class.is-narrow]': 'isNarrow()' },
  templateUrl: './unified-settings-app.component.html',
  styleUrl: './unified-settings-app.component.css',
})
export class UnifiedSettingsAppComponent extends SettingsPage implements AppHooks {
  protected readonly app = inject(AppRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly texts = inject(TranslateService);

  private readonly login = inject(LoginService);

  readonly opened = signal({ profileOnly: false });
  private readonly unsaved = inject(UnsavedSettings);
  readonly profileOnly = signal(false);
  readonly searchTerm = signal('');

  /** Many chapters are there only with it. */
  protected readonly telephony = dataEventToSignal(inject(VoipSettingsInfoService).voipSettingsInfo);
  protected readonly chapters = offeredChapters(this.profileOnly);
  /** Counts what appears on the page during a search, which may be what is searched for. */
  private readonly news = signal(0);
  protected readonly found = computed(() => {
    this.news();
    return searchChapters(this.chapters(), this.searchTerm(), {
      names: (id) => `${this.texts.getTranslation(`settings.section.${id}`)} ${this.keywordsOf(id)}`,
      contents: (id) => this.blockOf(id)?.querySelector('.card')?.textContent ?? '',
    });
  });
  protected readonly foundCount = computed(() => this.found().flatMap(({ subs }) => subs).length);
  private readonly foundIds = computed(
    () => new Set(this.found().flatMap(({ id, subs }) => [id, ...subs.map((section) => section.id)])),
  );

  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');
  private readonly list = viewChild.required<ElementRef<HTMLElement>>('list');
  private readonly sections = viewChildren(SectionComponent);
  /** Before, nothing stands where it will stay. */
  private readonly complete = computed(
    () => this.sections().length > 0 && this.sections().every((section) => section.loaded()),
  );
  private readonly wanted = signal<string | undefined>(undefined);
  /** Stays when something in the telephony settings changes, which decides which chapters there are. */
  protected readonly selectedSection = linkedSignal<readonly Chapter[], string | undefined>({
    source: this.chapters,
    computation: ([first], previous) => previous?.value ?? first?.id,
  });

  constructor() {
    super();
    this.app.setTitle('app.myAccount', undefined, 'icon-settings');
    this.app.setTitleFunctions({ supportsSearch: true });
    const holdsInput = computed(() => this.unsaved.of(0).length > 0);
    effect(() => this.app.closeProhibited.set(holdsInput()));
    effect(() => this.app.setAppNotificationInfo(holdsInput() || !!this.telephony()?.statusModified));
    this.followSearch();
    afterRenderEffect(() => {
      if (!this.complete() || untracked(this.wanted)) return;
      this.app.scrollToLastScrollPosition();
      this.isOpen = true;
    });
    // On phones, most chapters lie beside the window. What the next effect chooses has to be drawn first.
    afterRenderEffect(() => {
      const current = this.selectedSection() && this.list().nativeElement.querySelector('[aria-current]');
      if (current) current.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    });
    afterRenderEffect(() => {
      const section = this.complete() && this.wanted();
      if (section) untracked(() => this.scrollNow(section));
    });
    inject(DestroyRef).onDestroy(this.app.registerOnScroll(() => this.followScrolling()));
    // Lists in the sections above fill up later; in a narrower window, all of them get longer.
    const growth = new ResizeObserver(() => {
      if (this.chosen) {
        this.blockOf(untracked(this.selectedSection) ?? '')?.scrollIntoView({ block: 'start' });
        return;
      }
      if (!this.place) return;
      const position = this.customScrollPosToPixel(this.place);
      this.content().nativeElement.scrollTo({ ...position, behavior: 'instant' });
      // This has ended the browser's own way to what gets the keyboard as it appears.
      this.entered?.scrollIntoView({ block: 'nearest' });
      this.entered = undefined;
    });
    afterNextRender(() => growth.observe(this.content().nativeElement.firstElementChild!));
    inject(DestroyRef).onDestroy(() => growth.disconnect());
  }

  /** Asked each time, as the size of texts is no signal. */
  protected isNarrow(): boolean {
    return this.app.visibleSize().width < narrow * rem();
  }

  scrollElement(): ElementRef<HTMLElement> {
    return this.content();
  }

  /** A position means a section, as those above it may be other ones tomorrow. */
  pixelToCustomScrollPos({ top = 0 }: ScrollPosition): Place | undefined {
    if (!untracked(this.complete)) return undefined;
    const { scrollTop, clientHeight } = this.content().nativeElement;
    const pixels = Math.min(top, scrollTop);
    const blocks = [...this.blocks()].filter((block) => block.offsetTop <= pixels + clientHeight * readShare);
    const block = blocks.at(-1);
    return { section: block?.dataset.settings ?? '', offset: pixels - (block?.offsetTop ?? 0) };
  }

  customScrollPosToPixel(place: unknown): ScrollPosition | undefined {
    if (!untracked(this.complete)) return undefined;
    const { section, offset } = place as Place;
    return { top: (this.blockOf(section)?.offsetTop ?? 0) + offset };
  }

  showProfileOnly(profileOnly: boolean): void {
    this.opened.set({ profileOnly });
    // What is typed in another section would go with it.
    this.profileOnly.set(profileOnly && this.unsaved.of(0).every(({ isInProfile }) => isInProfile));
  }

  scrollTo(section: string): void {
    this.wanted.set(placeOf[section] ?? section);
  }

  protected isShown(id: string): boolean {
    return this.foundIds().has(id as never);
  }

  protected isSelected({ id, subs }: Chapter): boolean {
    return [id, ...subs.map((section) => section.id)].includes(this.selectedSection() as never);
  }

  private scrollNow(wanted: string): void {
    this.wanted.set(undefined);
    // The headline of a section without neighbours is that of its chapter.
    const chapter = this.chapters().find(({ subs }) => subs.length === 1 && subs[0]?.id === wanted);
    const section = chapter?.id ?? wanted;
    const block = this.blockOf(section);
    if (!block) {
      log.w(`Can't scroll to unknown section ${section}`)();
      return;
    }
    this.selectedSection.set(section);
    this.chosen = true;
    // On a long way, a click would meet what passes by.
    const isNear = Math.abs(block.getBoundingClientRect().top) < innerHeight;
    block.scrollIntoView({ behavior: this.isOpen && isNear ? 'smooth' : 'instant', block: 'start' });
    this.isOpen = true;
    // From here, the keyboard goes on, unless the page was late and one writes in what was opened meanwhile.
    const { activeElement } = document;
    if (this.element.contains(activeElement) || !FocusHelper.isTextField(activeElement))
      block.focus({ preventScroll: true });
  }

  /** Whoever sees the page already can follow where it goes. */
  private isOpen = false;

  /** Where the user is. */
  private place: Place | undefined;

  /** Near the end of the page, the chosen section can't reach the top. */
  private chosen = false;

  /** What the user has touched last. */
  private used: HTMLElement | undefined;

  /** What has got the keyboard since. */
  private entered: Element | undefined;

  protected use({ target }: Event): void {
    this.chosen = false;
    this.entered = undefined;
    this.used = (target as Element).closest<HTMLElement>('[data-settings]') ?? this.used;
    this.place = this.placeOfUsed() ?? this.place;
  }

  protected enter({ target }: Event): void {
    this.entered = target as Element;
  }

  /** What somebody uses stays where it is, whatever it opens or closes, until it is out of sight. */
  private placeOfUsed(): Place | undefined {
    const { scrollTop, clientHeight } = this.content().nativeElement;
    const { dataset, offsetHeight = 0, offsetTop = 0 } = this.used ?? {};
    const isSeen = offsetTop < scrollTop + clientHeight && offsetTop + offsetHeight > scrollTop;
    return isSeen ? { section: dataset?.settings ?? '', offset: scrollTop - offsetTop } : undefined;
  }

  private followScrolling(): void {
    if (this.chosen) return;
    const place = this.pixelToCustomScrollPos({ top: Number.MAX_VALUE });
    if (!place?.section) return;
    this.place = this.placeOfUsed() ?? place;
    this.selectedSection.set(place.section);
  }

  /** Sections and chapters, from top to bottom. */
  private blocks(): NodeListOf<HTMLElement> {
    return this.content().nativeElement.querySelectorAll<HTMLElement>('[data-settings]:not([hidden])');
  }

  private blockOf(id: string): HTMLElement | undefined {
    return (
      this.content().nativeElement.querySelector<HTMLElement>(`[data-settings="${CSS.escape(id)}"]`) ??
      undefined
    );
  }

  /** What people call it who know it from elsewhere. */
  private keywordsOf(id: string): string {
    return textIfKnown(this.texts, `settings.keywords.${id}`) ?? '';
  }

  /** Typing a word is one search. */
  private followSearch(): void {
    let cancel: (() => void) | undefined;
    const run = () => {
      cancel = undefined;
      const term = untracked(this.app.searchTerm).trim();
      if (term !== printWord) {
        this.searchTerm.set(term);
        return;
      }
      this.app.searchTerm.set('');
      openPrintView(this.login.baseUrl);
    };
    effect(() => {
      this.app.searchTerm();
      cancel ??= systemClock.after(searchMsecs, run);
    });
    inject(DestroyRef).onDestroy(() => cancel?.());
    const watching = new MutationObserver(() => this.news.update((count) => count + 1));
    effect((onCleanup) => {
      if (!this.searchTerm()) return;
      watching.observe(this.content().nativeElement, { subtree: true, childList: true, characterData: true });
      onCleanup(() => watching.disconnect());
    });
  }
}
