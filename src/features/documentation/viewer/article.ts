import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { getLogger } from '#foundation/contract/logging';
import { DocumentationService } from '../contract/documentation-service';
import type { MarkdownTree } from '../contract/markdown';

const log = getLogger('DocumentationComponent');

/** A topic as it is shown; without a tree, it could not be read. */
export interface ShownArticle {
  readonly file: string;
  readonly tree?: MarkdownTree;
  readonly title?: string;
  readonly description?: string;
}

/** The topic of a file, as soon as it is loaded; nothing while it loads. */
export function loadArticle(
  file: Signal<string | undefined>,
  isReady: Signal<boolean | undefined>,
): Signal<ShownArticle | undefined> {
  const service = inject(DocumentationService);
  const article = signal<ShownArticle | undefined>(undefined);
  // Other topics on the list are no reason to read this one again.
  const wantedFile = computed(() => (isReady() ? file() : undefined));
  effect((onCleanup) => {
    const wanted = wantedFile();
    let isWanted = true;
    onCleanup(() => {
      isWanted = false;
    });
    untracked(() => article.set(undefined));
    if (!wanted) return;
    void load(service, wanted).then((loaded) => {
      if (isWanted) article.set(loaded);
    });
  });
  return article;
}

async function load(service: DocumentationService, file: string): Promise<ShownArticle> {
  try {
    const [tree, [about]] = await Promise.all([service.getMarkdownTree(file), service.frontmatter(file)]);
    const faqName = service.questions.find((entry) => entry.file === file)?.name;
    return { file, tree, title: about?.title ?? faqName, description: about?.description };
  } catch (error) {
    log.reason('Not markdown tree found', error, { logErrorAsWarn: true })();
    return { file };
  }
}
