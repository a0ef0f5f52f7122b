import { contextBridge, ipcRenderer, webFrame } from 'electron';
import type { HostApi } from '#foundation/contract/windows';
import { captureSourcesChannel, chosenSourceChannel, pagePortChannel } from './page-channels';

// Only for windows that load our own pages: whoever has this object speaks to all windows as the user.

const { port1, port2 } = new MessageChannel();

const hostApi: HostApi = {
  hostPort: {
    onmessage: (callback) => {
      port1.onmessage = ({ data }) => callback(data);
      ipcRenderer.postMessage(pagePortChannel, null, [port2]);
    },
    postMessage: (messages) => port1.postMessage(messages),
    close: () => port1.close(),
  },
  desktopCapturer: {
    getSources: (options) => ipcRenderer.invoke(captureSourcesChannel, options),
    chooseSource: (id) => ipcRenderer.invoke(chosenSourceChannel, id),
  },
  pageZoom: {
    setZoomFactor: (factor) => webFrame.setZoomFactor(factor),
    getZoomFactor: () => webFrame.getZoomFactor(),
    setZoomLevel: (level) => webFrame.setZoomLevel(level),
    getZoomLevel: () => webFrame.getZoomLevel(),
  },
  process: {
    arch: process.arch,
    argv: process.argv,
    memoryUsage: () => process.getProcessMemoryInfo(),
  },
};

contextBridge.exposeInMainWorld('hostApi', hostApi);
