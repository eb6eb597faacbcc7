package app.quillmere;

import com.alipay.sdk.app.PayTask;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;

/** Hands an order to Alipay and brings its answer back. */
@CapacitorPlugin(name = "Alipay")
public class AlipayPlugin extends Plugin {

    @PluginMethod
    public void pay(PluginCall call) {
        String order = call.getString("order", "");
        // It waits for its user, and no other plugin should wait with it.
        new Thread(() -> {
            try {
                Map<String, String> answer = new PayTask(getActivity()).payV2(order, true);
                call.resolve(
                    new JSObject().put("status", answer.get("resultStatus")).put("message", answer.get("memo"))
                );
            } catch (RuntimeException error) {
                call.reject(error.getMessage());
            }
        })
            .start();
    }
}
