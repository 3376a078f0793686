package com.tesmira.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat brings its answers to an activity of this name. */
public class WXEntryActivity extends WechatResponseActivity {

    /** Any app can open it, also without an answer: this invisible window would then stay and take every tap. */
    @Override
    protected void onResume() {
        super.onResume();
        finish();
    }
}
