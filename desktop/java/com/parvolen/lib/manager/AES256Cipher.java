package com.parvolen.lib.manager;

import java.nio.charset.StandardCharsets;
import java.security.GeneralSecurityException;
import java.security.MessageDigest;
import java.security.SecureRandom;
import java.util.Arrays;
import java.util.Base64;
import javax.crypto.Cipher;
import javax.crypto.spec.GCMParameterSpec;
import javax.crypto.spec.SecretKeySpec;

/**
 * AES-256 in GCM mode; the key is the SHA-256 of the key text. The result is 12 random bytes, the encrypted text
 * and 16 bytes that prove it whole, in Base64 with the alphabet for addresses: it goes into forms unchanged.
 */
public final class AES256Cipher {
    private static final int START = 12;

    public static String AES_Encode(String text, String key) throws GeneralSecurityException {
        byte[] start = new byte[START];
        new SecureRandom().nextBytes(start);
        byte[] sealed = cipher(Cipher.ENCRYPT_MODE, key, start).doFinal(text.getBytes(StandardCharsets.UTF_8));
        byte[] all = Arrays.copyOf(start, START + sealed.length);
        System.arraycopy(sealed, 0, all, START, sealed.length);
        return Base64.getUrlEncoder().withoutPadding().encodeToString(all);
    }

    public static String AES_Decode(String text, String key) throws GeneralSecurityException {
        byte[] all = Base64.getUrlDecoder().decode(text);
        Cipher cipher = cipher(Cipher.DECRYPT_MODE, key, Arrays.copyOf(all, START));
        return new String(cipher.doFinal(all, START, all.length - START), StandardCharsets.UTF_8);
    }

    private static Cipher cipher(int mode, String key, byte[] start) throws GeneralSecurityException {
        byte[] hash = MessageDigest.getInstance("SHA-256").digest(key.getBytes(StandardCharsets.UTF_8));
        Cipher cipher = Cipher.getInstance("AES/GCM/NoPadding");
        cipher.init(mode, new SecretKeySpec(hash, "AES"), new GCMParameterSpec(128, start));
        return cipher;
    }
}
