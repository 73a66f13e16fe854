export const strengthLabels = ['Too short', 'Add a mix', 'Almost there', 'Strong enough'] as const;

/** 0 to 3: a point each for length, for both letter cases, and for anything but letters. */
export function passwordStrength(password: string): number {
  const points = [
    password.length >= 8,
    /[a-z]/.test(password) && /[A-Z]/.test(password),
    /[^A-Za-z]/.test(password),
  ];
  return points.filter(Boolean).length;
}
