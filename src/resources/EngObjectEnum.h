/*
 * Holds two independent sets of integer constants and no logic. The asset kinds run from 1 to 6;
 * ResData compares them with its type and turns a request's type into a class through
 * ClassUtils::getEngObjType. The switch numbers are a separate range for another lookup, so the
 * two sets must not be mixed.
 */
#pragma once
#include <cstdint>

namespace dorvo {

/// What kind of asset a request wants, and the numbers of the remote feature switches.
class EngObjectEnum {
public:
    static constexpr std::int32_t Sceneobject_t = 1, Texture2D_t = 2, Material_t = 3, AudioClip_t = 4, TextAsset_t = 5;
    static constexpr std::int32_t Object_t = 6;  // any

    // For `VersionListVO::isOpen`. Two don't hold the number in their name.
    static constexpr std::int32_t flag_72 = 80, flag_77 = 81;
    // From here on each name ends in its value. 80 and 81 are already taken by flag_72 and flag_77
    // above, so a new flag_80 or flag_81 would share a switch with them. Nothing here has the
    // value 72 or 77.
    static constexpr std::int32_t flag_66 = 66, flag_67 = 67, flag_68 = 68, flag_70 = 70, flag_71 = 71;
    static constexpr std::int32_t flag_73 = 73, flag_74 = 74, flag_75 = 75, flag_76 = 76, flag_82 = 82;
    static constexpr std::int32_t flag_83 = 83, flag_84 = 84, flag_85 = 85, flag_86 = 86, flag_87 = 87;
    static constexpr std::int32_t flag_90 = 90, flag_91 = 91, flag_92 = 92, flag_93 = 93, flag_94 = 94;
    static constexpr std::int32_t flag_95 = 95, flag_96 = 96, flag_97 = 97, flag_98 = 98, flag_99 = 99;
    static constexpr std::int32_t flag_100 = 100, flag_101 = 101, flag_102 = 102, flag_103 = 103, flag_104 = 104;
    static constexpr std::int32_t flag_105 = 105, flag_106 = 106, flag_107 = 107, flag_108 = 108, flag_109 = 109;
    static constexpr std::int32_t flag_110 = 110, flag_111 = 111, flag_112 = 112, flag_113 = 113, flag_114 = 114;
    static constexpr std::int32_t flag_115 = 115, flag_116 = 116, flag_117 = 117, flag_118 = 118, flag_119 = 119;
    static constexpr std::int32_t flag_120 = 120, flag_121 = 121, flag_122 = 122, flag_123 = 123, flag_124 = 124;
    static constexpr std::int32_t flag_125 = 125, flag_200 = 200, flag_201 = 201, flag_202 = 202, flag_231 = 231;
    static constexpr std::int32_t flag_300 = 300, flag_1000 = 1000, flag_1001 = 1001;
};

}  // namespace dorvo
