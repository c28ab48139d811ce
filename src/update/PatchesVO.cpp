/*
 * Turns the text of a patch list into a table from package key to item, and answers questions
 * about checksums and sizes from that table. The table and `json` share the same item objects.
 * `createNode` and `createXML` work on an XML document of their own, which takes nothing from the
 * table; just `MaxVersion` is common to both halves.
 */
#include "update/PatchesVO.h"

#include <algorithm>
#include <utility>

#include "core/DorvoDebug.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/files/Files.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

// Takes out at most one item, the first with this exact name; empty references are passed over.
template <class Item>
void removeFirst(std::vector<Ref<Item>>& items, const std::string& name) {
    auto found = std::ranges::find_if(items, [&](const Ref<Item>& item) { return item && item->Name == name; });
    if (found != items.end()) items.erase(found);
}

}  // namespace

PatchesVO::PatchesVO() : dict(create<Dictionary>()) {}
// Defined here because the header only declares `pugi::xml_document`, and a `unique_ptr` needs the
// whole type to destroy it.
PatchesVO::~PatchesVO() = default;

bool PatchesVO::parser(const std::string& x) {
    MaxVersion = 0;
    namesMaxVersion = false;
    dict->entries.clear();
    try {
        read(x);
        return true;
    } catch (const Error& error) {
        DorvoDebug::LogWarning("patches error", secrets::masked(x), error.what());
        return false;
    }
}

void PatchesVO::read(const std::string& text) {
    const Value document = dorvo::json::parse(text);
    json = create<Tolvane::PatchesJSON>();
    dorvo::json::fill(*json, document);
    const std::optional<std::int32_t> highest = text::to<std::int32_t>(json->MaxVersion);
    if (!highest) throw FormatError("MaxVersion is no whole number");
    MaxVersion = *highest;
    // Asked of the document itself, since the field's default "0" looks the same as a "0" that was
    // written.
    namesMaxVersion = document.as<Dictionary>()->find("MaxVersion");
    for (const Ref<Tolvane::PatchesJSONItem>& patch : json->Patch) {
        // Items of `Package` don't go into the table, so `getCRC` and `getSize` know those of
        // `Patch` alone. "5.pkg" and "5.zip" would both give the key "5" and count as listed
        // twice.
        const std::string key = keyOf(patch->Name);
        if (dict->find(key)) throw FormatError("package " + key + " is listed twice");
        dict->set(key, patch);
    }
}

Ref<Tolvane::PatchesJSONItem> PatchesVO::item(const std::string& key) const {
    return dict->get(key).as<Tolvane::PatchesJSONItem>();
}

std::string PatchesVO::getCRC(const std::string& nm) const {
    const auto patch = item(nm);
    return patch ? patch->Crc : "";
}

std::uint32_t PatchesVO::getSize(const std::string& nm) const {
    const auto patch = item(nm);
    // An unlisted package gives 0, while a text that is no number gives no value and fails below.
    // So does a number outside 32 bits without sign, such as "-1" or "4294967296".
    const std::optional<std::int64_t> size = patch ? text::to<std::int64_t>(patch->Size) : 0;
    if (!size || !std::in_range<std::uint32_t>(*size)) throw FormatError("package " + nm + " has no proper size");
    return static_cast<std::uint32_t>(*size);
}

Ref<Dictionary> PatchesVO::getCRC_map() const {
    Ref<Dictionary> checksums = create<Dictionary>();
    for (auto& [key, patch] : dict->entries) checksums->set(key, getCRC(key.toText()));
    return checksums;
}

void PatchesVO::delNode(const std::string& n) {
    // The table goes by key and the two lists by whole name: "5" takes "5.pkg" out of the table,
    // but its item stays in `json`.
    if (!dict->remove(n) || !json) return;
    removeFirst(json->Patch, n);
    removeFirst(json->Package, n);
}

void PatchesVO::createNode(const std::string& nm, std::int32_t sz, const std::string& cr) {
    constexpr const char* empty = R"(<?xml version="1.0" encoding="utf-8"?><Patches MaxVersion="0"/>)";
    // The root carries a MaxVersion from the start because `createXML` overwrites that attribute;
    // pugixml ignores an assignment to one that doesn't exist.
    if (!xmlDoc) xmlDoc = std::make_unique<pugi::xml_document>(xml::parse(empty));
    pugi::xml_node patch = xmlDoc->document_element().append_child("Patch");
    patch.append_attribute("Name") = nm.c_str();
    patch.append_attribute("Size") = sz;
    patch.append_attribute("Crc") = cr.c_str();
}

// The nodes stay after writing, so a later call writes them again together with those added since.
void PatchesVO::createXML(const std::string& pt) {
    if (!xmlDoc) throw NullReference("createXML needs a createNode before it");
    xmlDoc->document_element().attribute("MaxVersion") = MaxVersion;
    Files::write(pt, xml::write(*xmlDoc));
}

void PatchesVO::describe(ClassOf<PatchesVO>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("parser", &PatchesVO::parser);
    it.operation("getCRC", &PatchesVO::getCRC);
    it.operation("getSize", &PatchesVO::getSize);
    it.operation("getCRC_map", &PatchesVO::getCRC_map);
    it.operation("getCRCs", &PatchesVO::getCRCs);
    it.operation("getByteSize", &PatchesVO::getByteSize);
    it.operation("checkCRC", &PatchesVO::checkCRC);
    it.operation("delNode", &PatchesVO::delNode);
    it.operation("createNode", &PatchesVO::createNode);
    it.operation("createXML", &PatchesVO::createXML);
    it.property("MaxVersion", &PatchesVO::MaxVersion);
    it.property("dict", &PatchesVO::dict);
    it.holds(&PatchesVO::json);
}
DORVO_CLASS(PatchesVO);

}  // namespace dorvo
