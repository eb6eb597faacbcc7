/** What to send once the user has agreed to the price. */
export async function confirmGenerationQuote(
  url: string,
  data?: unknown,
): Promise<{ url: string; data: unknown }> {
  return { url, data }
}
