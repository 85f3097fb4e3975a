/**
 * What an area remembers of a company or of a world, begun when it is first asked for:
 *
 *     const plansOf = remember((company: Company) => new Map<string, Plan>())
 *
 * A reset puts new worlds and companies in place of the old ones, so that nothing has to be emptied.
 */
export function remember<Owner extends object, Memory>(
  begin: (owner: Owner) => Memory,
): (owner: Owner) => Memory {
  const memories = new WeakMap<Owner, Memory>()
  return owner => {
    const memory = memories.get(owner) ?? begin(owner)
    memories.set(owner, memory)
    return memory
  }
}
