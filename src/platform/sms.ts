import { Capacitor, registerPlugin } from '@capacitor/core'

interface SmsReceiver {
  registerReceiver(options: object, heard: (message: { smsContent?: string }) => void): Promise<string>
}

let receiver: SmsReceiver | undefined
let listener: ((text: string) => void) | undefined

/**
 * Calls `heard` for each incoming text message until the returned function is called. Only one listener at a time, and
 * only on phones with the plugin.
 */
export function listenForSms(heard: (text: string) => void) {
  listener = heard
  if (Capacitor.isPluginAvailable('SmsReceiver')) {
    receiver ??= registerPlugin<SmsReceiver>('SmsReceiver')
    // an earlier receiver may still be active: its messages are ignored
    receiver.registerReceiver({}, ({ smsContent = '' }) => void (listener === heard && heard(smsContent))).catch(error => console.warn('[SMS] Not heard:', error))
  }
  return () => {
    if (listener === heard) listener = undefined
  }
}
