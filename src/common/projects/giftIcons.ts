/** Those of a member's gifts, by their numbers. */
export const giftIcons: Record<number, string> = {
  1: 'i-tabler-message-2-star',
  2: 'i-tabler-ticket',
  3: 'i-tabler-player-play',
  4: 'i-tabler-gift',
  5: 'i-tabler-bolt',
}
