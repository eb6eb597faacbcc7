const withoutSpace = (value: unknown) => (typeof value === 'string' ? value.replace(/\s/g, '') : value)

/**
 * Updates the details of a text on the screen, such as its title and outline, after they were loaded again. The service may
 * have removed white space when it saved a field. Such a field stays as it is: if its text changed while the user is
 * editing it, the cursor would jump to the end.
 */
export function updateDetails<T extends object>(shown: T, stored: Partial<T>) {
  for (const name of Object.keys(stored) as (keyof T)[])
    if (withoutSpace(shown[name]) !== withoutSpace(stored[name])) shown[name] = stored[name]!
}
