/*
 * Judges a filter's cost per resource and words the result for display. performanceVerdict
 * collects one finding from each judge function, then splits them into summary rows, a sorted list
 * of warnings and an overall level. The judges get their levels from the shared thresholds and
 * pass their advice through warn, which drops it when the level is harmless. Nothing is kept
 * between calls: the result follows from the facts, the statistics and the phone flag alone.
 */
import { pluralize } from '../../base/pluralize';
import type { EngineLoopStats } from '../../bridge/engine/kelvraNative';
import { formatCount, formatMegabytes } from './formatCounts';
import type { PerformanceFacts } from './performanceFacts';
import {
  PERF_THRESHOLDS,
  type PerformanceLevel,
  rateFrameRate,
  rateMeasure,
  worstLevel,
} from './thresholds';

export type PerformanceResource = 'textures' | 'geometry' | 'package' | 'gpu' | 'fps';

/**
 * A row is there even when its resource is fine or could not be measured; `value` is finished
 * display text, not a number to compute with.
 */
export interface ResourceSummary {
  readonly resource: PerformanceResource;
  readonly label: string;
  readonly level: PerformanceLevel;
  readonly value: string;
}

export interface PerformanceWarning {
  readonly resource: PerformanceResource;
  readonly level: PerformanceLevel;
  readonly cause: string;
  readonly impact: string;
  readonly recommendation: string;
}

/**
 * `overall` comes from the summary levels and not from the warnings, so it holds even where a
 * second warning was left out.
 */
export interface PerformanceVerdict {
  readonly overall: PerformanceLevel;
  readonly summary: readonly ResourceSummary[];
  readonly warnings: readonly PerformanceWarning[];
  /** The preview has run, so the figures of the GPU and the frame rate are real. */
  readonly measuredRuntime: boolean;
}

/**
 * What one judge function returns: a single row and no, one or two warnings.
 */
interface Finding {
  readonly summary: ResourceSummary;
  readonly warnings: readonly PerformanceWarning[];
}

type Advice = Pick<PerformanceWarning, 'cause' | 'impact' | 'recommendation'>;
type Stats = EngineLoopStats | null | undefined;

/** `needsPhone`: what runs here can't measure the GPU and the frame rate of a device. */
export function performanceVerdict(
  facts: PerformanceFacts,
  stats: Stats,
  needsPhone = false,
): PerformanceVerdict {
  // The order here is the order of the summary rows and, within a level, of the warnings. Geometry
  // has no row without a model, while the others stay in place with a text such as 'None' or 'Not
  // measured'.
  const findings = [
    judgeTextures(facts),
    ...(facts.modelCount > 0 ? [judgeGeometry(facts)] : []),
    judgePackage(facts),
    judgeGpu(stats, needsPhone),
    judgeFrameRate(stats),
  ];
  const warnings = findings.flatMap((finding) => finding.warnings);
  // 'unknown' ranks below 'good' in worstLevel, so starting from 'good' keeps unmeasured rows from
  // making the whole verdict unknown. The two filters put high warnings first and keep the judges'
  // order within both groups.
  return {
    overall: worstLevel('good', ...findings.map(({ summary }) => summary.level)),
    summary: findings.map(({ summary }) => summary),
    warnings: [
      ...warnings.filter(({ level }) => level === 'high'),
      ...warnings.filter(({ level }) => level !== 'high'),
    ],
    measuredRuntime: hasMeasuredRuntime(stats),
  };
}

/**
 * Needs both the native figures and a positive frame rate: statistics that arrive before the first
 * fps reading do not count as measured. Boolean() turns a missing `native` into a plain false.
 */
export const hasMeasuredRuntime = (stats: Stats) => Boolean(stats?.native && stats.fps > 0);

/** The advice as a warning, unless the level gives no cause for one. */
function warn(resource: PerformanceResource, level: PerformanceLevel, advice: Advice) {
  // An array of one or none, so callers can spread it or use it directly as their warnings. Both
  // 'good' and 'unknown' give the empty one.
  return level === 'warning' || level === 'high' ? [{ resource, level, ...advice }] : [];
}

/**
 * Rates the longest edge and the decoded memory apart and shows the worse level. When both reach
 * the same level, just the edge warning appears. With an edge of 2048px and 200 MiB the levels are
 * 'warning' and 'high', so both warnings appear and performanceVerdict moves the memory one ahead.
 */
function judgeTextures(facts: PerformanceFacts): Finding {
  const { textureCount, maxTextureEdge, textureDecodedBytes } = facts;
  const edge = rateMeasure('textureEdge', maxTextureEdge);
  const memory = rateMeasure('textureVram', textureDecodedBytes);
  const size = formatMegabytes(textureDecodedBytes);
  return {
    summary: {
      resource: 'textures',
      label: 'Texture usage',
      level: worstLevel(edge, memory),
      value:
        textureCount === 0
          ? 'None'
          : `${textureCount} · up to ${maxTextureEdge}px · ${size} in memory`,
    },
    warnings: [
      ...warn('textures', edge, {
        cause: `A texture is ${maxTextureEdge}px on its longest edge.`,
        impact:
          'Large textures use more GPU memory and bandwidth, which can reduce FPS and warm the device on lower-end phones.',
        recommendation: `Resize textures to ${PERF_THRESHOLDS.textureEdge.warning}px or smaller unless the detail is essential.`,
      }),
      ...(memory === edge
        ? []
        : warn('textures', memory, {
            cause: `Textures occupy about ${size} once uploaded to the GPU.`,
            impact:
              'A large texture footprint competes with the host app for GPU memory and can cause stalls or eviction on memory-constrained devices.',
            recommendation:
              'Reduce texture resolutions or the number of textures, or share one atlas across layers.',
          })),
    ],
  };
}

