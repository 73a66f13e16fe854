/*
 * Checks the manifest for a schema version, a name and a filter chain that is not empty. The tests
 * are independent, so a bare manifest can yield several blockers at once.
 */
import { asList, asObject } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import type { ExportSubject } from './exportSubject';
import { blocker, isBlank } from './finding';

export function* checkManifestBasics({ manifest }: ExportSubject): Generator<ExportIssue> {
  if (isBlank(manifest.schemaVersion)) {
    yield blocker(
      'manifest.schemaVersion.missing',
      { target: 'manifest', pointer: '/schemaVersion' },
      prose`The manifest has no "schemaVersion". Set it to the schema this package was authored
        against ("2.1" for anything Studio writes today).`,
    );
  }
  if (isBlank(manifest.name)) {
    yield blocker(
      'manifest.name.missing',
      { target: 'manifest', pointer: '/name' },
      prose`The manifest has no "name". The host app addresses a filter by this string, so a
        package without one cannot be applied.`,
    );
  }
  // A manifest without a chain is accepted, since an effect may draw only 3D content. Once "chain"
  // is present it needs at least one pass, so { passes: [] } is reported.
  if (manifest.chain && asList(asObject(manifest.chain).passes).length === 0) {
    yield blocker(
      'chain.empty',
      { target: 'manifest', pointer: '/chain/passes' },
      prose`The filter chain is present but has no passes, so the package loads and draws nothing.
        Add a pass, or remove the "chain" block entirely if this effect renders only 3D content.`,
    );
  }
}
