package org.example.aquarium.tcp;

import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;
import java.util.Base64;
import java.util.Map;
import java.util.concurrent.ConcurrentHashMap;

/** Opens any number of connections for the page. `src/platform/tcp-android.ts` describes the calls. */
@CapacitorPlugin(name = "Tcp")
public class TcpPlugin extends Plugin {

    /** By the id of the call that opened them. */
    private final Map<String, TcpConnection> connections = new ConcurrentHashMap<>();

    @PluginMethod(returnType = PluginMethod.RETURN_CALLBACK)
    public void open(PluginCall call) {
        call.setKeepAlive(true);
        TcpConnection connection = new TcpConnection();
        connections.put(call.getCallbackId(), connection);
        connection.open(
            call.getString("host"),
            call.getInt("port", 0),
            new TcpConnection.Listener() {
                @Override
                public void opened() {
                    call.resolve(new JSObject());
                }

                @Override
                public void received(byte[] data) {
                    call.resolve(new JSObject().put("data", Base64.getEncoder().encodeToString(data)));
                }

                @Override
                public void ended(String reason) {
                    connections.remove(call.getCallbackId());
                    call.setKeepAlive(false);
                    call.reject(reason);
                }
            }
        );
    }

    @PluginMethod
    public void send(PluginCall call) {
        TcpConnection connection = connections.get(call.getString("connection", ""));
        if (connection != null) connection.send(Base64.getDecoder().decode(call.getString("data", "")));
        call.resolve();
    }

    @PluginMethod
    public void close(PluginCall call) {
        TcpConnection connection = connections.get(call.getString("connection", ""));
        if (connection != null) connection.close();
        call.resolve();
    }

    /** The page is loaded anew: it knows nothing of its connections any more, and a device may take only one. */
    @Override
    public void removeAllListeners() {
        super.removeAllListeners();
        closeAll();
    }

    @Override
    protected void handleOnDestroy() {
        closeAll();
    }

    private void closeAll() {
        for (TcpConnection connection : connections.values()) connection.close();
    }
}
