import { DestroyRef, Injector, inject } from '@angular/core';
import { DocumentationService } from '#features/documentation/contract/documentation-service';
import { getLogger } from '#foundation/contract/logging';
import { TranslateService } from '#foundation/contract/texts';
import { KeyboardActionService } from '#ui/frame/contract/keyboard';
import { type AppType, LayoutManager } from '#ui/frame/contract/layout';
import { ReloadHelperService } from '#ui/frame/contract/reload';
import { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { TypeRegistryService } from '#ui/frame/contract/type-registry';
import { DialogService } from '#ui/widgets/dialog';

const log = getLogger('DeveloperKeys');

const statisticsApp: AppType = {
  name: 'Statistics',
  load: () => import('./ui-performance-tracker.component').then((file) => file.UiPerformanceTrackerComponent),
};

/** For whoever has to find out what is wrong, often at the telephone: keys that nobody hits by chance. */
export function registerDeveloperKeys(): void {
  const [layout, keyboard] = [inject(LayoutManager), inject(KeyboardActionService)];
  inject(TypeRegistryService).addAppType(statisticsApp);
  const toggleStatistics = () => {
    if (!layout.remove(statisticsApp.name)) {
      void layout.openApp('Popup', statisticsApp.name, statisticsApp);
    }
  };
  const injector = inject(Injector);
  const commands = [
    {
      key: 'd',
      description: 'hotkey.reload-documentation',
      run: () => injector.get(DocumentationService).clear(),
    },
    { key: 's', description: 'hotkey.statistics', run: toggleStatistics },
    { key: 'r', description: 'hotkey.clear-and-reload', run: clearAndReload() },
  ];
  for (const { key, description, run } of commands) {
    const remove = keyboard.register({
      keyBind: { key, ctrlKey: true, altKey: true, shiftKey: true },
      actionType: 'keydown',
      priority: 1000,
      scope: 'Global',
      enableOnInput: true,
      description,
      action: run,
    });
    inject(DestroyRef).onDestroy(remove);
  }
}

function clearAndReload(): () => void {
  const [texts, dialogs] = [inject(TranslateService), inject(DialogService)];
  const [settings, reload] = [inject(SettingsStoreService), inject(ReloadHelperService)];
  const run = async () => {
    const confirmed = await dialogs.ask({
      title: texts.getTranslation('app.reloadAndClearCache'),
      text: texts.getTranslation('app.reloadAndClearCache.text'),
      confirm: texts.getTranslation('app.reloadAndClearCache.confirm'),
      cancel: texts.getTranslation('generic.cancel'),
      tone: 'danger',
    });
    if (!confirmed) return;
    await settings.clear();
    reload.requestReload('ClearCache');
  };
  return () => void run().catch((error) => log.reason('Clear and reload', error)());
}
