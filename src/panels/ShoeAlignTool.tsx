export { ShoeAlignTool as default } from '../../calibration/ShoeAlignTool';
