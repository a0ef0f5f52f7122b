import '@angular/compiler';
import { setupTestBed } from '@analogjs/vitest-angular/setup-testbed';
import { configure } from '@testing-library/dom';

setupTestBed({ zoneless: true });
// On a busy machine, a popup may take its time to load.
configure({ asyncUtilTimeout: 40_000 });
