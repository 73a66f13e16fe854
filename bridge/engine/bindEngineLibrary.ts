/*
 * Binds the engine's C functions through koffi, from tables that give each one's result and
 * parameter types. Core functions must all be there, while a set of optional ones that can't be
 * bound becomes null as a whole. Callers thus test a set once, not each function.
 */
import type { LibraryHandle } from 'koffi';
import { messageOf } from '../../base/messageOf';
import {
  type CDeclaration,
  type CFunctions,
  type CoreFunctions,
  type CType,
  coreFunctions,
  type EngineLibrary,
  optionalSets,
} from './engineLibrary';
import { loadKoffi } from './loadKoffi';

const koffiTypes: Readonly<Record<CType, string>> = {
  void: 'void',
  int: 'int32_t',
  float: 'float',
  double: 'double',
  text: 'const char *',
  bytes: 'uint8_t *',
  floats: 'float *',
  window: 'uint64_t',
};

type DeclarationTable = Readonly<Record<string, CDeclaration>>;

/** Loads the library into this process. Throws when it can't be loaded or lacks a core function. */
export function bindEngineLibrary(path: string): EngineLibrary {
  try {
    const library = loadKoffi().load(path);
    const core = bindTable(library, coreFunctions);
    const sets = Object.entries(optionalSets).map(([name, { missing, functions }]) => [
      name,
      bindOptionalSet(library, missing, functions),
    ]);
    return { core: takingFiles(core), ...Object.fromEntries(sets) } as EngineLibrary;
  } catch (error) {
    throw new Error(`koffi load failed: ${messageOf(error)}`, { cause: error });
  }
}

/**
 * Replaces the one core function whose C form wants a pointer and a length, so that callers can
 * hand over a file.
 */
function takingFiles(core: CFunctions<typeof coreFunctions>): CoreFunctions {
  return {
    ...core,
    kelvra_load_package: async (file) => {
      const bytes = new Uint8Array(await file.arrayBuffer());
      // C can't tell the size from the pointer, so the length goes along.
      return core.kelvra_load_package(bytes, bytes.length);
    },
  };
}

function bindTable<Table extends DeclarationTable>(
  library: LibraryHandle,
  table: Table,
): CFunctions<Table> {
  // koffi looks the name up in the library at once, so a missing function throws here and not at
  // its first call.
  const functions = Object.entries(table).map(([name, { result, takes }]) => [
    name,
    library.func(
      name,
      koffiTypes[result],
      takes.map((type) => koffiTypes[type]),
    ),
  ]);
  return Object.fromEntries(functions);
}

function bindOptionalSet(
  library: LibraryHandle,
  missing: string,
  table: DeclarationTable,
): object | null {
  try {
    return bindTable(library, table);
  } catch (error) {
    // An older engine still loads, without this set.
    console.warn(`[native-engine] engine predates ${missing}:`, messageOf(error));
    return null;
  }
}
