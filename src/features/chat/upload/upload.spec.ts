import { expect, it, vi } from 'vitest';
import { ChatUploadSlotResponse } from '#api/messages/chat-rooms';
import { SimulatedClock } from '#api/transport/testing';
import type { FinalUploadStatus, UploadProgress } from '#ui/frame/contract/upload';
import { FileUploadServiceImpl } from './file-upload-service';
import type { UploadAnswer } from './http-upload';

const stored = { status: 200, statusText: 'OK', text: '{"documentId":5,"name":"a.txt","mimeDocumentId":6}' };

function setUp(answer: (name: string) => UploadAnswer | Promise<UploadAnswer> = () => stored) {
  const clock = new SimulatedClock();
  let lastSlot = 0;
  const requestChatUploadSlot = vi.fn(async () => {
    const uploadId = `slot${++lastSlot}`;
    const downloadUrl = `https://old.example/vxadata/chatUpload/a%20b.txt?x=1`;
    return ChatUploadSlotResponse.of({ uploadId, key: 'secret', downloadUrl });
  });
  const deleteChatUploadSlot = vi.fn(async () => true);
  const guards = { held: 0 };
  const warnings: unknown[] = [];
  const service = new FileUploadServiceImpl({
    clock,
    client: { requestChatUploadSlot, deleteChatUploadSlot },
    filesUrl: () => 'https://x.example/v2/api/data/',
    logout: {
      preventLogout: () => {
        guards.held++;
        return () => guards.held--;
      },
    },
    texts: { getTranslation: (key) => key },
    notifications: { publishWarn: (lines) => String(warnings.push(lines)) },
    post: (_url, _content, name, onProgress) => {
      onProgress(1);
      return { answer: Promise.resolve(answer(name)), abort: () => {} };
    },
  });
  const results: FinalUploadStatus[] = [];
  let progress: UploadProgress | undefined;
  const options = {
    onFileComplete: (status: FinalUploadStatus) => void results.push(status),
    onUploadProgress: (news: UploadProgress) => {
      progress = news;
    },
  };
  const upload = (...names: string[]) =>
    service.upload(
      names.map((name) => new File(['ab'], name, { type: 'text/plain' })),
      { ...options, previous: progress },
    );
  return {
    service,
    clock,
    upload,
    results,
    guards,
    warnings,
    requestChatUploadSlot,
    deleteChatUploadSlot,
    progress: () => progress,
  };
}

it('uploads files, tells where they are, and keeps the user logged in meanwhile', async () => {
  const { upload, clock, results, guards, progress } = setUp();
  upload('a.txt');
  expect(upload('b.txt').fileCount).toBe(2);
  expect(guards.held).toBe(1);
  await clock.pass(500);
  expect(results).toMatchObject([
    {
      state: 'Completed',
      documentId: 5,
      getUrl: expect.stringMatching(/\/data\/chatUpload\/a%20b\.txt\?id=slot1&key=secret$/),
    },
    { state: 'Completed' },
  ]);
  expect(progress()).toMatchObject({ complete: true, successFileCount: 2, percent: 100 });
  expect(guards.held).toBe(0);
});

it('says which file was refused, and goes on with the others', async () => {
  const refusals: Record<string, UploadAnswer> = {
    'virus.txt': { status: 500, statusText: 'Error', text: 'MALICIOUS FILE DETECTED' },
    'big.txt': { status: 413, statusText: 'Too Large', text: '' },
  };
  const { upload, clock, results, warnings } = setUp((name) => refusals[name] ?? stored);
  upload('virus.txt', 'big.txt', 'c.txt');
  await clock.pass(1000);
  expect(results.map((result) => ('errorMessage' in result ? result.errorMessage : result.state))).toEqual([
    'error.malicious-file-detected',
    'HTTP Error 413 Too Large',
    'Completed',
  ]);
  expect(warnings).toHaveLength(1);
});

it('brings a file again when the line was away, and gives up one that never gets through', async () => {
  const away = { status: 0, statusText: '', text: '' };
  const answers = { 'a.txt': [away, away], 'deleted.txt': Array<UploadAnswer>(10).fill(away) };
  const { upload, clock, results, guards } = setUp((name) => answers[name as 'a.txt'].pop() ?? stored);
  upload('a.txt', 'deleted.txt');
  await clock.pass(2000);
  expect(results.map(({ name, state }) => `${name} ${state}`)).toEqual([
    'a.txt Completed',
    'deleted.txt Failed',
  ]);
  expect(guards.held).toBe(0);
});

it('gives a place back that arrives after the file was taken away', async () => {
  const { service, upload, clock, results, deleteChatUploadSlot } = setUp();
  const { uploadStatus } = upload('a.txt');
  service.abortUploadId(uploadStatus[0]!.entryId);
  await clock.pass(500);
  expect(results.map(({ state }) => state)).toEqual(['Cancelled']);
  expect(deleteChatUploadSlot).toHaveBeenCalledOnce();
});

it('gives up all files after the fourth refusal of a place', async () => {
  const { upload, clock, results, requestChatUploadSlot } = setUp();
  requestChatUploadSlot.mockRejectedValue(new Error('no room'));
  upload('a.txt', 'b.txt');
  await clock.pass(1000);
  expect(results).toMatchObject([{ errorMessage: 'No slot' }, { errorMessage: 'No slot' }]);
  expect(requestChatUploadSlot).toHaveBeenCalledTimes(4);
});

it('lets the user log out although whoever wanted the file fails to take it', async () => {
  const { service, clock, guards } = setUp();
  const onFileComplete = vi.fn(() => {
    throw new Error('closed meanwhile');
  });
  service.upload(new File(['ab'], 'a.txt'), { onFileComplete });
  await clock.pass(500);
  expect(onFileComplete).toHaveBeenCalledOnce();
  expect(guards.held).toBe(0);
});
