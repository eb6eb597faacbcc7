import Capacitor
import WebKit

class AppViewController: CAPBridgeViewController {
    /// A phone restored from a backup knows where an update has put its resources, but does not have them: backups
    /// leave them out. Once that is forgotten, the app starts with those that it was installed with.
    override func instanceDescriptor() -> InstanceDescriptor {
        let descriptor = super.instanceDescriptor()
        if FileManager.default.fileExists(atPath: descriptor.appLocation.path) { return descriptor }
        KeyValueStore.standard["serverBasePath"] = nil as String?
        return super.instanceDescriptor()
    }

    override func capacitorDidLoad() {
        guard let controller = webView?.configuration.userContentController else { return }
        keepPluginsToApp(controller)
        prepareHostedPages(controller)
    }

    /// Web pages in a frame may come from anywhere: the app's plugins, those for files included, are none of theirs.
    private func keepPluginsToApp(_ controller: WKUserContentController) {
        guard let receiver = webView?.navigationDelegate as? WKScriptMessageHandler else { return }
        controller.removeScriptMessageHandler(forName: "bridge")
        controller.add(MainFrameMessages(receiver: receiver), name: "bridge")
    }

    /// Web pages that the app shows in a frame talk with it through this script.
    private func prepareHostedPages(_ controller: WKUserContentController) {
        guard let file = Bundle.main.url(forResource: "hosted-page", withExtension: "js", subdirectory: "public/static"),
              let source = try? String(contentsOf: file, encoding: .utf8) else { return }
        controller.addUserScript(WKUserScript(source: source, injectionTime: .atDocumentStart, forMainFrameOnly: false))
    }
}

/// Passes on what the app itself has sent.
private class MainFrameMessages: NSObject, WKScriptMessageHandler {
    private weak var receiver: WKScriptMessageHandler?

    init(receiver: WKScriptMessageHandler) {
        self.receiver = receiver
    }

    func userContentController(_ userContentController: WKUserContentController, didReceive message: WKScriptMessage) {
        guard message.frameInfo.isMainFrame else { return }
        receiver?.userContentController(userContentController, didReceive: message)
    }
}
