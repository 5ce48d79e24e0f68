#pragma once

#include "desktop/phone.h"

#include <functional>
#include <string>

// Plays a text file of steps, one a line; "#" begins a comment:
//     market NAME        before the start, as are the next three
//     version CODE
//     language xx
//     plain              the server knows no repeats (server::setPlain)
//     reply PATH JSON    what the server answers there from now on; also before the start
//     event NAME JSON    from the next start on this goes on in the sample world (server/world/events.txt)
//     down PATH          nobody hears there any more, until
//     up PATH
//     lost PATH          the server does what is asked there, but its answers are lost, until "up"
//     trouble NUMBER PERCENT   so many of the server's answers are lost, late or garbled, as the number says
//     pack NUMBER NAME=PICTURE ...   the server has new pictures, here some of ours under other names
//     asked PATH KEY=VALUE ...
//     signup             a new player makes the account "mina1" at the title, as Mina, until the story begins
//     login              its player comes back, on an empty device
//     dragon NUMBER level N capsule N   the player, for whom no account is needed, has one more dragon; the
//                        level and the capsule can be left out
//     experienced        the player has played for long: thirteen dragons, things, gold, all stories told
//     hurt               the main dragon has lost a fight; this and the next four need one of the two above
//     have item NUMBER COUNT   so many more
//     gold AMOUNT
//     diamonds AMOUNT
//     story NAME CHAPTER "zureziz", "zezad", "sky" or the "tutorial" has been told so far
//     luck NUMBER        what is drawn by chance from now on is the same each time
//     setting NAME VALUE   what the game has stored, as the fights that a story waits for
//     wait SECONDS
//     later SECONDS      the clock moves on at once, unless the game has a window
//     tap "TEXT"         or tap X Y, or tap #TAG
//     drag X1 Y1 X2 Y2
//     press X Y          the finger goes down and stays, until
//     release X Y
//     type "TEXT"        \n is the return key, \b erases
//     back
//     listen "TEXT"      taps through all that is said, also in fights, until this is; without a text, until
//                        the story leaves the player alone
//     see "TEXT"
//     gone "TEXT"
//     page "TEXT"        sees a web page whose address has that text, and closes it
//     store paid|cancelled|failed   how the purchase ends that was asked for
//     picture FILE       writes the screen as PNG
//     open NAME [NUMBER] a screen or window, at once
//     visit NAME [NUMBER]  the same, but the way back leads here
//     leave              the app goes to the background, until
//     comeback
//     restart            ends the app's process and starts it anew for the same player
//     reinstall          likewise on an empty device; the server remembers its players
// Gives 0 when all went well. A step that fails says why and ends the process with 1.
//
// Without a folder in the device it is a new player's, gone in the end. The clock is stepped unless the game
// has a window.
int runScript(const std::string& file, Device device);

// Plays steps that are made up while the game runs: each call gives the next line, an empty one ends it.
int playSteps(const std::function<std::string()>& next, Device device);
