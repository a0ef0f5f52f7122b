import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import type { CallCenterConfigClientService } from '#api/clients/entities';
import { ApiClientError } from '#api/contract/api-client-error';
import { DaoQueryResponse, DaoUpdateResponse } from '#api/contract/entities';
import { CallCenterConfig } from '#api/messages/call-statistics';
import type { SettingsStoreService } from '#ui/frame/contract/settings-store';
import { CcConfigServiceImpl } from './config-service';
import { configFromServer } from './dashboard-config';
import { createItem } from './items';

it('sends of a dashboard only what somebody has changed, and shows it at once', async () => {
  const known = CallCenterConfig.of({ id: 7, name: 'Tag', groupsIds: [2], json: '{"items":[],"more":1}' });
  const stored = new BehaviorSubject(DaoQueryResponse.of({ full: [known] }));
  const update = vi.fn(async () => DaoUpdateResponse.of({ success: true, ids: [7] }));
  const client = {
    api: { permanentSubscription: (source: () => unknown) => source() },
    observeQuery: () => stored,
    update,
  };
  const store = { dataEvent: () => ({}) };
  const service = new CcConfigServiceImpl(
    client as unknown as CallCenterConfigClientService,
    store as unknown as SettingsStoreService,
  );
  service.register();
  const shown = () => service.configs.value![0]!;

  await service.saveConfig({ ...shown(), name: 'Nacht' });
  expect(update).toHaveBeenLastCalledWith(expect.objectContaining({ ids: [7], updateFields: ['name'] }));
  await service.saveConfig({ ...shown(), items: [createItem('Summary')] });
  expect(update).toHaveBeenLastCalledWith(expect.objectContaining({ updateFields: ['json'] }));
  expect(shown()).toMatchObject({ name: 'Nacht', items: [{ type: 'Summary' }], stored: { more: 1 } });

  await service.deleteConfig(7);
  expect(service.configs.value).toEqual([]);

  // The line broke before the answer, and the dashboard was made all the same.
  const created = { ...configFromServer(known), id: 0 };
  update.mockRejectedValueOnce(new ApiClientError('Disconnect'));
  await expect(service.saveConfig(created)).rejects.toThrow();
  stored.next(DaoQueryResponse.of({ full: [CallCenterConfig.of({ ...known, id: 8 })] }));
  await service.saveConfig(created);
  expect(update).toHaveBeenLastCalledWith(expect.objectContaining({ requestType: 'Update', ids: [8] }));
});
