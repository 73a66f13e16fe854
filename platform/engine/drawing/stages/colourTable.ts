/*
 * Builds at most one stage, which runs the picture through the filter's colour table with a
 * generated shader. The file is read as bytes to learn the table's size and again as a texture to
 * sample. A failure is reported and leaves the list empty.
 */
import { asObject, finiteOr, stringOr } from '../../../../base/json';
import { buildLutPassShader } from '../../../../shader/colour/lutPassShader';
import { readCubeLutSize, readPngLutAtlas } from '../../../../shader/colour/lutSize';
import type { FilterSetup } from '../filterSetup';
import type { Stage } from '../frame';

const pointer = '/lut';

/** The colour table that a filter names for its whole picture, without a pass of its own. */
export async function openColourTable(setup: FilterSetup): Promise<Stage[]> {
  const { files } = setup;
  const { texture: path, intensity, enabled } = asObject(files.contents.manifest.lut);
  // Only a literal false switches the table off; without the field it is used.
  if (!stringOr(path) || enabled === false) return [];
  try {
    const bytes = files.bytes(stringOr(path));
    const table = await files.file(stringOr(path), 'straight');
    const { shader } = buildLutPassShader({
      intensity: finiteOr(intensity, 1),
      samplerName: 'table',
      lutSize: readCubeLutSize(bytes) ?? readPngLutAtlas(bytes)?.lutSize,
      atlasSize: table.width,
    });
    const program = await setup.program(pointer, shader);
    const draw: Stage['draw'] = ({ composite }) =>
      composite.redraw((before) => {
        program.use();
        // Whatever sampler is not the table gets the picture from before this stage.
        program.bind((name) => (name === 'table' ? table.texture : before.texture));
        program.drawFullFrame();
      });
    return [{ draw }];
  } catch (error) {
    setup.reportFailure(pointer, error);
    return [];
  }
}
