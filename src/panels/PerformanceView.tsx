export { PerformanceView as default } from '../../engine/performance/PerformanceView';
