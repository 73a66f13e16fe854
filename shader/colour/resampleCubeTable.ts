import { type CubeTable, sizeWords } from './cubeTable';

/** Where the points of one axis of the new table fall between the points of the old one. */
interface AxisSteps {
  readonly lower: readonly number[];
  readonly upper: readonly number[];
  readonly weight: readonly number[];
}

type ColourAt = (red: number, green: number, blue: number, channel: number) => number;

/** Longer titles would push the size line out of reach of readers that only look at the head. */
const longestTitle = 200;

/** The file text of the table as a plain 3D one of `size` points over the inputs 0 to 1. */
export function resampledCubeText(table: CubeTable, size: number): string {
  const colourAt = table.kind === '3D' ? latticeReader(table, size) : curveReader(table, size);
  const title = (table.title || 'Kelvra LUT').slice(0, longestTitle).replaceAll('"', "'");
  const lines = [
    `TITLE "${title}"`,
    `# Rewritten by Kelvra Studio from a ${sizeWords(table)} table.`,
    `LUT_3D_SIZE ${size}`,
  ];
  for (let blue = 0; blue < size; blue++) {
    for (let green = 0; green < size; green++) {
      for (let red = 0; red < size; red++) {
        const row = [0, 1, 2].map((channel) => colourAt(red, green, blue, channel).toFixed(6));
        lines.push(row.join(' '));
      }
    }
  }
  return `${lines.join('\n')}\n`;
}

function axisSteps(table: CubeTable, channel: number, size: number): AxisSteps {
  const low = table.domainMin[channel]!;
  const high = table.domainMax[channel]!;
  const last = table.size - 1;
  const positions = Array.from({ length: size }, (_, index) => {
    const input = index / (size - 1);
    return Math.min(Math.max(((input - low) / (high - low)) * last, 0), last);
  });
  const lower = positions.map(Math.floor);
  return {
    lower,
    upper: lower.map((point) => Math.min(point + 1, last)),
    weight: positions.map((position, index) => position - lower[index]!),
  };
}

const mix = (from: number, to: number, weight: number) => from * (1 - weight) + to * weight;

function latticeReader(table: CubeTable, size: number): ColourAt {
  const { values, size: points } = table;
  const reds = axisSteps(table, 0, size);
  const greens = axisSteps(table, 1, size);
  const blues = axisSteps(table, 2, size);
  return (red, green, blue, channel) => {
    const left = reds.lower[red]! * 3 + channel;
    const right = reds.upper[red]! * 3 + channel;
    const alongRed = (greenPoint: number, bluePoint: number) => {
      const row = (bluePoint * points + greenPoint) * points * 3;
      return mix(values[row + left]!, values[row + right]!, reds.weight[red]!);
    };
    const alongGreen = (bluePoint: number) =>
      mix(
        alongRed(greens.lower[green]!, bluePoint),
        alongRed(greens.upper[green]!, bluePoint),
        greens.weight[green]!,
      );
    return mix(alongGreen(blues.lower[blue]!), alongGreen(blues.upper[blue]!), blues.weight[blue]!);
  };
}

/** Each channel of a 1D table is a curve of its own, so one axis holds all that it can give. */
function curveReader(table: CubeTable, size: number): ColourAt {
  const curves = [0, 1, 2].map((channel) => {
    const { lower, upper, weight } = axisSteps(table, channel, size);
    const entry = (point: number) => table.values[point * 3 + channel]!;
    return lower.map((point, index) => mix(entry(point), entry(upper[index]!), weight[index]!));
  });
  return (red, green, blue, channel) => curves[channel]![[red, green, blue][channel]!]!;
}
