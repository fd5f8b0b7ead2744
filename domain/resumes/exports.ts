/** Templates that are not offered as Word documents, by where the export is asked for. */
const withoutWord = { sheet: [5, 6, 102, 103], page: [5, 6] }

export type ExportPlace = keyof typeof withoutWord

export const refuseWord = (styleId: number, from: ExportPlace) =>
  withoutWord[from].includes(styleId) ? '此模板暂不支持下载Word格式,请切换其他模板！' : undefined
