/** Two chevrons that point both ways across the bar; drawn to fit its five pixels. */
export function SplitterGripIcon({ axis }: { readonly axis: 'x' | 'y' }) {
  return (
    <svg
      width={axis === 'x' ? 5 : 9}
      height={axis === 'x' ? 9 : 5}
      viewBox={axis === 'x' ? '0 0 5 9' : '0 0 9 5'}
      fill="none"
      stroke="currentColor"
      strokeWidth="0.9"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path
        d={
          axis === 'x'
            ? 'M1.7 2.3.6 4.5l1.1 2.2M3.3 2.3l1.1 2.2-1.1 2.2'
            : 'M2.3 1.7 4.5.6l2.2 1.1M2.3 3.3l2.2 1.1 2.2-1.1'
        }
      />
    </svg>
  );
}
