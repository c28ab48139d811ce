/*
 * Joins the parts of the panel at creation: it finds both children by name and hands the
 * background to the player, which then shows and hides it along with itself. The child "video"
 * must exist.
 */
#include "media/GameVideoPlayer.h"

#include "engine/object/ClassOf.h"
#include "media/DorvoVideo.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {

void GameVideoPlayer::onCreated() {
    backBg = findDorvoChild<DorvoImage>("bg");
    player = findDorvoChild<DorvoVideo>("video");
    player->backBg = backBg;
    trace("GameVideoPlayer awake");
}

void GameVideoPlayer::describe(ClassOf<GameVideoPlayer>& it) {
    it.extends<DorvoBehaviour>();
    it.property("player", &GameVideoPlayer::player);
    it.property("backBg", &GameVideoPlayer::backBg);
}
DORVO_CLASS(GameVideoPlayer);

}  // namespace dorvo
