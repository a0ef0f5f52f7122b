import { createRequire } from 'node:module';
import { getLogger } from '#foundation/contract/logging';

const log = getLogger('Registry');

export type RegistryRoot = 'HKCU' | 'HKLM';

/** Texts of the Windows registry; an empty name stands for a key's own value. */
export interface Registry {
  hasKey(root: RegistryRoot, path: string): boolean;
  /** A list of texts comes as one, with a comma between them; numbers as digits. */
  get(root: RegistryRoot, path: string, name: string): string | undefined;
  /** Makes the key, too. */
  set(root: RegistryRoot, path: string, name: string, data: string): void;
}

/** In a form that 64-bit programs must sign-extend. */
const roots: Readonly<Record<RegistryRoot, bigint>> = {
  HKCU: 0xffffffff80000001n,
  HKLM: 0xffffffff80000002n,
};
const success = 0;
const anyType = 0xffff;
const readAccess = 0x20019;
const types = { text: 1, expandableText: 2, number: 4, texts: 7 } as const;
const maxBytes = 65_536;

/** Nothing on other systems. */
export function openRegistry(): Registry | undefined {
  if (process.platform !== 'win32') return undefined;
  try {
    return loadRegistry();
  } catch (error) {
    log.reason('The registry cannot be read', error)();
    return undefined;
  }
}

function loadRegistry(): Registry {
  const koffi: typeof import('koffi') = createRequire(import.meta.url)('koffi');
  const system = koffi.load('advapi32.dll');
  const getValue = system.func(
    'int __stdcall RegGetValueW(uint64_t, str16, str16, uint32_t, _Out_ uint32_t *, _Out_ uint8_t *, _Inout_ uint32_t *)',
  );
  const setValue = system.func(
    'int __stdcall RegSetKeyValueW(uint64_t, str16, str16, uint32_t, void *, uint32_t)',
  );

  const openKey = system.func(
    'int __stdcall RegOpenKeyExW(uint64_t, str16, uint32_t, uint32_t, _Out_ uint64_t *)',
  );
  const closeKey = system.func('int __stdcall RegCloseKey(uint64_t)');

  const read = (root: RegistryRoot, path: string, name: string) => {
    const type = [0];
    const size = [maxBytes];
    const data = Buffer.alloc(maxBytes);
    const result: number = getValue(roots[root], path, name, anyType, type, data, size);
    return { result, type: type[0], data: data.subarray(0, size[0]) };
  };
  return {
    hasKey(root, path) {
      const key = [0];
      const found = openKey(roots[root], path, 0, readAccess, key) === success;
      if (found) closeKey(key[0]);
      return found;
    },
    get(root, path, name) {
      const { result, type, data } = read(root, path, name);
      if (result !== success) return undefined;
      if (type === types.number) return String(data.readUInt32LE());
      const text = data.toString('utf16le').replace(/\0+$/, '');
      return type === types.texts ? text.replaceAll('\0', ',') : text;
    },
    set(root, path, name, text) {
      const data = Buffer.from(`${text}\0`, 'utf16le');
      const result: number = setValue(roots[root], path, name, types.text, data, data.length);
      if (result !== success) throw new Error(`Windows refused to write ${root}\\${path}: ${result}`);
    },
  };
}
