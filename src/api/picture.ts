import { record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'

/** A picture of any server as base64 text, to be drawn upon: a browser locks canvases that hold foreign ones. */
export const imageBase64 = (url: string, signal?: AbortSignal) => request.post('qrcode/base64', { url }, { read: record({ code: text }), noAuth: true, signal })
