/*
 * Edits the files behind a face mask shader: one card for the artwork, one for each further input,
 * and a row for adding more. Everything shown is read from the manifest on each render. Every
 * control passes a wiring change to editWiring, or to importAndConnect where the file has yet to
 * be chosen. Further inputs are addressed by their place in the list, which is also the number
 * that sampleMaskInput takes, so moving or removing one changes what the shader's calls read.
 */
import { asList, asObject, stringOr } from '../../../base/json';
import { findReferencedFile } from '../../../document/manifest/projectFiles';
import { Button } from '../../../ui/controls/Button';
import { maskArtworkCandidates } from '../../draft/draftAssets';
import { inputLimit } from '../../draft/draftEdits';
import { type EditedShader, faceMaskOf } from '../editedShader';
import {
  addMaskInput,
  chooseMaskArtwork,
  moveMaskInput,
  removeMaskInput,
  replaceMaskInput,
  type WiringEdit,
} from '../wiring';
import { editWiring, importAndConnect } from './editWiring';
import { AddInput, InputCard, noteOfAsset } from './InputCard';
import styles from './ShaderSidePanel.module.css';

/** The artwork of the face mask, and the files that its shader reads beside it. */
export function MaskInputs({ shader }: { readonly shader: EditedShader }) {
  const { id } = shader.entry.asset;
  const { textureFile, inputs: stored } = faceMaskOf(shader.manifest);
  const candidates = maskArtworkCandidates(shader.assets);
  // Looks among the candidates only, so a path to a file that can't serve as artwork counts as not
  // connected.
  const fileAt = (path: unknown) => findReferencedFile(candidates, stringOr(path));
  const artwork = fileAt(textureFile);
  // An entry that isn't an object has to keep its place, or the numbers on the cards would no
  // longer match the stored list.
  const inputs = asList(stored).map(asObject);
  // These serve as keys, but a stored id may be absent or doubled. Only the first holder uses it
  // and later ones fall back to their place: ids a, b, a give the keys a, b and 2.
  const ids = inputs.map(({ id }) => stringOr(id));
  const edit = (change: WiringEdit) => editWiring(id, change);

  const limit = inputLimit('mask');
  // Being full blocks both ways of adding. Having no files, below, blocks only the choice of an
  // existing one, and its message comes first when both hold.
  const fullReason =
    inputs.length >= limit ? `This runtime supports up to ${limit} additional inputs.` : undefined;
  const noFiles =
    candidates.length === 0 ? 'No image or sequence/video files in this project yet.' : undefined;

  return (
    <>
      <InputCard
        name="Mask artwork"
        state={artwork && noteOfAsset(artwork)}
        missing="needs artwork"
        candidates={candidates}
        connectedId={artwork?.id}
        label="Face mask image or sequence/video"
        placeholder="Connect mask artwork"
        onConnect={(asset) => edit(chooseMaskArtwork(asset))}
      >
        <div className={styles.row}>
          <Button onClick={() => importAndConnect(id, chooseMaskArtwork)}>
            Import mask artwork
          </Button>
        </div>
        <p className={styles.text}>
          Read it with <code>sampleMask(maskUv)</code>. Paint changes and sequence/video frames use
          this same input.
        </p>
      </InputCard>
      {inputs.map((input, place) => {
        // Undefined when the source names no candidate; the card then stays, marked as missing, so
        // that a file can be chosen for it again.
        const asset = fileAt(input.source);
        return (
          <InputCard
            // An input that is moved takes the focus along.
            key={ids.indexOf(ids[place]!) === place ? ids[place] : place}
            name={`input ${place}`}
            state={asset && noteOfAsset(asset)}
            missing="missing"
            candidates={candidates}
            connectedId={asset?.id}
            label={`Face mask shader input ${place}`}
            placeholder="Connect an image or sequence/video"
            onConnect={(next) => edit(replaceMaskInput(place, next))}
          >
            <code className={styles.symbol}>sampleMaskInput({place}, maskUv)</code>
            <div className={styles.moves}>
              <Button
                variant="quiet"
                disabled={place === 0}
                onClick={() => edit(moveMaskInput(place, -1))}
              >
                Up
              </Button>
              <Button
                variant="quiet"
                disabled={place === inputs.length - 1}
                onClick={() => edit(moveMaskInput(place, 1))}
              >
                Down
              </Button>
              <Button variant="quiet" onClick={() => edit(removeMaskInput(place))}>
                Remove
              </Button>
            </div>
          </InputCard>
        );
      })}
      <AddInput
        label="Add Face mask shader image or sequence/video input"
        candidates={candidates}
        existingReason={noFiles ?? fullReason}
        importReason={fullReason}
        onAdd={(asset) => edit(addMaskInput(asset))}
        onImport={() => importAndConnect(id, addMaskInput)}
      />
    </>
  );
}
