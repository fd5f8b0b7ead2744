/**
 * Splits a text at these separators, but not within brackets: "麦田公司（互联网，300人），上海" has two parts. `separators` needs
 * the flag `g`.
 */
export function splitOutsideBrackets(text: string, separators: RegExp) {
  const masked = text.replace(/[（(][^（()）]*[）)]/g, brackets => '_'.repeat(brackets.length))
  const cuts = [...masked.matchAll(separators)]
  return [...cuts, undefined].map((cut, index) =>
    text.slice(index && cuts[index - 1].index + cuts[index - 1][0].length, cut?.index).trimStart())
}
