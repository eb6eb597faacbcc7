import Capacitor
import WebKit

class AppViewController: CAPBridgeViewController {
    /// Returns the folder with the app's web files. An update of the app stores them in a new folder, which backups do
    /// not include. If that folder is missing on a restored phone, the files that the app was installed with are used.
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

    /// Lets only the app itself call native plugins. Web pages in an iframe may come from any site, and could otherwise
    /// read the app's files.
    private func keepPluginsToApp(_ controller: WKUserContentController) {
        guard let receiver = webView?.navigationDelegate as? WKScriptMessageHandler else { return }
        controller.removeScriptMessageHandler(forName: "bridge")
        controller.add(MainFrameMessages(receiver: receiver), name: "bridge")
    }

    /// Runs hosted-page.js at the start of every page. It lets web pages in an iframe exchange messages with the app.
    private func prepareHostedPages(_ controller: WKUserContentController) {
        guard let file = Bundle.main.url(forResource: "hosted-page", withExtension: "js", subdirectory: "public/static"),
              let source = try? String(contentsOf: file, encoding: .utf8) else { return }
        controller.addUserScript(WKUserScript(source: source, injectionTime: .atDocumentStart, forMainFrameOnly: false))
    }
}

/// Forwards messages from the main frame, which is the app, and ignores those from iframes.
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
