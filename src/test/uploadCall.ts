/** A minimal XMLHttpRequest for uploads, which Node does not have. */
export class UploadCall {
  upload = {}
  onload?: () => void
  onerror?: () => void
  onabort?: () => void
  onloadend?: () => void
  status = 0
  responseText = ''
  getResponseHeader = () => null
  private url = ''
  private readonly headers: Record<string, string> = {}
  private readonly call = new AbortController()
  open(_method: string, url: string) {
    this.url = url
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  abort() {
    this.call.abort()
    this.onabort?.()
  }
  send(body: FormData) {
    fetch(this.url, { method: 'POST', headers: this.headers, body, signal: this.call.signal })
      .then(async reply => Object.assign(this, { status: reply.status, responseText: await reply.text() }).onload?.())
      .catch(() => this.onerror?.())
      .finally(() => this.onloadend?.())
  }
}
