import { Capacitor, registerPlugin } from '@capacitor/core'

interface SmsReceiver {
  registerReceiver(options: object, onMessage: (message: { smsContent?: string }) => void): Promise<string>
}

let receiver: SmsReceiver | undefined
let listener: ((text: string) => void) | undefined

/**
 * Calls `onMessage` for each incoming text message until the returned function is called. Only one listener at a time,
 * and only on phones with the plugin.
 */
export function listenForSms(onMessage: (text: string) => void) {
  listener = onMessage
  if (Capacitor.isPluginAvailable('SmsReceiver')) {
    receiver ??= registerPlugin<SmsReceiver>('SmsReceiver')
    // an earlier receiver may still be active: its messages are ignored
    receiver.registerReceiver({}, ({ smsContent = '' }) => void (listener === onMessage && onMessage(smsContent))).catch(error => console.warn('[SMS] Not heard:', error))
  }
  return () => {
    if (listener === onMessage) listener = undefined
  }
}
