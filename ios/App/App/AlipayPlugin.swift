import Capacitor

/// Hands an order to Alipay and brings its answer back.
@objc(AlipayPlugin)
class AlipayPlugin: CAPPlugin, CAPBridgedPlugin {
    let identifier = "AlipayPlugin"
    let jsName = "Alipay"
    let pluginMethods = [CAPPluginMethod(name: "pay", returnType: CAPPluginReturnPromise)]

    @objc func pay(_ call: CAPPluginCall) {
        DispatchQueue.main.async {
            AlipaySDK.defaultService()?.payOrder(call.getString("order") ?? "", fromScheme: "quillmere") { answer in
                call.resolve([
                    "status": answer?["resultStatus"] as? String ?? "",
                    "message": answer?["memo"] as? String ?? ""
                ])
            }
        }
    }

    /// Alipay comes back through the app's own address. False for any other one.
    static func takeAnswer(_ url: URL) -> Bool {
        guard url.host == "safepay" else { return false }
        AlipaySDK.defaultService()?.processOrder(withPaymentResult: url) { _ in }
        return true
    }
}
