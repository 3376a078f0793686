package com.tesmira.app;

import android.content.Intent;
import android.os.Bundle;
import com.getcapacitor.BridgeActivity;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(SmsReceiverPlugin.class);
        // an app that the system revives gets the link that once started it: that one is done with
        boolean isRevived = savedInstanceState != null || (getIntent().getFlags() & Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY) != 0;
        if (isRevived) getIntent().setData(null);
        super.onCreate(savedInstanceState);
    }
}
