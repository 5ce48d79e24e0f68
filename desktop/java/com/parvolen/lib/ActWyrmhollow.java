package com.parvolen.lib;

import java.io.File;
import java.io.IOException;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.Paths;
import java.util.ArrayList;
import java.util.List;

/**
 * The game's activity on a PC: loads the library, answers it as the device that the desktop program
 * describes, and remembers what it was asked to do in place of opening stores and other apps.
 */
public final class ActWyrmhollow {
    static {
        System.load(System.getProperty("game.library"));
    }

    // --- the library: all run on the thread that draws, but for touches, keys and text --------------------
    public static native void setFolders(String packaged, String writable);
    public static native void surfaceCreated(int width, int height);
    public static native void surfaceChanged(int width, int height);
    public static native void frame(boolean drawn);
    public static native void onPause();
    public static native void onResume();
    public static native void touchBegan(float x, float y);
    public static native void touchMoved(float x, float y);
    public static native void touchEnded(float x, float y);
    public static native void touchCancelled();
    public static native void backKey();
    public static native void typed(String text);
    public static native void erased();
    public static native void returned();
    public static native void keyboardHidden();
    public static native void responseAlarm(String first, String second);
    public static native void BannerNoticCloseValue(int value);
    public static native void BannerPromoCloseValue(int value);
    public static native void CashUpdate(int diamonds);
    public static native void ChartBoostRewardPopup(int diamonds);
    public static native void PauseBackgroudMusic();
    public static native void ResumeBackgroudMusic();

    // --- what the device is -------------------------------------------------------------------------------
    private static String folder, market, versionName, language, phoneNumber;
    private static int versionCode;
    private static boolean hasStorage;

    public static void setDevice(String folder, String market, int versionCode, String versionName,
                                 String language, String phoneNumber, String pushKey,
                                 boolean hasStorage) throws IOException {
        ActWyrmhollow.folder = folder;
        ActWyrmhollow.market = market;
        ActWyrmhollow.versionCode = versionCode;
        ActWyrmhollow.versionName = versionName;
        ActWyrmhollow.language = language;
        ActWyrmhollow.phoneNumber = phoneNumber;
        ActWyrmhollow.hasStorage = hasStorage;
        if (!pushKey.isEmpty()) Settings.put(folder, "PUSH", pushKey);
    }

    public static boolean checkSDCard() { return hasStorage; }
    public static String getExternalPath() { return hasStorage ? folder + "sdcard/" : ""; }
    public static long getMemorySize() { return new File(folder).getUsableSpace(); }
    public static int getVersionCode() { return versionCode; }
    public static String getVersionName() { return versionName; }
    public static String getMarketName() { return market; }
    public static String getLanguage() { return language; }
    public static String getPhoneNumber() { return phoneNumber; }

    private static String otherApp = "";

    public static void install(String name) { otherApp = name; }
    public static int checkPackage(String name) { return name.equals(otherApp) ? 1 : 0; }

    // --- its keyboard -------------------------------------------------------------------------------------
    private static boolean keyboardShown;

    public static void showKeyboard(int type, boolean suggestWords) { keyboardShown = true; }
    public static void hideKeyboard() { keyboardShown = false; }

    /** The back key puts the keyboard away; only without one does the game get it. */
    public static void onBackPressed() {
        if (!keyboardShown) {
            backKey();
            return;
        }
        keyboardShown = false;
        keyboardHidden();
    }

    // --- what it was asked to do --------------------------------------------------------------------------
    private static final List<String> asked = new ArrayList<>();
    private static String message = "";
    private static boolean ended;

    public static void remember(String what, Object... with) {
        StringBuilder line = new StringBuilder(what);
        for (Object each : with) line.append(' ').append(each);
        synchronized (asked) {
            asked.add(line.toString());
        }
    }
    /** The request with that number, counted from 0; null when there were fewer. */
    public static String asked(int number) {
        synchronized (asked) {
            return number < asked.size() ? asked.get(number) : null;
        }
    }

    public static String messageBox() { return message; }
    public static void closeMessageBox() { message = ""; }
    public static boolean hasEnded() { return ended; }

    public static void showMessageBox(String title, String text) {
        message = title.isEmpty() ? text : title + "\n" + text;
    }
    public static void exit() {
        remember("exit");
        ended = true;
    }
    public static void vibrate(int milliseconds) { remember("vibrate", milliseconds); }

