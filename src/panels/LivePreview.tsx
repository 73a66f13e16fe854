export { attachLivePreview } from '../../preview/attachLivePreview';
export { useLivePreview } from '../../preview/livePreview';
export { runToAllDestinations } from '../../preview/runToAllDestinations';
export { PreviewWindowControl } from '../../preview/window/PreviewWindowControl';
