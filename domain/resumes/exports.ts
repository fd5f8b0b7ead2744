/** Ids of templates that can't be exported to Word, depending on where in the app the export starts. */
const withoutWord = { sheet: [5, 6, 102, 103], page: [5, 6] }

export type ExportPlace = keyof typeof withoutWord

export const refuseWordExport = (styleId: number, from: ExportPlace) =>
  withoutWord[from].includes(styleId) ? '此模板暂不支持下载Word格式,请切换其他模板！' : undefined
