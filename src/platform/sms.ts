import { Capacitor, registerPlugin } from '@capacitor/core'

interface SmsReceiver {
  registerReceiver(options: object, onMessage: (message: { smsContent?: string }) => void): Promise<string>
}

let receiver: SmsReceiver | undefined
let currentListener: ((text: string) => void) | undefined

/**
 * Calls `onMessage` for each incoming text message until the returned function is called. There is only one listener
 * at a time, and messages arrive only on phones with the plugin.
 */
export function listenForSms(onMessage: (text: string) => void) {
  currentListener = onMessage
  if (Capacitor.isPluginAvailable('SmsReceiver')) {
    receiver ??= registerPlugin<SmsReceiver>('SmsReceiver')
    // an earlier receiver may still be active: its messages are ignored
    receiver
      .registerReceiver({}, ({ smsContent = '' }) => void (currentListener === onMessage && onMessage(smsContent)))
      .catch(error => console.warn('[SMS] Not heard:', error))
  }
  return () => {
    if (currentListener === onMessage) currentListener = undefined
  }
}
