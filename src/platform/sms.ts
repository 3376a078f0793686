import { Capacitor, registerPlugin } from '@capacitor/core'

interface SmsReceiver {
  registerReceiver(options: object, heard: (message: { smsContent?: string }) => void): Promise<string>
}

let receiver: SmsReceiver | undefined
let listener: ((text: string) => void) | undefined

/** Hears the text messages that arrive: one listener at a time, until the function it gets is called. Only a phone with the plugin hears any. */
export function listenForSms(heard: (text: string) => void) {
  listener = heard
  if (Capacitor.isPluginAvailable('SmsReceiver')) {
    receiver ??= registerPlugin<SmsReceiver>('SmsReceiver')
    // the phone may keep an earlier receiver: what it hears is for nobody
    receiver.registerReceiver({}, ({ smsContent = '' }) => void (listener === heard && heard(smsContent))).catch(error => console.warn('[SMS] Not heard:', error))
  }
  return () => {
    if (listener === heard) listener = undefined
  }
}
