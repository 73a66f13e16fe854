/*
 * Checks the manifest layers of type 'media': their source asset, their attachment, blend mode and
 * stage, their transform and opacity, and their reactions to triggers. The exported generator
 * first gathers the declared trigger names, then looks up the asset behind a layer and bundles
 * both with a function that builds locators. The checks take what they need from that bundle and
 * yield blockers independently, so one layer can collect several. Reactions come last and are
 * tested one at a time, first for the trigger and then for the action.
 */
import { asObject, isObject, type JsonObject, ownMember, stringOr } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import { isNumberInRange } from '../package/beautyContract';
import { type ExportSubject, indexedObjects, itemLabel } from './exportSubject';
import { asWritten, blocker, isBlank, isName, jsonPointer } from './finding';

/**
 * These lists are typed as unknown so that includes accepts raw manifest values. The match is
 * exact in type and case, so "Multiply" is not a known blend mode.
 */
const mediaTypes: readonly unknown[] = ['image', 'texture', 'sequence'];
const attachments: readonly unknown[] = ['frame', 'face'];
const blendModes: readonly unknown[] = ['normal', 'multiply', 'screen'];
const stages: readonly unknown[] = ['before3D', 'after3D'];
const reactionKinds: readonly unknown[] = ['opacity', 'visibility', 'sequence'];

/**
 * One media layer together with what its checks share, so that they need neither the assets nor
 * the layer's index.
 */
interface CheckedLayer {
  readonly layer: JsonObject;
  readonly label: string;
  /** The asset entry that the layer shows, if there is one. */
  readonly media: JsonObject | undefined;
  /**
   * Builds a locator for a member of this layer; the members given continue the path below the
   * layer.
   */
  locate(...members: readonly (string | number)[]): ExportIssueLocator;
}

export function* checkMediaLayers({ manifest, assets }: ExportSubject): Generator<ExportIssue> {
  const triggers = Object.keys(asObject(manifest.triggers));
  const declaredTriggers = new Set(triggers);
  // Prepared once for the messages: triggers "tap" and "smile" appear quoted with a comma between
  // them, and an empty block is shown as none.
  const triggerList = triggers.map((name) => `"${name}"`).join(', ') || 'none';
  for (const [index, layer] of indexedObjects(manifest.layers)) {
    // Other layer types are passed over, but the index still counts them, so pointers match the
    // positions in the manifest.
    if (layer.type !== 'media') continue;
    const label = itemLabel(layer, index);
    const media = ownMember(assets, stringOr(layer.source));
    const checked: CheckedLayer = {
      layer,
      label,
      media: isObject(media) ? media : undefined,
      // The closure keeps this layer's index and label, so a call made later in the checks still
      // points to the right layer.
      locate: (...members) => ({
        target: 'mediaLayer',
        id: label,
        pointer: jsonPointer('layers', index, ...members),
      }),
    };
    yield* checkSource(checked);
    yield* checkWords(checked);
    yield* checkNumbers(checked);
    for (const [place, reaction] of indexedObjects(layer.triggers)) {
      yield* checkReactionTrigger(checked, place, reaction, declaredTriggers, triggerList);
      yield* checkReactionAction(checked, place, reaction);
    }
  }
}

function* checkSource({ layer, label, media, locate }: CheckedLayer): Generator<ExportIssue> {
  if (!isName(layer.source)) {
    yield blocker(
      'media.source.missing',
      locate('source'),
      prose`Media layer "${label}" has no media yet. Choose its picture or clip in the inspector, or
        remove the layer.`,
    );
  } else if (!mediaTypes.includes(media?.type)) {
    // Covers both a source that leads to no asset object, where media?.type is undefined, and an
    // asset of a type that a media layer cannot show.
    yield blocker(
      'ref.asset.unknown',
      locate('source'),
      prose`Media layer "${label}" needs an image or sequence asset. Choose a valid file before
        exporting.`,
    );
  }
}