/**
 * Runs just for packages with a model. The level depends on the triangle total alone; the model
 * count serves the text.
 */
function judgeGeometry({ modelCount, totalTriangles }: PerformanceFacts): Finding {
  const level = rateMeasure('triangles', totalTriangles);
  const triangles = formatCount(totalTriangles);
  return {
    summary: {
      resource: 'geometry',
      label: '3D geometry',
      level,
      value: `${pluralize(modelCount, 'model')} · ${triangles} triangles`,
    },
    warnings: warn('geometry', level, {
      cause: `3D models total ${triangles} triangles.`,
      impact:
        'High triangle counts raise vertex processing cost every frame, which can lower FPS on mid-range GPUs.',
      recommendation: `Decimate meshes toward ${formatCount(PERF_THRESHOLDS.triangles.warning)} triangles or fewer, or use a lower level of detail.`,
    }),
  };
}

/**
 * The level is taken from the byte count, while the text shows `packageSize` as it comes, so the
 * two facts must describe the same package.
 */
function judgePackage({ packageBytes, packageSize }: PerformanceFacts): Finding {
  const level = rateMeasure('packageBytes', packageBytes);
  return {
    summary: { resource: 'package', label: 'Package size', level, value: packageSize },
    warnings: warn('package', level, {
      cause: `The package is ${packageSize}.`,
      impact:
        'A large package takes longer to download and decrypt on the device before the filter can run.',
      recommendation:
        'Compress or downscale the heaviest assets — the Files panel shows which ones dominate the size.',
    }),
  };
}

/**
 * Without native figures the level is 'unknown', which raises no warning and does not lower the
 * overall level. `needsPhone` then changes just the hint in the row; once there are figures it has
 * no effect.
 */
function judgeGpu(stats: Stats, needsPhone: boolean): Finding {
  const native = stats?.native;
  const row = { resource: 'gpu', label: 'GPU impact' } as const;
  if (!native) {
    return {
      summary: {
        ...row,
        level: 'unknown',
        value: needsPhone ? 'Try it on a phone' : 'Run the preview to measure',
      },
      warnings: [],
    };
  }
  // Passes and fill are rated apart and follow the same rule as textures: at an equal level the
  // pass warning stands for both.
  const passes = rateMeasure('renderPasses', native.renderPasses);
  const fill = rateMeasure('fillKilopixels', native.renderKilopixels);
  // For display only. The fill level uses the unrounded kilopixels, so 27,900 reads as 28 MP and
  // is still below the warning limit of 28,000.
  const megapixels = Math.round(native.renderKilopixels / 1000);
  return {
    summary: {
      ...row,
      level: worstLevel(passes, fill),
      value: `${native.renderPasses} passes · ${megapixels} MP fill`,
    },
    warnings: [
      ...warn('gpu', passes, {
        cause: `The frame renders ${native.renderPasses} passes (including the engine's own stages).`,
        impact:
          'Each pass is a full render-target bind and draw. This count is unusually high even allowing for the fixed pipeline, so extra full-frame passes are multiplying the per-frame GPU cost.',
        recommendation:
          'Combine your chain passes where possible, or move effects that do not need their own pass inline; fewer stacked beauty/shader stages means fewer passes.',
      }),
      ...(fill === passes
        ? []
        : warn('gpu', fill, {
            cause: `Passes fill about ${megapixels} megapixels per frame.`,
            impact:
              'High fill rate is the main cost on integrated and mobile GPUs and is a common cause of dropped frames.',
            recommendation:
              'Reduce full-screen passes, render at a lower scale, or limit overdraw between layers.',
          })),
    ],
  };
}

/**
 * The scale runs the other way here, since a lower rate is worse: 24 fps is 'high', 25 to just
 * under 50 is 'warning', and 50 is 'good'.
 */
function judgeFrameRate(stats: Stats): Finding {
  // The defaults cover missing statistics as well as missing fields. A rate of 0 then becomes
  // 'unknown' and reads 'Not measured'.
  const { fps = 0, frame = 0 } = stats ?? {};
  const level = rateFrameRate(fps);
  // A frame time of 0 means there is none to show, so the text ends after the fps.
  const frameTime = frame ? ` · ${frame.toFixed(1)} ms/frame` : '';
  return {
    summary: {
      resource: 'fps',
      label: 'FPS impact',
      level,
      value: fps > 0 ? `${fps} fps${frameTime}` : 'Not measured',
    },
    warnings: warn('fps', level, {
      cause: `The preview is running at ${fps} fps on this machine.`,
      impact:
        level === 'high'
          ? 'This is well below a smooth frame rate; a weaker device will be slower still.'
          : 'This is below a smooth 60/50 fps; lower-end devices will have less headroom.',
      recommendation:
        'Address the heaviest resource above (textures, geometry, or GPU passes); the per-stage timings show where the frame goes.',
    }),
  };
}
