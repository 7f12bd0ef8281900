package org.example.aquarium.tcp;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.io.IOException;
import java.net.InetAddress;
import java.net.ServerSocket;
import java.net.Socket;
import java.util.concurrent.BlockingQueue;
import java.util.concurrent.LinkedBlockingQueue;
import java.util.concurrent.TimeUnit;
import org.junit.After;
import org.junit.Before;
import org.junit.Test;

public class TcpConnectionTest {

    /** Keeps what it is told. */
    private static final class Told implements TcpConnection.Listener {

        private final BlockingQueue<String> events = new LinkedBlockingQueue<>();

        @Override
        public void opened() {
            events.add("opened");
        }

        @Override
        public void received(byte[] data) {
            events.add(new String(data));
        }

        @Override
        public void ended(String reason) {
            events.add("ended: " + reason);
        }

        String next() throws InterruptedException {
            return String.valueOf(events.poll(5, TimeUnit.SECONDS));
        }
    }

    private final Told told = new Told();
    private final TcpConnection connection = new TcpConnection();
    private ServerSocket device;

    @Before
    public void listen() throws IOException {
        device = new ServerSocket(0, 1, InetAddress.getByName("127.0.0.1"));
    }

    @After
    public void end() throws IOException {
        connection.close();
        device.close();
    }

    private void open() {
        connection.open("127.0.0.1", device.getLocalPort(), told);
    }

    @Test
    public void sendsAllInOrderBeforeItCloses() throws Exception {
        open();
        Socket client = device.accept();
        assertEquals("opened", told.next());
        StringBuilder sent = new StringBuilder();
        for (int i = 0; i < 2000; i++) {
            connection.send((i + " ").getBytes());
            sent.append(i).append(' ');
        }
        connection.close();
        assertEquals(sent.toString(), new String(client.getInputStream().readAllBytes()));
        assertTrue(told.next().startsWith("ended"));
    }

    @Test
    public void handsOverDataAsItComesAndTellsOfTheEnd() throws Exception {
        open();
        Socket client = device.accept();
        assertEquals("opened", told.next());
        for (String answer : new String[] { "first", "second" }) {
            client.getOutputStream().write(answer.getBytes());
            assertEquals(answer, told.next());
        }
        client.close();
        assertEquals("ended: closed by the device", told.next());
        connection.send("lost".getBytes());
    }

    @Test
    public void givesUpOpeningWhenClosed() throws Exception {
        // Where enough wait to be accepted, the next one hears nothing.
        try (Socket first = new Socket(); Socket second = new Socket()) {
            first.connect(device.getLocalSocketAddress());
            second.connect(device.getLocalSocketAddress());
            open();
            Thread.sleep(100);
            assertTrue(told.events.isEmpty());
            connection.close();
            assertTrue(told.next().startsWith("ended"));
        }
    }
}
