/*
 * Offers cameras, bundled samples and imported media as one list and turns the choice back into a
 * store action. Option values are plain strings, so cameras are marked by a prefix that the
 * select's value builds and chooseSource takes off again. The shown value is derived from the
 * store, so a choice shows only after the store has changed. The camera list is refreshed on mount
 * and whenever the browser reports a device change.
 */
import { useEffect } from 'react';
import { bundledPreviewSamples, usePreviewSource } from '../../../engine/previewSource';
import { Select, type SelectOption } from '../../../ui/controls/Select';
import { CameraIcon, ImageIcon, ImportIcon, VideoIcon } from '../shellIcons';
import { importPreviewMedia } from './importPreviewMedia';
import styles from './TopBar.module.css';

const cameraPrefix = 'camera:';

const samples: readonly SelectOption[] = Object.entries(bundledPreviewSamples).map(
  ([value, { name, mediaType }]) => ({ value, label: name, icon: iconOf(mediaType) }),
);

/** What the engine preview is fed from. */
export function PreviewSourceSelect() {
  const kind = usePreviewSource((source) => source.kind);
  const deviceId = usePreviewSource((source) => source.deviceId);
  const devices = usePreviewSource((source) => source.devices);
  const media = usePreviewSource((source) => source.media);
  useCameraList();

  // Until the author allows the camera, it has no id to be chosen by: only "automatic" means it.
  const cameras = devices
    .filter(({ deviceId }) => deviceId !== '')
    .map((device) => ({
      value: `${cameraPrefix}${device.deviceId}`,
      label: device.label,
      note: device.note,
      icon: <CameraIcon />,
    }));
  // Its value is the bare kind, the same string the select's value falls back to when the kind
  // isn't "camera", so the entry shows as chosen.
  const imported = media && {
    value: kind,
    label: media.name,
    note: 'Imported media',
    icon: iconOf(kind),
  };
  const options: readonly SelectOption[] = [
    { value: cameraPrefix, label: 'Camera — automatic', icon: <CameraIcon /> },
    ...cameras,
    ...samples,
    ...(imported ? [imported] : []),
    {
      value: 'import-media',
      label: 'Import…',
      note: 'Picture or video',
      icon: <ImportIcon />,
    },
  ];

  return (
    <Select
      aria-label="Preview source"
      className={styles.source}
      value={kind === 'camera' ? `${cameraPrefix}${deviceId ?? ''}` : kind}
      options={options}
      onChange={chooseSource}
    />
  );
}

function iconOf(kind: string) {
  return kind === 'image' ? <ImageIcon /> : <VideoIcon />;
}

function chooseSource(value: string): void {
  const { chooseCamera, chooseBundled } = usePreviewSource.getState();
  // "camera:abc" chooses the device "abc"; "camera:" alone leaves an empty string, which becomes
  // null and means automatic.
  if (value.startsWith(cameraPrefix)) chooseCamera(value.slice(cameraPrefix.length) || null);
  else if (value === 'sample-image' || value === 'sample-video') chooseBundled(value);
  else if (value === 'import-media') void importPreviewMedia();
}

/** Cameras come and go while the editor is open. */
function useCameraList(): void {
  useEffect(() => {
    const refresh = () => void usePreviewSource.getState().refresh();
    refresh();
    // Browsers leave mediaDevices undefined on pages that aren't a secure context, hence the
    // optional calls.
    const devices = navigator.mediaDevices;
    devices?.addEventListener('devicechange', refresh);
    return () => devices?.removeEventListener('devicechange', refresh);
  }, []);
}
