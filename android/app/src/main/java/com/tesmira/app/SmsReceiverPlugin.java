package com.tesmira.app;

import android.app.Activity;
import android.content.BroadcastReceiver;
import android.content.Context;
import android.content.Intent;
import android.content.IntentFilter;
import android.os.Bundle;
import androidx.activity.result.ActivityResult;
import androidx.core.content.ContextCompat;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.ActivityCallback;
import com.getcapacitor.annotation.CapacitorPlugin;
import com.google.android.gms.auth.api.phone.SmsRetriever;
import com.google.android.gms.common.api.CommonStatusCodes;
import com.google.android.gms.common.api.Status;

/**
 * Hands the next message with a code to the app, once the user agrees to that message.
 * The app needs no permission to read messages, and sees no other.
 */
@CapacitorPlugin(name = "SmsReceiver")
public class SmsReceiverPlugin extends Plugin {

    private PluginCall listener;
    private BroadcastReceiver receiver;

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void registerReceiver(PluginCall call) {
        if (listener != null) listener.release(getBridge());
        call.setKeepAlive(true);
        listener = call;
        if (receiver == null) listen();
        SmsRetriever.getClient(getContext()).startSmsUserConsent(null);
    }

    private void listen() {
        receiver = new BroadcastReceiver() {
            @Override
            public void onReceive(Context context, Intent intent) {
                Bundle extras = intent.getExtras();
                if (extras == null) return;
                Status status = (Status) extras.get(SmsRetriever.EXTRA_STATUS);
                Intent question = (Intent) extras.get(SmsRetriever.EXTRA_CONSENT_INTENT);
                // after five minutes without a message the service gives up
                if (status == null || status.getStatusCode() != CommonStatusCodes.SUCCESS || question == null) return;
                startActivityForResult(listener, question, "answered");
            }
        };
        ContextCompat.registerReceiver(
            getContext(),
            receiver,
            new IntentFilter(SmsRetriever.SMS_RETRIEVED_ACTION),
            SmsRetriever.SEND_PERMISSION,
            null,
            ContextCompat.RECEIVER_EXPORTED
        );
    }

    @ActivityCallback
    private void answered(PluginCall call, ActivityResult result) {
        if (call == null || result.getResultCode() != Activity.RESULT_OK || result.getData() == null) return;
        call.resolve(new JSObject().put("smsContent", result.getData().getStringExtra(SmsRetriever.EXTRA_SMS_MESSAGE)));
    }

    @Override
    protected void handleOnDestroy() {
        if (receiver != null) getContext().unregisterReceiver(receiver);
        receiver = null;
    }
}
