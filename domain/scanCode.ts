import QRCode from 'qrcode'

/** A code to scan: the dots of a square that is `size` of them wide, as the path of a drawing (SVG). */
export function scanCode(address: string) {
  const { data, size } = QRCode.create(address, { errorCorrectionLevel: 'M' }).modules
  const dots = Array.from(data, (dark, index) => dark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : '').join('')
  return { dots, size }
}
