/*
 * Edits the files that a pass samples, with one card for each name from passInputRows. A row may
 * come from a sampler in the text, from a stored input or from both, so each card joins the name
 * with what the manifest has for it. Changes are addressed by sampler name and go through
 * editWiring or importAndConnect. The cards can be reordered because sampleInput() reads the files
 * by index.
 */
import { Button } from '../../../ui/controls/Button';
import type { EditedShader } from '../editedShader';
import {
  assetOfInput,
  connectedFiles,
  declaredSamplerNames,
  passInputRows,
  passInputsOf,
} from '../fileInputs';
import { addInput, connectInput, moveInput, removeInput, type WiringEdit } from '../wiring';
import { editWiring, importAndConnect } from './editWiring';
import { AddInput, InputCard } from './InputCard';
import styles from './ShaderSidePanel.module.css';

/** What a full-frame pass can sample; colour tables come as pictures. */
const readableTypes: readonly string[] = ['image', 'texture', 'sequence', 'lut'];

/** The files that a full-frame pass reads, one card for each sampler. */
export function PassInputs({ shader }: { readonly shader: EditedShader }) {
  const { id } = shader.entry.asset;
  // Wider than what a mask accepts, as colour tables are offered too.
  const candidates = shader.assets.filter(({ type }) => readableTypes.includes(type));
  // Taken from the text being edited, so a card's note follows the declarations as they are typed.
  const declared = declaredSamplerNames(shader.text);
  // The buttons compare entries of this list by identity, so it is built once for the render and
  // not anew for each card.
  const files = connectedFiles(shader);
  const edit = (change: WiringEdit) => editWiring(id, change);
  // Used in both branches at the end, so a file can be imported whether or not the project already
  // has one that fits.
  const importInput = () => importAndConnect(id, addInput);

  return (
    <>
      {passInputRows(shader).map((name) => {
        // Undefined for a sampler that the text declares but nothing is connected to.
        const input = passInputsOf(shader).find(({ uniformName }) => uniformName === name);
        // Without an entry here the card says "needs input" and has no buttons to move or remove.
        // With two files, the first can only move down and the second only up; a single file has
        // just the remove button and no sampleInput() hint.
        const file = files.find(({ uniformName }) => uniformName === name);
        return (
          <InputCard
            key={name}
            name={name}
            state={file && (file.media === 'video' ? 'sequence/video' : 'image')}
            missing="needs input"
            candidates={candidates}
            connectedId={assetOfInput(shader, input)?.id}
            label={`Asset for ${name}`}
            placeholder={file ? 'Missing asset' : 'Connect an asset'}
            onConnect={(asset) => edit(connectInput(name, asset))}
          >
            <span className={styles.text}>
              {declared.includes(name)
                ? 'Sampler declared in this file'
                : 'Ordered input available through sampleInput()'}
            </span>
            {file && files.length > 1 && (
              <code className={styles.symbol}>sampleInput({file.index}, uv)</code>
            )}
            {file && (
              <div className={styles.moves}>
                {files.length > 1 && (
                  <>
                    <Button
                      variant="quiet"
                      disabled={file === files[0]}
                      onClick={() => edit(moveInput(name, -1))}
                    >
                      Move up
                    </Button>
                    <Button
                      variant="quiet"
                      disabled={file === files.at(-1)}
                      onClick={() => edit(moveInput(name, 1))}
                    >
                      Move down
                    </Button>
                  </>
                )}
                <Button variant="quiet" onClick={() => edit(removeInput(name))}>
                  Remove
                </Button>
              </div>
            )}
          </InputCard>
        );
      })}
      {candidates.length > 0 ? (
        <AddInput
          label="Add an image or sequence/video input"
          candidates={candidates}
          onAdd={(asset) => edit(addInput(asset))}
          onImport={importInput}
        />
      ) : (
        <>
          <Button onClick={importInput}>Import image or sequence/video</Button>
          <p className={styles.text}>
            The imported file is added to Files and connected to this shader immediately.
          </p>
        </>
      )}
    </>
  );
}