    public static void requestMarket(String first, String second) { remember("requestMarket", first, second); }
    public static void requestKakao(String text) { remember("requestKakao", text); }
    public static void requestFacebook(String text) { remember("requestFacebook", text); }
    public static void requestAlarm(String first, String second, String third, int fourth, int fifth) {
        remember("requestAlarm", first, second, third, fourth, fifth);
    }
    public static void requestAlarmCancel(String text) { remember("requestAlarmCancel", text); }
    /** Who opens an app's page in the store gets the app. */
    public static void requestNewVersion(String url) {
        remember("requestNewVersion", url);
        install(url.replaceAll(".*id=", ""));
    }
    public static void requestReview(String url) { remember("requestReview", url); }
    public static void showClosePopup(String first, String second) { remember("showClosePopup", first, second); }
    public static void loadClosePopup(String image, String link) { remember("loadClosePopup", image, link); }
    public static void showSnsFriendList() { remember("showSnsFriendList"); }
    public static void showAdmob() { remember("showAdmob"); }
    public static void closeAdmob() { remember("closeAdmob"); }
    public static void onLoadVideo() { remember("onLoadVideo"); }

    // --- the store: what is being bought waits until somebody answers, if need be at the next start ---------
    public static native void InAppPurchaseUpdateGem(int result);
    public static native void InAppPurchaseTaiwanUpdateGem(String transaction);
    private static final String myCard = "MyCard ";
    private static String product;

    private static void setProduct(String what) {
        product = what;
        try {
            Files.write(Paths.get(folder, "purchase"), what.getBytes());
        } catch (IOException problem) {
            System.err.println("The store forgets what is being bought: " + problem);
        }
    }
    public static void requestPurchase(int user, String what) {
        remember("requestPurchase", user, what);
        setProduct(what);
    }
    public static void requestPurchase2(int user, String what, String description) {
        remember("requestPurchase2", user, what, description);
        setProduct(myCard + what);
    }
    public static String openPurchase() throws IOException {
        if (product == null) {
            Path before = Paths.get(folder, "purchase");
            product = Files.exists(before) ? new String(Files.readAllBytes(before)) : "";
        }
        return product;
    }

    /**
     * Paid, cancelled or failed. A pack of diamonds brings its number, a package for the stories its own. A
     * payment page that is closed says nothing.
     */
    public static void answerPurchase(String how) throws IOException {
        String what = openPurchase();
        setProduct("");
        if (what.startsWith(myCard)) {
            String transaction = what.substring(myCard.length()) + "-" + System.nanoTime();
            if (!how.equals("cancelled")) InAppPurchaseTaiwanUpdateGem(how.equals("paid") ? transaction : "none");
            return;
        }
        String paid = what.replaceAll("_.*", "").replaceAll("[a-z]", "");
        InAppPurchaseUpdateGem(how.equals("paid") ? Integer.parseInt(paid) : how.equals("cancelled") ? 0 : -1);
    }

    // --- accounts elsewhere: every platform knows the one player of this PC -------------------------------
    public static native void LoginFacebookDone(String id);
    public static native void LoginGooglePlusDone(String id, String oldId);
    public static native void LoginAmazonDone(String id);
    public static native void LoginTovrastelDone(String id);

    public static void loginWithFacebook() { LoginFacebookDone("100001"); }
    public static void loginWithGooglePlus() { LoginGooglePlusDone("200001", "2001"); }
    public static void loginWithAmazon() { LoginAmazonDone("amzn1.300001"); }
    public static void loginWithTovrastel() { LoginTovrastelDone("400001"); }
    public static void loginWithPellwick() { ActPellwickLogin.LoginPellwickDone("500001", "wyrmkeeper"); }

    public static void logoutFacebook() { remember("logoutFacebook"); }
    public static void logoutGooglePlus() { remember("logoutGooglePlus"); }
    public static void logoutAmazon() { remember("logoutAmazon"); }
    public static void logoutTovrastel() { remember("logoutTovrastel"); }


    // --- web pages: only their address is known here, and they close when somebody says so ------------------
    private enum Page { None, Fixed, Notice, Promotion }
    private static Page page = Page.None;
    private static String pageAddress = "";

    public static void showFullscreenWebviewNotic(String url, boolean fixed, String user) {
        remember("showFullscreenWebviewNotic", url, fixed, user);
        open(fixed ? Page.Fixed : Page.Notice, url);
    }
    public static void showFullscreenWebviewPromo(String url) {
        remember("showFullscreenWebviewPromo", url);
        open(Page.Promotion, url);
    }
    private static void open(Page kind, String url) {
        page = kind;
        pageAddress = url;
    }
    public static String webPage() { return pageAddress; }
    public static void closeWebPage(boolean notAgainToday) {
        int value = notAgainToday ? 2 : 1;
        if (page == Page.Notice) BannerNoticCloseValue(value);
        if (page == Page.Promotion) BannerPromoCloseValue(value);
        open(Page.None, "");
    }

    public static void showEventBanner(String text) { remember("showEventBanner", text); }
    public static void closeEventBanner() { remember("closeEventBanner"); }
}
