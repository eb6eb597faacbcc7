package app.quillmere;

import com.alipay.sdk.app.PayTask;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Map;

/** Opens Alipay to pay for an order, and returns the result of the payment. */
@CapacitorPlugin(name = "Alipay")
public class AlipayPlugin extends Plugin {

    @PluginMethod
    public void pay(PluginCall call) {
        String order = call.getString("order", "");
        // `payV2` blocks until the user has paid or cancelled. Its own thread keeps it from blocking other plugins.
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
