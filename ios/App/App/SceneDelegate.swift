import UIKit
import Capacitor
import WebKit

/// The phone answers the app's own page alone, as it does on Android: a web page that the app shows in a frame could ask its plugins for anything.
final class OwnPageOnly: NSObject, WKScriptMessageHandler {
    private weak var bridge: WKScriptMessageHandler?

    init(bridge: WKScriptMessageHandler) {
        self.bridge = bridge
    }

    func userContentController(_ userContentController: WKUserContentController, didReceive message: WKScriptMessage) {
        guard message.frameInfo.isMainFrame else { return }
        bridge?.userContentController(userContentController, didReceive: message)
    }
}

class AppViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        guard let messages = webView?.configuration.userContentController, let bridge = webView?.navigationDelegate as? WKScriptMessageHandler else {
            fatalError("Capacitor takes its messages in another way: frames have to be kept out there")
        }
        messages.removeScriptMessageHandler(forName: "bridge")
        messages.add(OwnPageOnly(bridge: bridge), name: "bridge")
    }

    /// Whenever the app appears again, as after the camera or the album, the status bar plugin sets the text colour of its configuration.
    override func viewDidAppear(_ animated: Bool) {
        let style = statusBarStyle
        super.viewDidAppear(animated)
        // the bridge queues changes, so this one follows the plugin's
        bridge?.statusBarStyle = style
    }
}

class SceneDelegate: UIResponder, UIWindowSceneDelegate {
    var window: UIWindow?

    func scene(_ scene: UIScene, willConnectTo session: UISceneSession, options connectionOptions: UIScene.ConnectionOptions) {
        guard let windowScene = scene as? UIWindowScene else { return }

        window = UIWindow(windowScene: windowScene)
        window?.rootViewController = AppViewController()
        window?.makeKeyAndVisible()

        SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)
    }

    func scene(_ scene: UIScene, openURLContexts URLContexts: Set<UIOpenURLContext>) {
        SceneDelegateProxy.shared.scene(scene, openURLContexts: URLContexts)
    }

    func scene(_ scene: UIScene, continue userActivity: NSUserActivity) {
        SceneDelegateProxy.shared.scene(scene, continue: userActivity)
        // WeChat's plugin waits for the answers of WeChat under this name, and nobody else calls it
        NotificationCenter.default.post(name: Notification.Name("capacitorContinueUserActivity"), object: ["userActivity": userActivity])
    }
}
