package com.parvolen.lib.manager;

import com.parvolen.lib.ActWyrmhollow;

/** The Fingraph service: on a PC nobody is told. */
public final class FingraphManager {
    public static void fingraphEvent(String text) { ActWyrmhollow.remember("fingraphEvent", text); }
}
