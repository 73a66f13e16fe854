export { importDroppedFiles } from '../../import/drop/importDroppedFiles';
