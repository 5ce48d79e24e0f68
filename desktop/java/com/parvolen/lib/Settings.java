package com.parvolen.lib;

import java.io.File;
import java.io.FileInputStream;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.Properties;

/** The settings that the game keeps; the app reads them here and stores the push key. */
public final class Settings {
    private final File file, lock, fresh;

    public Settings(String folder) {
        file = new File(folder, "settings.properties");
        lock = new File(folder, "settings.lock");
        fresh = new File(folder, "settings.properties.new");
    }

    public String get(String key, String none) throws IOException { return load().getProperty(key, none); }

    /** Changes this key only, whatever the game writes at the same time. */
    public synchronized void set(String key, String value) throws IOException {
        try (FileOutputStream held = new FileOutputStream(lock)) {
            held.getChannel().lock();  // until it is closed
            Properties all = load();
            all.setProperty(key, value);
            try (OutputStream out = new FileOutputStream(fresh)) {
                all.store(out, null);
            }
            if (!fresh.renameTo(file)) throw new IOException("can't write " + file);
        }
    }

    private Properties load() throws IOException {
        Properties all = new Properties();
        if (!file.exists()) return all;
        try (InputStream in = new FileInputStream(file)) {
            all.load(in);
        }
        return all;
    }
}
