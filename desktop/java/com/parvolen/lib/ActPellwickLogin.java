package com.parvolen.lib;

/** The login of the partner that publishes the game in Indonesia. */
public final class ActPellwickLogin {
    public static native void LoginPellwickDone(String id, String loginId);

    public static void logoutPellwick() { ActWyrmhollow.remember("logoutPellwick"); }
}
