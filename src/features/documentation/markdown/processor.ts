import remarkDirective from 'remark-directive';
import remarkFrontmatter from 'remark-frontmatter';
import remarkGfm from 'remark-gfm';
import remarkParse from 'remark-parse';
import { unified } from 'unified';
import { CustomElementTransform } from './custom-elements';
import { directiveTransform } from './directives';
import { headingIds } from './heading-ids';

/** Reads markdown with tables, front matter, and our own blocks and examples. */
export const createProcessor = () =>
  unified()
    .use(remarkParse)
    .use(remarkFrontmatter, ['yaml'])
    .use(remarkGfm)
    .use(remarkDirective)
    .use(headingIds)
    .use(CustomElementTransform)
    .use(directiveTransform);

export type Processor = ReturnType<typeof createProcessor>;
