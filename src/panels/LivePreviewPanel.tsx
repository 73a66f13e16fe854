export { LivePreviewPanel as default } from '../../preview/panel/LivePreviewPanel';
export { RunPreviewButton } from '../../preview/panel/RunPreviewButton';
