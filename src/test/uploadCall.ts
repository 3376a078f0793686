/** A minimal XMLHttpRequest for uploads, which Node does not have. */
export class FakeXMLHttpRequest {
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
  private readonly controller = new AbortController()
  open(_method: string, url: string) {
    this.url = url
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  abort() {
    this.controller.abort()
    this.onabort?.()
  }
  send(body: FormData) {
    fetch(this.url, { method: 'POST', headers: this.headers, body, signal: this.controller.signal })
      .then(async response =>
        Object.assign(this, { status: response.status, responseText: await response.text() }).onload?.(),
      )
      .catch(() => this.onerror?.())
      .finally(() => this.onloadend?.())
  }
}
