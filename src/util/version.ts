/** Above 0 when the first version is the newer one, 0 when they are the same. A missing number counts as 0. */
export function compareVersions(first: string, second: string): number {
  const [a, b] = [first, second].map(version => version.split('.').map(Number))
  for (let at = 0; at < Math.max(a!.length, b!.length); at++) {
    const difference = (a![at] || 0) - (b![at] || 0)
    if (difference) return difference
  }
  return 0
}
