export { AddLayerDialog } from '../../import/add-layer/dialog/AddLayerDialog';
export { runAddLayer } from '../../import/add-layer/runAddLayer';
