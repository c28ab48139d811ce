#include "diagnostics/trials/TestLoadImg.h"

#include "base/ImageDESManager.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "engine/ui/RawImage.h"

namespace dorvo {

void TestLoadImg::loadStart() {
    log::information(text::of(Clock::time()));
    Bytes enciphered = Files::read(Folders::persistentData() + "/" + file);
    ImageDESManager::Instance()->DecryptStringFromBytes(enciphered, {this, &TestLoadImg::loadBackHandler});
}

void TestLoadImg::loadBackHandler(Ref<Texture2D> texture) {
    log::information(text::of(Clock::time()));
    if (img) img->setTexture(texture);
}

void TestLoadImg::describe(ClassOf<TestLoadImg>& it) {
    it.extends<Component>();
    it.field("img", &TestLoadImg::img);
    it.field("file", &TestLoadImg::file);
    it.operation("loadStart", &TestLoadImg::loadStart);
}
DORVO_CLASS(TestLoadImg);

}  // namespace dorvo
