package com.tesmira.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat brings its answers to an activity of this name. */
public class WXPayEntryActivity extends WechatResponseActivity {}
