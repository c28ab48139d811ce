/*
 * Runs the chat page of the gallery as a user would: it compares the picture, flings the history
 * back, sends a message and clicks the link in it.
 */
#include "effects/motions/DorvoMotion.h"
#include "engine/ui/Text.h"
#include "support/Frames.h"
#include "support/GalleryTest.h"
#include "ui/widgets/chat/DorvoChatTextAreaScroll.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

using ChatPageTest = testing::GalleryTest;

TEST_F(ChatPageTest, ItIsFlungReadAndWrittenTo) {
    open("chat");
    DorvoChatTextAreaScroll& area = *part("history")->get<DorvoChatTextAreaScroll>();
    // Where a film stands depends on when its atlas came.
    const std::vector<Ref<DorvoMotion>> faces = part("history")->getBelow<DorvoMotion>(true);
    ASSERT_TRUE(testing::framesUntil([&] { return faces.at(0)->getTotalFrames() > 0; }));
    frames(80);
    // Rewinding the films together makes the picture the same on each run.
    for (const Ref<DorvoMotion>& face : faces) face->ResetToBeginning();
    EXPECT_TRUE(pageLooksLike("widgets_chat"));

    const Vector2 middle = middleOf("history");
    drag(middle + Vector2(0, 200), middle - Vector2(0, 200), 4);
    release(middle - Vector2(0, 200));
    frames(40);
    EXPECT_LT(area.findViewBottomDataID(), 1992);
    // Ten rows serve the whole history, so a row that comes round again must show the text of its
    // new dataID.
    EXPECT_EQ(area.getCurContentItemNum(), 10);
    for (const Ref<DorvoItemRender>& line : area.items)
        EXPECT_TRUE(line->sceneObject().getBelow<Text>().at(0)->text().ends_with("#" + std::to_string(line->dataID)));

    lua("page.get('input', 'DorvoInput').text = '<a href=home>come and see my new room</a>'");
    touch("send");
    // Sending brings the view back to the bottom, where the new message is number 2001.
    EXPECT_EQ(area.findViewBottomDataID(), 2001);
    click(middleOf(area.items.back()->sceneObject().getBelow<Text>().at(1)->owner()));
    EXPECT_EQ(status(), "The link leads to: home");
}

}  // namespace
}  // namespace dorvo
