/*
 * Binds the few Win32 window functions the engine's window needs, or gives null where user32 can't
 * be loaded.
 */
import { messageOf } from '../../base/messageOf';
import { loadKoffi } from './loadKoffi';
import type { WindowFunctions } from './windowFunctions';

/**
 * Handles are as wide as a pointer, so 32 bits could cut them off.
 */
const handle = 'uint64_t';

export function bindUser32(): WindowFunctions | null {
  try {
    const user32 = loadKoffi().load('user32.dll');
    // The W variant takes UTF-16 text. The four ints are position and size; the four handles are
    // parent, menu, instance and the creation parameter.
    const createWindow = user32.func('CreateWindowExW', handle, [
      'uint32_t',
      'str16',
      'str16',
      'uint32_t',
      ...Array<string>(4).fill('int'),
      ...Array<string>(4).fill(handle),
    ]);
    return {
      // Small handles arrive as plain numbers.
      CreateWindowExW: (...args) => BigInt(createWindow(...args)),
      SetWindowPos: user32.func('SetWindowPos', 'int', [
        handle,
        handle,
        ...Array<string>(4).fill('int'),
        'uint32_t',
      ]),
      ShowWindow: user32.func('ShowWindow', 'int', [handle, 'int']),
      DestroyWindow: user32.func('DestroyWindow', 'int', [handle]),
    };
  } catch (error) {
    console.warn('[native-engine] user32 unavailable; window presentation off:', messageOf(error));
    return null;
  }
}
