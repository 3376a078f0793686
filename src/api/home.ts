import { request } from '@/utils/server/request'

/** A picture or a menu entry that opens a screen of the app. */
export interface Banner {
  pic: string
  url?: string
}

export interface MenuEntry extends Banner {
  name: string
}

export const getIndexData = () => request.get<{ banner?: Banner[]; menus?: MenuEntry[] }>('index', {}, { noAuth: true })

/** Settings of the customer service: the address of its web page. */
export const kefuConfig = () => request.get<{ yzfUrl?: string }>('public/kefu/config', {}, { noAuth: true })
