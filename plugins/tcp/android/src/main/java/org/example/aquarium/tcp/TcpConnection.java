package org.example.aquarium.tcp;

import java.io.IOException;
import java.io.InputStream;
import java.net.InetSocketAddress;
import java.net.Socket;
import java.util.Arrays;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.ThreadPoolExecutor;
import java.util.concurrent.TimeUnit;

/** Works in threads of its own: no call waits for the network. */
final class TcpConnection {

    /** Told one thing after the other. */
    interface Listener {
        void opened();

        void received(byte[] data);

        /** Always the last, also where the connection never opened. */
        void ended(String reason);
    }

    /** The longest wait for the other side to take the connection, in milliseconds. */
    private static final int OPENING_LIMIT = 10_000;

    private final Socket socket = new Socket();

    /** One thread, so that all goes out in its order. What comes after the end is dropped. */
    private final ThreadPoolExecutor writer = new ThreadPoolExecutor(
        1,
        1,
        0,
        TimeUnit.SECONDS,
        new LinkedBlockingQueue<>(),
        new ThreadPoolExecutor.DiscardPolicy()
    );

    void open(String host, int port, Listener listener) {
        new Thread(() -> listener.ended(run(host, port, listener))).start();
    }

    void send(byte[] data) {
        writer.execute(() -> {
            try {
                socket.getOutputStream().write(data);
            } catch (IOException error) {
                // Also ends the reading, which tells of it.
                closeSocket();
            }
        });
    }

    /** What was sent before still goes out. */
    void close() {
        writer.execute(this::closeSocket);
    }

    /** Returns why the connection has ended. */
    private String run(String host, int port, Listener listener) {
        try {
            socket.connect(new InetSocketAddress(host, port), OPENING_LIMIT);
            listener.opened();
            InputStream input = socket.getInputStream();
            byte[] buffer = new byte[4096];
            for (int length; (length = input.read(buffer)) >= 0; ) listener.received(Arrays.copyOf(buffer, length));
            return "closed by the device";
        } catch (IOException | IllegalArgumentException error) {
            return error.toString();
        } finally {
            closeSocket();
            writer.shutdown();
        }
    }

    private void closeSocket() {
        try {
            socket.close();
        } catch (IOException error) {
            // It is of no use any more, closed or not.
        }
    }
}
