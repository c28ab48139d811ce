/*
 * Gives the eight hooks their storage. Because of constinit they start out empty before any
 * dynamic initialiser runs, so code in another file can fill or test one that early.
 */
#include "config/DorvoEngConfig.h"

namespace dorvo {

constinit Callback<void(Vector3, bool, float, bool)> DorvoEngConfig::setCamPos;
constinit Callback<void(Vector3, bool, float, bool)> DorvoEngConfig::setCamRot;
constinit Callback<void(float, bool, float, bool)> DorvoEngConfig::setCamFov;
constinit Callback<bool()> DorvoEngConfig::getIsFirst;
constinit Callback<Ref<DorvoGame>()> DorvoEngConfig::getGame;
constinit Callback<Ref<DorvoUIRoot>()> DorvoEngConfig::getUIRoot;
constinit Callback<Ref<DorvoSocketManager>()> DorvoEngConfig::getGameSocket;
constinit Callback<Ref<DorvoSocketManager>()> DorvoEngConfig::getChatSocket;

}  // namespace dorvo
