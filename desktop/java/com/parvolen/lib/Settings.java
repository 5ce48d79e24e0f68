package com.parvolen.lib;

import java.io.File;
import java.io.FileInputStream;
import java.io.FileOutputStream;
import java.io.IOException;
import java.io.InputStream;
import java.io.OutputStream;
import java.util.Properties;

/** The settings that the activity shares with the game, whose side says how they take turns. */
public final class Settings {
    public static void put(String folder, String key, String value) throws IOException {
        File file = new File(folder, "settings.properties"), fresh = new File(folder, "settings.java");
        try (FileOutputStream turn = new FileOutputStream(new File(folder, "settings.lock"), true)) {
            turn.getChannel().lock();
            Properties all = new Properties();
            if (file.exists()) {
                try (InputStream in = new FileInputStream(file)) {
                    all.load(in);
                }
            }
            if (value.equals(all.setProperty(key, value))) return;
            try (OutputStream out = new FileOutputStream(fresh)) {
                all.store(out, null);
            }
            if (!fresh.renameTo(file)) throw new IOException("can't write " + file);
        }
    }
}
