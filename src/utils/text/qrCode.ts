/** Creates a QR code as a data URL. */
export async function createQrCode(content: string) {
  const { default: qrcode } = await import('qrcode-generator')
  const code = qrcode(0, 'M')
  code.addData(content)
  code.make()
  return code.createDataURL(8, 8)
}
