#pragma once

// An app can end at any moment, but only those between two changes of its file differ. So it is ended there:
// the process is killed before the change of that number is written, counted from now on. 0: it lives on.
void endAtChange(int number);
