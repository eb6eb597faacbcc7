package app.quillmere;

import android.content.Intent;
import android.content.pm.PackageInfo;
import android.net.Uri;
import androidx.core.content.FileProvider;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.io.File;

/** Reads the package id of a downloaded APK file, and opens the file in the system's installer to update the app. */
@CapacitorPlugin(name = "Installer")
public class InstallerPlugin extends Plugin {

    private File fileOf(PluginCall call) {
        return new File(Uri.parse(call.getString("uri", "")).getPath());
    }

    @PluginMethod
    public void packageId(PluginCall call) {
        PackageInfo info = getContext().getPackageManager().getPackageArchiveInfo(fileOf(call).getPath(), 0);
        call.resolve(new JSObject().put("id", info == null ? "" : info.packageName));
    }

    @PluginMethod
    public void open(PluginCall call) {
        try {
            String authority = getContext().getPackageName() + ".fileprovider";
            Uri file = FileProvider.getUriForFile(getContext(), authority, fileOf(call));
            Intent intent = new Intent(Intent.ACTION_VIEW)
                .setDataAndType(file, "application/vnd.android.package-archive")
                .addFlags(Intent.FLAG_ACTIVITY_NEW_TASK | Intent.FLAG_GRANT_READ_URI_PERMISSION);
            getContext().startActivity(intent);
            call.resolve();
        } catch (RuntimeException error) {
            call.reject(error.getMessage());
        }
    }
}
