/*
 * Takes a snapshot of the open filter for the assistant: its layers, assets, background, face
 * mask, lighting, reflection and beauty values, along with the preview's frame rate. readState
 * reads the project and the preview store once and changes neither. The describe helpers turn
 * loosely typed manifest blocks into small records, filling in defaults so that a missing setting
 * reads as what it amounts to.
 */
import { asList, asObject, nonEmptyStringOr, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import type { FilterManifest } from '../../../document/filterManifest';
import { isAssetShown } from '../../../document/manifest/assetVisibility';
import { anchorPresetId } from '../../../document/manifest/faceAnchorPresets';
import { findModelEntry } from '../../../document/manifest/modelEntries';
import { readReflection } from '../../../document/manifest/reflection';
import type { ProjectAsset, ProjectRecord } from '../../../document/projectRecord';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { assetNameOf } from '../assetNames';
import { skinValues } from '../editing/skinValues';
import { modelTransformOf } from '../modelTransform';
import { noProject, openProject } from '../openFilter';
import { reflectionSummary } from '../reflectionSummary';
import { readSceneLighting } from '../sceneLighting';

/** The open filter as the model needs to know it before it edits. */
export function readState(): AiToolResult {
  const project = openProject();
  if (!project) return noProject;
  const { name, manifest, assets } = project;
  // The preview may have no stats yet; frame rate and frame are null then, not 0.
  const { running, stats } = useEnginePreview.getState();
  return {
    name,
    manifestType: nonEmptyStringOr(manifest.type, 'effect'),
    previewRunning: running,
    previewFps: stats?.fps ?? null,
    previewFrame: stats?.frame ?? null,
    layers: asList(manifest.layers).map((layer) => {
      const { id, type } = asObject(layer);
      return { id, type: nonEmptyStringOr(type, 'unknown') };
    }),
    assets: assets.map((asset) => describeAsset(project, asset)),
    background: describeBackground(manifest),
    faceMask: describeFaceMask(manifest),
    lighting: readSceneLighting(manifest),
    reflection: reflectionSummary(readReflection(manifest)),
    beauty: skinValues(manifest),
  };
}

function describeAsset(project: ProjectRecord, asset: ProjectAsset) {
  const { manifest } = project;
  const { type, name } = asset;
  const described = {
    id: assetNameOf(manifest, asset),
    type,
    name,
    visible: isAssetShown(project, asset),
  };
  // Only models have a place in the scene, so other assets end here without a transform or an
  // anchor.
  if (type !== 'model') return described;
  const faceAnchor = findModelEntry(manifest, asset)?.entry.faceAnchor;
  // The two flags have opposite defaults: follow is on unless it is exactly false, glue is off
  // unless it is exactly true. An anchor of { preset: 'chin', glue: true } thus gives follow true
  // and glued true.
  const { follow, glue } = asObject(faceAnchor);
  return {
    ...described,
    transform: modelTransformOf(manifest, asset),
    attachedTo: anchorPresetId(faceAnchor) ?? null,
    follow: follow !== false,
    glued: glue === true,
  };
}

function describeBackground({ metadata }: FilterManifest) {
  // The loose comparison catches null as well as undefined. Without a block, mode and blurStrength
  // are left out altogether.
  if (metadata?.backgroundSegmentation == null) return { enabled: false };
  const { enabled, mode, blurStrength } = asObject(metadata.backgroundSegmentation);
  return { enabled: Boolean(enabled), mode, blurStrength };
}

function describeFaceMask({ metadata }: FilterManifest) {
  if (metadata?.faceMask == null) return { enabled: false };
  // hasShader tells only that a shader path is noted, not that its file is among the assets;
  // read_code shows whether the source can be found.
  const { enabled, shaderMode, fragmentShaderFile } = asObject(metadata.faceMask);
  return {
    enabled: Boolean(enabled),
    mode: nonEmptyStringOr(shaderMode, 'texture'),
    hasShader: stringOr(fragmentShaderFile) !== '',
  };
}
