import type { JsonObject } from '../../base/json';
import type { AiToolResult } from '../../bridge/aiRecords';
import type { ToolName } from './catalogue';
import { readCode } from './reading/readCode';
import { readDevicePerf } from './reading/readDevicePerf';
import { readState } from './reading/readState';

export type Tool = (args: JsonObject) => AiToolResult | Promise<AiToolResult>;

export const toolTable: Readonly<Partial<Record<ToolName, Tool>>> = {
  read_state: readState,
  read_code: readCode,
  read_device_perf: readDevicePerf,
};
