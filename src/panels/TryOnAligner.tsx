export { TryOnAligner as default } from '../../calibration/TryOnAligner';
