#pragma once

#include "Classes/Common/Popup.h"
#include "engine/ui/tableview.h"

// Chooses what opponents read before a fight. The server hears of it when the window closes.
class ColosseumGreetingPopup : public Popup {
public:
    static constexpr int greetings = 8;
    using Changed = std::function<void(int greeting)>;
    static ColosseumGreetingPopup* create(int selected, Changed changed) {
        return make<ColosseumGreetingPopup>(selected, std::move(changed));
    }
    bool init(int selected, Changed changed);
    void hide() override;

private:
    void addRow(Node* row, int greeting);

    int selected = 0;
    Changed changed;
    Ref<TableView> table;
};
