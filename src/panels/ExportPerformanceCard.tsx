export { ExportPerformanceCard as default } from '../../engine/performance/ExportPerformanceCard';
