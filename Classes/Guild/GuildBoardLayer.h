#pragma once

#include "Classes/Common/Popup.h"
#include "Classes/Guild/GuildPagesLayer.h"
#include "Classes/Manager/Reply.h"
#include "engine/ui/editbox.h"

// What the guild's members tell each other. The master's notice stands above all else.
class GuildBoardLayer : public GuildPagesLayer {
public:
    struct Post {
        std::string no;  // -1: the notice
        std::string title, text, author, date;
    };

    static GuildBoardLayer* create() { return make<GuildBoardLayer>(); }
    bool init();

private:
    void requestBoardData(int page);
    void setBoardData(const Reply& reply, int page);
    void open(const Post& post);
    void write();
};

// Somebody's post, or a new one.
class GuildBoardDetailLayer : public Popup {
public:
    using Changed = std::function<void()>;

    static GuildBoardDetailLayer* create(Changed changed) {
        return make<GuildBoardDetailLayer>(std::move(changed));
    }
    static GuildBoardDetailLayer* create(const GuildBoardLayer::Post& post, Changed changed) {
        return make<GuildBoardDetailLayer>(post, std::move(changed));
    }
    bool init(Changed changed);
    bool init(const GuildBoardLayer::Post& post, Changed changed);

private:
    bool setUp(Changed changed);
    void addNoticeBox();
    void onClickWrite();
    void send();
    void erase(const std::string& no);
    void end();  // the board has changed

    Changed changed;
    Ref<EditBox> title, words;
    bool isNotice = false;
};
