/*
 * Edits the face mask block in the manifest's metadata: whether the overlay is on, its texture or
 * shader, and the surface it lies on. `FaceMask` reads the block from the store and hands it to
 * `MaskTexture` or `MaskShaders`, depending on the shader mode. Changes go back through `patch`,
 * except the text of a shader that lives in a file, which is written to that asset. Missing fields
 * are shown with defaults, which stay out of the filter until someone changes them.
 */
import { finiteOr, stringOr } from '../../../base/json';
import type { FaceMaskBlock } from '../../../document/filterManifest';
import { withRepeatingClip } from '../../../document/manifest/assetEntries';
import { patchFaceMask } from '../../../document/manifest/faceMask';
import { findReferencedFile } from '../../../document/manifest/projectFiles';
import { assetText } from '../../../document/parameters/textFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { useFaceMaskStore } from '../../../face/mask/faceMaskStore';
import { type MaskSurface, maskSurfaceMode } from '../../../scene/maskSurface';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { ColourField } from '../../../ui/controls/ColourField';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { Field } from '../../../ui/controls/Field';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Select } from '../../../ui/controls/Select';
import { assetsOfType, packageReference, pictureOptions } from './pictureAssets';
import { RadioList } from './RadioList';
import styles from './section.module.css';
import { TextFileButton } from './TextFileButton';

/**
 * The values go into `shaderMode` as they are. When read, `'shader'` is the only one compared;
 * anything else shows the texture controls.
 */
const overlayTypes = [
  { value: 'texture', label: 'Texture' },
  { value: 'shader', label: 'Custom Shader' },
];

const surfaces: readonly { readonly value: MaskSurface; readonly label: string }[] = [
  { value: 'dynamic', label: 'Dynamic (468 vertices, follows expressions)' },
  { value: 'static', label: 'Static (468 vertices, canonical)' },
  { value: 'ovalCurved', label: 'Oval Curved (36 vertices, simplified surface)' },
];

/**
 * Shown as the placeholder of an empty text field and never written to the filter. A white tint,
 * (1, 1, 1), leaves the colours of the artwork alone, and an opacity of 0.5 halves its alpha.
 */
const exampleShader = `uniform sampler2D uTexture;
uniform vec3 uTint;
uniform float uOpacity;
varying vec2 vUv;

void main() {
  vec4 art = texture2D(uTexture, vUv);
  gl_FragColor = vec4(art.rgb * uTint, art.a * uOpacity);
}`;

/** Newly chosen artwork is given as well: a clip is to play over and over. */
const patch = (fields: Partial<FaceMaskBlock>, artwork?: ProjectAsset) =>
  editManifest((manifest) => {
    // The clip is changed on top of the patched manifest, within the same edit, so the texture and
    // its looping arrive together.
    const patched = patchFaceMask(manifest, fields);
    return artwork?.type === 'sequence' ? withRepeatingClip(patched, artwork) : patched;
  });

/** The overlay on the face: what it shows, and on which surface. */
export function FaceMask() {
  // The `{}` stands outside the selector on purpose. Made inside, it would be a new object on each
  // read and pass for a change of the store.
  const mask = useProjectStore(({ project }) => project?.manifest.metadata?.faceMask) ?? {};
  const assets = useProjectStore(({ project }) => project?.assets) ?? [];
  const artwork = assetsOfType(assets, 'texture', 'image', 'sequence');
  const isEnabled = mask.enabled === true;
  const textureFile = stringOr(mask.textureFile);
  const hasShader = mask.shaderMode === 'shader';

  // Turning the overlay on without a texture also picks the first artwork, if there is one, so
  // that something shows at once. With a texture already chosen, or when turning it off, only the
  // flag changes, so the choice survives being switched off and on.
  const enable = (enabled: boolean) => {
    const [first] = artwork;
    const isBare = enabled && !textureFile && first;
    if (isBare) patch({ enabled, textureFile: packageReference(first) }, first);
    else patch({ enabled });
  };
  const { value, options } = pictureOptions({ none: 'None', assets: artwork, stored: textureFile });

  // A blank choice of texture is written as undefined. A real one is looked up again by its
  // reference, because `patch` has to know whether the artwork is a sequence. The surface is
  // written as two fields that must agree: `dynamic` and `ovalCurved` set `useDynamicMesh` to
  // true, `static` sets it to false.
  return (
    <div className={styles.stack}>
      <div className={styles.row}>
        <span className={styles.caption}>Overlay</span>
        <Checkbox label="Enable" checked={isEnabled} onChange={enable} />
      </div>
      {isEnabled && (
        <>
          <Button
            title="Place images and paint on the face in a 2D atlas view"
            onClick={() => useFaceMaskStore.getState().openEditor()}
          >
            Open editor
          </Button>
          <p className={styles.note}>
            Opens a Face Mask tab beside the Viewport. Placed images and paint bake into one texture
            automatically.
          </p>
          <Field label="Overlay Type" layout="stacked">
            <SegmentedControl
              aria-label="Overlay Type"
              value={hasShader ? 'shader' : 'texture'}
              items={overlayTypes}
              onChange={(shaderMode) => patch({ shaderMode })}
            />
          </Field>
          <Field label="Base Texture (optional)" layout="stacked">
            {artwork.length === 0 ? (
              <p className={styles.hint}>
                Import a texture or sequence to sample in your overlay shader.
              </p>
            ) : (
              <Select
                className={styles.wide}
                value={value}
                options={options}
                onChange={(chosen) =>
                  patch(
                    { textureFile: chosen || undefined },
                    artwork.find((asset) => packageReference(asset) === chosen),
                  )
                }
              />
            )}
          </Field>
          {hasShader ? <MaskShaders mask={mask} /> : <MaskTexture mask={mask} />}
          <RadioList
            name="Surface Mode"
            value={maskSurfaceMode(mask)}
            choices={surfaces}
            onChange={(surfaceMode) =>
              patch({ surfaceMode, useDynamicMesh: surfaceMode !== 'static' })
            }
          />
          <Checkbox
            label="Double-sided"
            checked={mask.doubleSided === true}
            onChange={(doubleSided) => patch({ doubleSided })}
          />
        </>
      )}
    </div>
  );
}

