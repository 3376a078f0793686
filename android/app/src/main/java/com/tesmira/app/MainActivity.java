package com.tesmira.app;

import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.PluginHandle;
import ee.forgr.capacitor.social.login.GoogleProvider;
import ee.forgr.capacitor.social.login.SocialLoginPlugin;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(SmsReceiverPlugin.class);
        // an app that the system revives gets the link that once started it: that one is done with
        boolean isRevived = savedInstanceState != null || (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isRevived) getIntent().setData(null);
        super.onCreate(savedInstanceState);
    }

    /** Where Google asks the user for one more consent, its plugin waits for the answer, and gets it only from here. */
    @Override
    protected void onActivityResult(int requestCode, int resultCode, Intent data) {
        boolean isForGoogle = requestCode >= GoogleProvider.REQUEST_AUTHORIZE_GOOGLE_MIN && requestCode < GoogleProvider.REQUEST_AUTHORIZE_GOOGLE_MAX;
        PluginHandle signIn = isForGoogle && getBridge() != null ? getBridge().getPlugin("SocialLogin") : null;
        if (signIn != null) ((SocialLoginPlugin) signIn.getInstance()).handleGoogleLoginIntent(requestCode, data);
        else super.onActivityResult(requestCode, resultCode, data);
    }
}
