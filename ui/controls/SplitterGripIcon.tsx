/**
 * Two chevrons that point both ways across the bar. They stand one behind the other along it: side by
 * side, its five pixels would make them a ring.
 */
export function SplitterGripIcon({ axis }: { readonly axis: 'x' | 'y' }) {
  return (
    <svg
      width={axis === 'x' ? 5 : 15}
      height={axis === 'x' ? 15 : 5}
      viewBox={axis === 'x' ? '0 0 5 15' : '0 0 15 5'}
      fill="none"
      stroke="currentColor"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path
        d={
          axis === 'x'
            ? 'M3.4 1.5 1.4 4l2 2.5M1.6 8.5l2 2.5-2 2.5'
            : 'M1.5 3.4 4 1.4l2.5 2M8.5 1.6l2.5 2 2.5-2'
        }
      />
    </svg>
  );
}
