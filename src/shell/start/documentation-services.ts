import { inject } from '@angular/core';
import { LoginService } from '#api/contract/login';
import { CcHelperService } from '#features/callcenter/contract/configs';
import { DocumentationServiceImpl } from '#features/documentation/content/documentation-service';
import { DocumentationService } from '#features/documentation/contract/documentation-service';
import { MarkdownParser } from '#features/documentation/markdown/markdown-parser';
import { DataEventDispatcher } from '#foundation/contract/events';
import { TranslateService } from '#foundation/contract/texts';
import { NotificationService } from '#ui/frame/contract/notifications';
import { RightsService } from '#ui/frame/contract/rights';
import { type PlacementTable, place, sessionSeats } from '../contract/placement';

/** The handbook. */
export const documentationTable: PlacementTable = [
  place({
    key: DocumentationService,
    seats: sessionSeats.documentation,
    create: () => {
      const texts = inject(TranslateService);
      const dashboards = inject(CcHelperService, { optional: true });
      return new DocumentationServiceImpl({
        texts,
        rights: inject(RightsService),
        notifications: inject(NotificationService),
        parser: new MarkdownParser(() =>
          import('#features/documentation/markdown/processor').then((file) => file.createProcessor()),
        ),
        mayOpenDashboard: dashboards?.callCenterDashboardAccessAllowed ?? new DataEventDispatcher(false),
        login: inject(LoginService),
        fetchText: async (path) => {
          const answer = await fetch(`assets/documentation/${path}`);
          // Many servers answer with the start page where they have no file.
          const isPage = answer.headers.get('Content-Type')?.includes('text/html');
          if (!answer.ok || isPage) throw new Error(`There is no ${path} (${answer.status})`);
          return answer.text();
        },
        query: location.search,
      });
    },
  }),
];
