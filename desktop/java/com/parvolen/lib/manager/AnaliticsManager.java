package com.parvolen.lib.manager;

import com.parvolen.lib.ActWyrmhollow;

/** The analytics service: on a PC nobody is told. */
public final class AnaliticsManager {
    public static void logEvent(String name) { ActWyrmhollow.remember("logEvent", name); }
    public static void logEvent(String name, String value) { ActWyrmhollow.remember("logEvent", name, value); }
    public static void logError(String tag, String detail) { ActWyrmhollow.remember("logError", tag, detail); }
}
