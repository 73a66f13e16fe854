/** The user32 functions behind the engine's own window. Handles are 64 bits wide. */
export interface WindowFunctions {
  CreateWindowExW(
    extendedStyle: number,
    className: string,
    windowName: string | null,
    style: number,
    x: number,
    y: number,
    width: number,
    height: number,
    parent: bigint,
    menu: bigint,
    instance: bigint,
    parameter: bigint,
  ): bigint;
  SetWindowPos(
    window: bigint,
    insertAfter: bigint,
    x: number,
    y: number,
    width: number,
    height: number,
    flags: number,
  ): number;
  ShowWindow(window: bigint, command: number): number;
  DestroyWindow(window: bigint): number;
}
