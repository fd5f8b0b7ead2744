/** Templates that are not offered as Word documents, by where the export is asked for. */
export const withoutWord = { sheet: [5, 6, 102, 103], page: [5, 6] }

export type ExportPlace = keyof typeof withoutWord