function* checkWords({ layer, label, locate }: CheckedLayer): Generator<ExportIssue> {
  const { attachment, blendMode, stage } = layer;
  // Attachment is required, so a missing value is reported too. Blend mode and stage below are
  // optional and are judged only when filled in.
  if (!attachments.includes(attachment)) {
    yield blocker(
      'media.attachment.unknown',
      locate('attachment'),
      `Media layer "${label}" has no valid attachment. Choose Frame or Face.`,
    );
  }
  if (!isBlank(blendMode) && !blendModes.includes(blendMode)) {
    yield blocker(
      'enum.blendMode.unknown',
      locate('blendMode'),
      prose`Media layer "${label}" uses unknown blend mode "${asWritten(blendMode)}". Choose Normal,
        Multiply or Screen.`,
    );
  }
  if (!isBlank(stage) && !stages.includes(stage)) {
    yield blocker(
      'media.stage.unknown',
      locate('stage'),
      `Media layer "${label}" has an unknown draw stage. Choose Behind 3D or On top.`,
    );
  }
}

function* checkNumbers({ layer, label, locate }: CheckedLayer): Generator<ExportIssue> {
  const { transform, opacity } = layer;
  // An absent transform is accepted, but one that is present must be complete, as isTransform
  // requires all of its members.
  if (transform !== undefined && !isTransform(transform)) {
    yield blocker(
      'media.transform.invalid',
      locate('transform'),
      prose`Media layer "${label}" has an invalid transform. Position and size need two finite
        numbers, size must be positive, and rotation must be a finite number.`,
    );
  }
  // Both ends are valid opacities, and leaving the field out is accepted.
  if (opacity !== undefined && !isNumberInRange(opacity, 0, 1)) {
    yield blocker(
      'media.opacity.invalid',
      locate('opacity'),
      `Media layer "${label}" opacity must be between 0 and 1.`,
    );
  }
}

/**
 * Position [0, 0] with size [1, 0] fails, because a length of 0 is not positive; position itself
 * may be zero or negative. A missing rotation fails as well, since Number.isFinite(undefined) is
 * false.
 */
function isTransform(value: unknown): boolean {
  const { position, size, rotation } = asObject(value);
  return (
    isFinitePair(position) &&
    isFinitePair(size) &&
    size.every((length) => length > 0) &&
    Number.isFinite(rotation)
  );
}

function isFinitePair(value: unknown): value is [number, number] {
  // Number.isFinite does not convert its argument, so ["1", 2] is rejected, as are NaN and
  // Infinity.
  return Array.isArray(value) && value.length === 2 && value.every(Number.isFinite);
}

function* checkReactionTrigger(
  { label, locate }: CheckedLayer,
  place: number,
  { when }: JsonObject,
  declaredTriggers: ReadonlySet<string>,
  triggerList: string,
): Generator<ExportIssue> {
  // An unnamed trigger and an undeclared one share a code and a pointer; only the message tells
  // them apart.
  if (!isName(when)) {
    yield blocker(
      'media.trigger.unknown',
      locate('triggers', place, 'when'),
      prose`Media layer "${label}" has a reaction with no trigger. Name one of the triggers declared
        in "triggers".`,
    );
  } else if (!declaredTriggers.has(when)) {
    yield blocker(
      'media.trigger.unknown',
      locate('triggers', place, 'when'),
      prose`Media layer "${label}" reacts to trigger "${when}", which is not declared in "triggers".
        Declared: ${triggerList}. The layer would never react.`,
    );
  }
}

function* checkReactionAction(
  { label, media, locate }: CheckedLayer,
  place: number,
  reaction: JsonObject,
): Generator<ExportIssue> {
  // The action sits under the reaction's "do" member, and only its kind is checked here.
  const { kind } = asObject(reaction.do);
  if (!reactionKinds.includes(kind)) {
    // A blank kind is left out of the message so that it does not show an empty pair of quotes.
    const shownKind = isBlank(kind) ? '' : ` "${asWritten(kind)}"`;
    yield blocker(
      'media.trigger.action.unknown',
      locate('triggers', place, 'do'),
      prose`Media layer "${label}" has a reaction with an unknown action${shownKind}. Use Opacity,
        Visibility or Sequence.`,
    );
  } else if (kind === 'sequence' && media && media.type !== 'sequence') {
    // Reached only when the layer has an asset. Without one, checkSource has already reported the
    // source, and a second issue about playback would add nothing.
    yield blocker(
      'media.trigger.action.unknown',
      locate('triggers', place, 'do'),
      prose`Media layer "${label}" has a playback reaction, but its media is a still image. Playback
        actions need an animated source.`,
    );
  }
}
