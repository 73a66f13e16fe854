import { shaderContract } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';

export function writeBanner(header: HeaderBuilder): void {
  const { attachPoints, contractVersion, source } = shaderContract;
  const { id, label } = attachPoints[header.attachPoint];
  header.line('#version 300 es');
  header.comment(`Kelvra Studio — generated header. DO NOT EDIT; it is rewritten on every save.

Attach point: ${label} (${id})
Contract: v${contractVersion}, generated from ${source.catalogue}

Only what applies at this attach point and what the pass asked for is declared here. The header is rewritten when the pass's inputs or resources change. What was left out is listed at the bottom.`);
  header.line('', 'precision highp float;', 'precision highp int;', '');
  header.comment(
    'The runtime\'s NormalizeFragment step injects "out vec4 fragColor;" unless the source already holds that exact declaration. A second, unlocated fragment output makes the program fail to link, and a pass whose program fails to link is dropped with no error visible to the host. So the output is declared here, once, with out_colour as its alias.',
  );
  header.line('out vec4 fragColor;');
  header.outputMacro('out_colour', 'vec4', 'fragColor');
  header.emit({ symbol: 'fragColor', glslType: 'vec4', kind: 'output', backedBy: [] });
  header.function('void writeColour(vec4 c)', ['fragColor = c;'], []);
}