/**
 * The block is passed down instead of read again, so the parent and its controls draw from the
 * same state.
 */
interface MaskProps {
  readonly mask: FaceMaskBlock;
}

/**
 * Shows an opacity of 0.95 when the filter has no finite number for it.
 */
function MaskTexture({ mask }: MaskProps) {
  // In upper case for the comparison below; the filter keeps the spelling that it was given.
  const tint = stringOr(mask.tintColor, '#ffffff').toUpperCase();
  return (
    <>
      <div className={styles.wide}>
        <ControlSlider
          label="Opacity"
          value={finiteOr(mask.opacity, 0.95)}
          min={0}
          max={1}
          step={0.01}
          onChange={(opacity) => patch({ opacity })}
        />
      </div>
      <Field label="Tint">
        <ColourField
          label="Tint"
          value={tint}
          onChange={(tintColor) => {
            // The same colour in another spelling is no edit: with `#ff8800` stored, a reported
            // `#FF8800` is ignored.
            if (tintColor.toUpperCase() !== tint) patch({ tintColor });
          }}
        />
      </Field>
    </>
  );
}

/**
 * The vertex shader is kept in the filter itself, while the fragment shader may be in a file. With
 * such a file, its text is shown and typing changes the asset; otherwise both go into the mask
 * block. Writing text into the block sets the shader mode as well, so the text and the mode that
 * uses it cannot drift apart here.
 */
function MaskShaders({ mask }: MaskProps) {
  const file = useShaderFile(mask);
  return (
    <>
      <ShaderText
        label="Vertex Shader (optional)"
        accept=".glsl,.vert,.vs,.txt"
        rows={6}
        placeholder="Leave empty to use default vertex shader"
        value={stringOr(mask.vertexShader)}
        onChange={(vertexShader) => patch({ vertexShader, shaderMode: 'shader' })}
      />
      <ShaderText
        label="Fragment Shader"
        accept=".glsl,.frag,.fs,.txt"
        rows={10}
        placeholder={exampleShader}
        value={file ? assetText(file) : stringOr(mask.fragmentShader)}
        onChange={(fragmentShader) =>
          file
            ? useProjectStore.getState().setAssetText(file.id, fragmentShader)
            : patch({ fragmentShader, shaderMode: 'shader' })
        }
      />
      {file && (
        <p className={styles.note}>
          This is the file <code>{file.originalPath ?? file.name}</code>.
        </p>
      )}
      <p className={styles.note}>
        Uniforms provided: <code>uTexture</code>, <code>uTint</code>, <code>uOpacity</code>,{' '}
        <code>uTime</code>. Use <code>vUv</code> for UV coordinates. Declare each name that the
        shader uses.
      </p>
    </>
  );
}

/** The file that holds the mask's shader. Text in the filter itself would be taken before it. */
function useShaderFile({ fragmentShader, fragmentShaderFile }: FaceMaskBlock) {
  const assets = useProjectStore(({ project }) => project?.assets) ?? [];
  // Text made of spaces alone counts as none, so the file is still used. As typing then goes to
  // the file, the text in the filter stays blank and the file remains the source.
  return stringOr(fragmentShader).trim() === ''
    ? findReferencedFile(assets, stringOr(fragmentShaderFile), 'shader')
    : undefined;
}

interface ShaderTextProps {
  readonly label: string;
  /**
   * Limits what the import button offers; the text area has no use for it.
   */
  readonly accept: string;
  readonly rows: number;
  readonly placeholder: string;
  readonly value: string;
  /**
   * Gets the whole new text, whether typed or imported, not just the part that changed.
   */
  readonly onChange: (text: string) => void;
}

/**
 * An imported file replaces the text through the same `onChange` as typing. The props not named
 * here, `rows`, `placeholder` and `value`, go straight to the text area, so a prop added to the
 * interface ends up there too unless it is taken out first.
 */
const ShaderText = ({ label, accept, onChange, ...text }: ShaderTextProps) => (
  <>
    <div className={styles.row}>
      <span className={styles.caption}>{label}</span>
      <TextFileButton label={`Import file: ${label}`} accept={accept} onText={onChange} />
    </div>
    <textarea
      {...text}
      aria-label={label}
      spellCheck={false}
      className={styles.code}
      onChange={(event) => onChange(event.target.value)}
    />
  </>
);
