#include "diagnostics/grid/checkManager.h"

#include <algorithm>

#include "diagnostics/grid/check.h"
#include "engine/files/FileEntry.h"
#include "engine/files/Files.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Dropdown.h"
#include "engine/ui/controls/InputField.h"

namespace dorvo {

void checkManager::onStart() {
    btnLoadToSence->onClick().add({this, &checkManager::onLoadClick});
    btnLoadToTxt->onClick().add({this, &checkManager::onSaveClick});
}

void checkManager::onEnabled() {
    std::vector<std::string> names;
    if (Files::isFolder(check::configFolder()))
        for (const Ref<FileEntry>& entry : Files::list(check::configFolder()))
            if (!entry->isFolder && entry->extension() == ".txt") names.push_back(entry->name());
    std::ranges::sort(names);
    checkConfigList->setOptions(names);
    txtTip->setText(names.empty() ? "暂时没有新文件，鼠标中键切换状态" : "");
}

void checkManager::btn_Oclick_BuildSence() {
    const std::vector<std::string>& names = checkConfigList->options();
    std::int32_t chosen = checkConfigList->value();
    if (names.empty()) return;
    if (chosen == reNum && names.size() > 1) return txtTip->setText("不可重复选择,非要选的话，麻烦大侠重新启动。");
    ck->LoadFlower(names[chosen]);
    reNum = chosen;
    sceneObject().setActive(false);
}

void checkManager::btn_Oclick_BuildConfig() {
    if (input->text().empty()) return txtTip->setText("麻烦大侠，创建一个文件名称。");
    ck->WriteFlowerTxt(input->text());
}

void checkManager::describe(ClassOf<checkManager>& it) {
    it.extends<Component>();
    it.field("checkConfigList", &checkManager::checkConfigList);
    it.field("btnLoadToSence", &checkManager::btnLoadToSence);
    it.field("btnLoadToTxt", &checkManager::btnLoadToTxt);
    it.field("txtTip", &checkManager::txtTip);
    it.field("input", &checkManager::input);
    it.field("ck", &checkManager::ck);
    it.operation("btn_Oclick_BuildSence", &checkManager::btn_Oclick_BuildSence);
    it.operation("btn_Oclick_BuildConfig", &checkManager::btn_Oclick_BuildConfig);
}
DORVO_CLASS(checkManager);

}  // namespace dorvo
