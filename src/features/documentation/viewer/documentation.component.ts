import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  effect,
  inject,
  inputBinding,
  signal,
  viewChild,
} from '@angular/core';
import { AppRef } from '#ui/frame/contract/layout';
import { AppFromUrlOpenerService } from '#ui/frame/contract/url-apps';
import { TranslatePipe } from '#ui/widgets/translate';
import {
  type DocumentationSettings,
  type DocumentationView,
  documentationTocApp,
} from '../contract/documentation-app';
import { MarkdownBlockComponent } from '../render/markdown-block.component';
import type { MarkdownNavigateEvent } from '../render/markdown-inline.component';
import { DocumentationSearchComponent } from './documentation-search.component';
import { isDocuUrl, parseDocuUrl } from './links';
import { OverviewComponent } from './overview.component';
import { DocumentationReader } from './reader';
import { SearchResultsComponent } from './search-results.component';
import { DocumentationTocComponent } from './toc.component';

/** From here on, the table of contents stands beside the topic. */
const wide = 900;

/** The handbook: an overview, search, and one topic at a time. */
@Component({
  selector: 'docu-app',
  imports: [
    DocumentationTocComponent,
    MarkdownBlockComponent,
    OverviewComponent,
    SearchResultsComponent,
    TranslatePipe,
  ],
  providers: [DocumentationReader],
  host: {
    '[class.is-wide]': 'isWide()',
    '(wheel)': 'reader.release()',
    '(pointerdown)': 'reader.release()',
    '(keydown)': 'reader.release()',
  },
  template: `
    @if (!reader.isReady() || (reader.selectedFile() && !reader.article())) {
      <div class="empty"><span class="spinner" role="status" [attr.aria-label]="'generic.loading' | translate"></span></div>
    } @else if (reader.selectedFile()) {
      @if (reader.article(); as article) {
        @if (article.tree; as tree) {
          @if (isWide() && !tocApp()) {
            <documentation-toc [toc]="reader.toc()" [selected]="reader.selectedChapter()" (chapterOnClick)="reader.scrollToChapter($event)" />
          }
          <div class="page" #page>
            @if (article.title) {
              <h1 class="display">{{ article.title }}</h1>
              <p class="muted lead">{{ article.description }}</p>
            }
            <article
            md-block
            [markdownTree]="tree"
            [searchTerm]="reader.term()"
            [selectedFile]="article.file"
            (navigate)="onNavigate($event)"
          ></article>
          </div>
        } @else {
          <p class="empty muted" role="status">{{ 'documentation.missing' | translate }}</p>
        }
      }
    } @else if (reader.term()) {
      <docu-search-results [reader]="reader" />
    } @else {
      <docu-overview [reader]="reader" />
    }
  `,
  styleUrl: './documentation.component.css',
})
export class DocumentationComponent implements DocumentationView {
  private readonly app = inject<AppRef<DocumentationSettings>>(AppRef);
  private readonly links = inject(AppFromUrlOpenerService);
  readonly reader = inject(DocumentationReader);
  private readonly page = viewChild<string, ElementRef<HTMLElement>>('page', { read: ElementRef });
  protected readonly tocApp = computed(() => this.app.layoutManager.getAppRef(documentationTocApp.name));
  protected readonly isWide = () => this.app.visibleSize().width >= wide;

  constructor() {
    this.app.setTitleFunctions({ queryPending: this.reader.search.searchPending });
    this.app.setStickyTop({
      stickyType: DocumentationSearchComponent,
      stickyHeightByLayoutType: signal({ Small: 50, Medium: 50, Large: 50 }),
      bindings: [inputBinding('reader', () => this.reader)],
    });
    effect(() => this.updateTitle(this.reader.article()?.title));
    afterRenderEffect((onCleanup) => {
      const page = this.page()?.nativeElement;
      if (!page) return;
      const observer = new ResizeObserver(() => this.reader.measure());
      observer.observe(page);
      onCleanup(() => observer.disconnect());
    });
  }

  open(file?: string, chapter?: string): void {
    this.reader.open(file, chapter);
  }

  protected onNavigate({ url }: MarkdownNavigateEvent): void {
    const place = isDocuUrl(url) ? parseDocuUrl(url) : undefined;
    if (place) this.reader.open(place.file, place.chapter);
    else if (/^\?app=/.test(url)) void this.links.openAppFromUrl(url);
    else if (!this.links.openMyUrl(url)) open(url, '_blank', 'noopener,noreferrer');
  }

  /** A small window has no other place for the topic's name. */
  private updateTitle(title: string | undefined): void {
    if (title && this.app.viewPortInfo().smallOrPrint)
      this.app.setTitle('generic.appTitle.any', title, 'icon-help');
    else this.app.setTitle('app.documentation', undefined, 'icon-help');
  }
}
