import QRCode from 'qrcode'

/** A QR code as an SVG path. `size` is its width, in dots. */
export function qrCode(address: string) {
  const { data, size } = QRCode.create(address, { errorCorrectionLevel: 'M' }).modules
  const dots = Array.from(data, (dark, index) => dark ? `M${index % size} ${Math.floor(index / size)}h1v1h-1z` : '').join('')
  return { dots, size }
}
