/*
 * Goes through the contract's helper catalogue once and either writes each helper's GLSL into the
 * header or records why it is left out. The attach point is checked before the request, so a
 * helper that can't work here gets that reason even when the shader calls it.
 */
import { shaderContract } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';
import { requestedHelperNames } from '../requestedHelpers';

export function writeHelpers(header: HeaderBuilder, request: HeaderRequest): void {
  const requested = requestedHelperNames(request);
  let titled = false;
  for (const helper of shaderContract.helpers) {
    const { name, signature, summary, requires } = helper;
    if (!helper.attachPoints.includes(header.attachPoint)) {
      const detail = `${signature} needs ${requires ?? 'symbols'} that this attach point does not have.`;
      header.omit(name, 'not-at-this-attach-point', detail);
      continue;
    }
    if (!requested.has(name)) {
      header.omit(name, 'not-requested', `${signature} — ${summary}`);
      continue;
    }
    // The title waits for the first helper that is really written. If all are omitted, the header
    // gets no empty section.
    if (!titled) {
      header.section('Helpers');
      header.comment(
        'These are not runtime bindings. GLSL ES 3.0 has no built-in for them, so Studio writes their implementation into this file; the catalogue lists them beside the real bindings.',
      );
      titled = true;
    }
    header.line('');
    header.comment(
      `${signature}\n${helper.meaning}\nCost: ${helper.performance}\nCaveat: ${helper.caveats}`,
    );
    header.line(...helper.implementation.split('\n'));
    header.emit({ symbol: name, glslType: helper.returns, kind: 'helper', backedBy: [] });
    // noise puts two symbols on record, its own and kelvra_hash21.
    if (name === 'noise') {
      header.emit({ symbol: 'kelvra_hash21', glslType: 'float', kind: 'helper', backedBy: [] });
    }
  }
}
