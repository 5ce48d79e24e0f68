#include "Classes/Model/Dragon/Breed.h"

#include "Classes/Manager/Database.h"

bool updateDragonBreed(int firstTag, int secondTag, int64_t time, int special) {
    return db::exec("Dragon::updateDragonBreed",
                    "INSERT INTO TB_DRAGON_BREED (DRAGON_TAG1, DRAGON_TAG2, BREED_TIME, SPECIAL) "
                    "VALUES (?, ?, ?, ?)",
                    firstTag, secondTag, time, special);
}

Breed* getDragonBreed() {
    Breed* running = nullptr;
    (void)db::each("Dragon::getDragonBreed",
                   "SELECT DRAGON_TAG1, DRAGON_TAG2, BREED_TIME, SPECIAL FROM TB_DRAGON_BREED",
                   [&](const db::Row& row) {
                       running = Breed::create();
                       row.read(0, running->firstTag, running->secondTag, running->time, running->special);
                   });
    return running;
}

bool deleteDragonBreed() { return db::exec("Dragon::deleteDragonBreed", "DELETE FROM TB_DRAGON_BREED"); }
