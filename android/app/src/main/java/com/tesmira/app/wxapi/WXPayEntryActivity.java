package com.tesmira.app.wxapi;

/** The same for payments. */
public class WXPayEntryActivity extends WXEntryActivity {}
