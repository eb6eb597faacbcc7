package app.quillmere;

import android.os.Bundle;
import android.webkit.WebSettings;
import androidx.webkit.WebViewCompat;
import androidx.webkit.WebViewFeature;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.Logger;
import java.io.IOException;
import java.io.InputStream;
import java.util.Collections;
import java.util.Scanner;

public class MainActivity extends BridgeActivity {

    @Override
    public void onCreate(Bundle savedInstanceState) {
        registerPlugin(InstallerPlugin.class);
        registerPlugin(AlipayPlugin.class);
        super.onCreate(savedInstanceState);
        // If the phone has no usable web view, there is no bridge, and Capacitor shows an error message.
        if (getBridge() == null) return;
        limitTextSize();
        prepareHostedPages();
    }

    /**
     * The web view enlarges all text by the text size that is set on the phone. Above 150 %, texts push buttons off a
     * small screen.
     */
    private void limitTextSize() {
        WebSettings settings = getBridge().getWebView().getSettings();
        settings.setTextZoom(Math.min(settings.getTextZoom(), 150));
    }

    /** Runs hosted-page.js at the start of every page. Web pages in an iframe use it to send messages to the app. */
    private void prepareHostedPages() {
        if (!WebViewFeature.isFeatureSupported(WebViewFeature.DOCUMENT_START_SCRIPT)) return;
        try (InputStream file = getAssets().open("public/static/hosted-page.js")) {
            String script = new Scanner(file, "UTF-8").useDelimiter("\\A").next();
            WebViewCompat.addDocumentStartJavaScript(getBridge().getWebView(), script, Collections.singleton("*"));
        } catch (IOException error) {
            Logger.error("No script for hosted pages", error);
        }
    }
}
