/*
 * Checks reading and writing of JSON, XML, ZIP archives, compressed data, checksums, Base64 and
 * DES. Data goes through a writer and back through its reader, while fixed texts and checksums pin
 * the written form itself, so that the two can't change together unnoticed. Malformed input has to
 * end in a FormatError. Shelf is the described object that the JSON and XML tests write, and
 * view() lets bytes be compared as text. Each test builds its own data, so their order doesn't
 * matter.
 */
#include <gtest/gtest.h>

#include "engine/data/Base64.h"
#include "engine/data/Checksum.h"
#include "engine/data/Compression.h"
#include "engine/data/Des.h"
#include "engine/data/Json.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

// The result only points into the bytes, so a temporary passed here must be copied or compared
// within the same statement.
std::string_view view(const Bytes& bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

// Has a property of each shape the writers must handle: number, text, vector, list, a single
// reference and a list of references. The defaults matter, because they appear in the expected
// texts wherever the input names no value.
class Shelf : public Object {
public:
    static void describe(ClassOf<Shelf>& it) {
        it.extends<Object>();
        it.property("width", &Shelf::width);
        it.property("name", &Shelf::name);
        it.property("place", &Shelf::place);
        it.property("sizes", &Shelf::sizes);
        it.property("above", &Shelf::above);
        it.property("others", &Shelf::others);
        // Shares its field with "width", so if filling ignored the read-only mark, "secret":3
        // would overwrite the 12 in the test below. The written texts leave it out.
        it.readOnly("secret", &Shelf::width);
    }
    std::int32_t width = 80;
    std::string name = "oak";
    Vector2 place{1, 2};
    std::vector<std::int32_t> sizes;
    Ref<Shelf> above;
    std::vector<Ref<Shelf>> others;
};

TEST(JsonTest, ReadsBackWhatItWrites) {
    const char* texts[] = {
        R"({"z":1,"a":[true,null,"ü\n\"\\\u0001"],"m":{"x":1.5,"big":9223372036854775807,"whole":2.0}})",
        "[]",
        "{}",
        "-3",
        "1e+300",
        "\"\"",
    };
    // The comparison is exact, so keys keep their order, 2.0 doesn't shrink to 2, and the largest
    // 64-bit integer doesn't pass through a double, which would round it.
    for (const char* text : texts) EXPECT_EQ(json::write(json::parse(text)), text);
    // The second "a" replaces the first, and the decimal point alone decides that 1.0 is a real
    // and 1 an integer.
    Ref<Dictionary> read = json::parse(R"({"a":1,"b":1.0,"a":2})").as<Dictionary>();
    EXPECT_EQ(read->get("a").kind(), Value::Kind::int64);
    EXPECT_EQ(read->get("b").kind(), Value::Kind::real);
    EXPECT_EQ(read->get("a").int32(), 2);
    // Widened to a double, 0.1f is about 0.100000001; the writer has to give the short text that
    // fits the float.
    EXPECT_EQ(json::write(Value(0.1f)), "0.1");
    EXPECT_EQ(json::write(Value("\xED\xA0\xBD")), "\"\uFFFD\"");  // half an emoji
}

TEST(JsonTest, BadTextIsOneClearError) {
    // An empty text, a missing value, an open array, text after the end, and nesting so deep that
    // a parser recursing without a limit could run out of stack.
    for (const std::string& text : {std::string(), std::string("{\"a\":}"), std::string("[1,2"), std::string("{} x"),
                                    std::string(100'000, '[')}) {
        try {
            json::parse(text);
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_EQ(std::string(error.what()).substr(0, 6), "JSON: ");
        }
    }
}

TEST(JsonTest, HalfAnEmojiSpoilsOnlyItself) {
    struct {
        const char* json;
        const char* text;
    } cases[] = {
        {R"("a\ud83d")", "a\uFFFD"},
        {R"("\uDE00\ud83d\ud83d\ude00\n")", "\uFFFD\uFFFD😀\n"},
        {R"("\\ud83d\ud83d\u0041")", "\\ud83d\uFFFDA"},
        {"\"\xED\xA0\xBDx\"", "\uFFFDx"},
        {"\"cut \xF0\x9F\"", "cut \uFFFD"},
    };
    for (auto& one : cases) EXPECT_EQ(json::parse(one.json).text(), one.text) << one.json;
    // Replacing half a pair doesn't excuse a string that ends before its closing quote: these stay
    // errors.
    for (const char* cut : {R"("\ud83d)", R"("\ud83d\ud)", "\"\\"}) EXPECT_THROW(json::parse(cut), FormatError) << cut;
}

TEST(JsonTest, AnErrorQuotesNothing) {
    // Each text breaks at or after 4711, by a missing end, an unknown escape, a number too large
    // for a double or a raw line break. A message that quoted the input near the error would
    // contain it.
    for (const char* text : {R"({"token":"4711)", R"({"token":"4711\q"})", R"({"pin":4711e999})", "[\"4711\n\"]"}) {
        try {
            json::parse(text);
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            EXPECT_EQ(std::string(error.what()).find("4711"), std::string::npos) << error.what();
        }
    }
}

TEST(JsonTest, ObjectsAreWrittenAndFilledByTheirDescription) {
    Ref<Shelf> shelf = create<Shelf>();
    // Null empties the name, the number 5 becomes the text "5", and unknown keys are skipped. The
    // nested shelves are created on the way and keep their defaults for whatever isn't given, such
    // as width 80 above. A null in the list stays a null element.
    json::fill(*shelf, json::parse(R"({"width":12,"name":null,"place":[3,4.5],"sizes":[1,2],"unknown":1,"secret":3,
                                       "above":{"name":5},"others":[{"width":7},null]})"));
    EXPECT_EQ(json::write(shelf),
              R"({"width":12,"name":"","place":[3,4.5],"sizes":[1,2],)"
              R"("above":{"width":80,"name":"5","place":[1,2],"sizes":[],"above":null,"others":[]},)"
              R"("others":[{"width":7,"name":"oak","place":[1,2],"sizes":[],"above":null,"others":[]},null]})");
    EXPECT_THROW(json::fill(*shelf, json::parse(R"({"place":"here"})")), FormatError);
    EXPECT_THROW(json::fill(*shelf, json::parse(R"({"width":"wide"})")), FormatError);
    EXPECT_THROW(json::fill(*shelf, json::parse("[1]")), FormatError);
    // A shelf above itself would be written without end, so the writer has to notice the loop and
    // throw.
    shelf->above = shelf;
    EXPECT_THROW(json::write(shelf), FormatError);
    // Unties the loop, so that the shelf doesn't go on holding a reference to itself.
    shelf->above = nullptr;
}

TEST(XmlTest, KeepsWhatItDoesNotKnow) {
    std::string text =
        "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<!--by hand-->\n<App b=\"1\" a=\"ü\">\n  <Other />\n</App>\n";
    pugi::xml_document document = xml::parse(text);
    document.child("App").attribute("b") = 22;
    document.child("App").append_attribute("c") = "<";
    // The comment, the attribute order and the unknown element survive the edit; only the changed
    // value and the new, escaped attribute differ.
    EXPECT_EQ(xml::write(document),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<!--by hand-->\n"
              "<App b=\"22\" a=\"ü\" c=\"&lt;\">\n  <Other />\n</App>\n");
    try {
        xml::parse("<a>\n<b></a>");
        ADD_FAILURE();
    } catch (const FormatError& error) {
        EXPECT_STREQ(error.what(), "XML: Start-end tags mismatch in line 2");
    }
    Ref<Shelf> shelf = create<Shelf>();
    shelf->sizes = {4};
    // Unlike JSON, a null reference is left out altogether, while an empty list still gets its
    // element.
    EXPECT_EQ(xml::write(*shelf),
              "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<Shelf>\n  <width>80</width>\n"
              "  <name>oak</name>\n  <place>(1, 2)</place>\n  <sizes>\n    <item>4</item>\n"
              "  </sizes>\n  <others />\n</Shelf>\n");
}

TEST(ZipTest, ReadsFromFileOffsetAndMemory) {
    ZipWriter writer("key");
    std::string large(300'000, 'x');
    writer.add("folder/", "");
    writer.add("folder/ü.txt", "hello");
    writer.add("large", large);
    Bytes archive = writer.finish();
    testing::TemporaryFolder folder;
    Files::write(folder / "plain.zip", archive);
    // Puts the archive in the middle of another file. The 6 used to open it is the length of
    // "before", and the given size keeps "after" out, since a ZIP archive is located from its end.
    Files::write(folder / "inside", "before" + std::string(view(archive)) + "after");
    ZipReader readers[] = {ZipReader::open(folder / "plain.zip"),
                           ZipReader::open(folder / "inside", 6, static_cast<std::int64_t>(archive.size())),
                           ZipReader::fromMemory(archive)};
    for (ZipReader& reader : readers) {
        ASSERT_EQ(reader.entries().size(), 3u);
        EXPECT_EQ(reader.entries()[1].name, "folder/ü.txt");
        EXPECT_EQ(reader.entries()[2].size, 300'000);
        // Names and sizes can be listed without the password; it is needed only for the content.
        // It may be set again on the same reader after a failed attempt.
        EXPECT_THROW(reader.read(1), FormatError);
        reader.setPassword("wrong");
        EXPECT_THROW(reader.read(2), FormatError);
        reader.setPassword("key");
        EXPECT_EQ(view(reader.read(1)), "hello");
        EXPECT_EQ(view(reader.read(*reader.find("large"))), large);
        int pieces = 0;
        // Returning false stops the reading: the first call returns true, the second false, and no
        // third follows. The entry is large so that it arrives in more than one piece.
        reader.read(2, [&](std::string_view) { return ++pieces < 2; });
        EXPECT_EQ(pieces, 2);
    }
}

TEST(ZipTest, ReadsEntriesThatWereWrittenAsAStream) {
    // `zip -P key - -`: the entry's own header doesn't know its size.
    ZipReader reader = ZipReader::fromMemory(
        base64::decode("UEsDBC0ACQAAAHswml2kiyyJ//////////"
                       "8BABQALQEAEAATAAAAAAAAAB8AAAAAAAAAbbxMrQez+hLwqDLDnz5KN8fdVZIYTk/3qu2jy2UKGVBL"
                       "BwikiyyJHwAAAAAAAAATAAAAAAAAAFBLAQIeAy0ACQAAAHswml2kiyyJHwAAABMAAAABAAAAAAAAAAEAAACAEQAAAAAtUEs"
                       "GBiwAAAAAAAAAHgMt"
                       "AAAAAAAAAAAAAQAAAAAAAAABAAAAAAAAAC8AAAAAAAAAagAAAAAAAABQSwYHAAAAAJkAAAAAAAAAAQAAAFBLBQYAAAAAAQA"
                       "BAC8AAABqAAAAAAA="));
    reader.setPassword("key");
    // The size has to come from the directory at the archive's end, as the entry's own header
    // lacks it.
    EXPECT_EQ(reader.entries()[0].size, 19);
    EXPECT_EQ(view(reader.read(0)), "hello from a stream");
}

TEST(ZipTest, NamesThatLeadOutOfTheirFolderAreKnown) {
    for (const char* name : {"a", "a/b.txt", "a..b/c", "folder/"})
        EXPECT_FALSE((ZipReader::Entry{name}.leadsOut())) << name;
    // What counts is where the path ends up: "a/../../b" goes down one folder and up two.
    // Backslashes and drive letters count on every platform, whereas the dots in "a..b" above are
    // just part of a name.
    for (const char* name : {"/etc/passwd", "../a", "a/../../b", "a\\..\\..\\b", "C:\\a", ".."})
        EXPECT_TRUE((ZipReader::Entry{name}.leadsOut())) << name;
}

TEST(ZipTest, EveryReleaseOfTheLibraryWritesTheSameBytes) {
    // They are compared at each publication: what differs goes to all players anew.
    ZipWriter writer;
    writer.add("hats/red.png", std::string(1000, 'a') + "b");
    writer.add("帽子.png", "hat");
    // This holds only while the output contains nothing that changes between runs, such as the
    // current time, and the compressor keeps producing the same bytes.
    EXPECT_EQ(checksum::md5(view(writer.finish())), "893699ad62b2336c9b09a7d7a0b7ebd8");
}

TEST(ZipTest, ADamagedArchiveIsAnErrorAndNoCrash) {
    ZipWriter writer;
    writer.add("a", std::string(1000, 'a') + "b");
    Bytes whole = writer.finish();
    EXPECT_THROW(ZipReader::open("/nowhere"), FormatError);
    EXPECT_THROW(ZipReader::fromMemory({}), FormatError);
    int failures = 0;
    // Tries each shorter beginning of the archive, from zero bytes to one short of the whole, and
    // each single changed byte. A cut must always fail. A changed byte may hit something that
    // isn't checked, so those failures are only counted; an exception of another type would still
    // fail the test.
    for (std::size_t i = 0; i < whole.size(); ++i) {
        Bytes cut(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(i)), changed = whole;
        EXPECT_THROW(ZipReader::fromMemory(cut), FormatError) << i;
        changed[i] ^= 0x55;
        try {
            ZipReader reader = ZipReader::fromMemory(changed);
            for (std::size_t entry = 0; entry < reader.entries().size(); ++entry) reader.read(entry);
        } catch (const FormatError&) {
            ++failures;
        }
    }
    EXPECT_GT(failures, 20);
}

TEST(CompressionTest, UnpacksLooseEndsButNoDamage) {
    std::string text = "hello " + std::string(5000, 'o');
    std::string packed(view(compression::deflate(text)));
    // Bytes after the end of the packed data are ignored, but a missing end is an error.
    EXPECT_EQ(view(compression::inflate(packed + std::string(20, '\0'))), text);
    EXPECT_THROW(compression::inflate(packed.substr(0, packed.size() - 5)), FormatError);
    EXPECT_THROW(compression::inflate(""), FormatError);
    EXPECT_THROW(compression::inflate("plain text"), FormatError);
    std::string member(view(compression::gzip(text)));
    // Members written one after another unpack to one joined text, and a few zero bytes after the
    // last are accepted as padding.
    EXPECT_EQ(view(compression::gunzip(member + member)), text + text);
    EXPECT_EQ(view(compression::gunzip(member + std::string(3, '\0'))), text);
    EXPECT_THROW(compression::gunzip(packed), FormatError);
    // The limit is inclusive: the text has 5006 bytes, so 5006 passes and 5005 throws.
    EXPECT_EQ(view(compression::inflate(packed, text.size())), text);
    EXPECT_THROW(compression::inflate(packed, text.size() - 1), FormatError);
    EXPECT_THROW(compression::gunzip(member + member, text.size()), FormatError);  // the limit is for all members
    EXPECT_EQ(view(compression::gunzip(view(compression::gzip("")))), "");
}

TEST(ChecksumTest, KnownValues) {
    EXPECT_EQ(checksum::crc32("123456789"), 0xCBF43926u);
    // The second argument carries on from an earlier checksum, so data can be checked piece by
    // piece with the same result.
    EXPECT_EQ(checksum::crc32("6789", checksum::crc32("12345")), 0xCBF43926u);
    EXPECT_EQ(checksum::md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(base64::encode("ab"), "YWI=");
    // Line breaks inside the text are skipped; other foreign characters, and missing or misplaced
    // padding, are errors.
    EXPECT_EQ(view(base64::decode("YW\r\nI=")), "ab");
    EXPECT_TRUE(base64::decode("").empty());
    for (const char* text : {"YWI", "Y=I=", "YW*=", "====", "Y==="})
        EXPECT_THROW(base64::decode(text), FormatError) << text;
}

TEST(DesTest, IsTheRealCipher) {
    // FIPS 81: "Now is the time for all " with this key and start vector.
    std::string key = "\x01\x23\x45\x67\x89\xab\xcd\xef", start = "\x12\x34\x56\x78\x90\xab\xcd\xef";
    Bytes hidden = des::encrypt("Now is the time for all ", key, start);
    // The text fills exactly three blocks of 8 bytes, and padding then adds a whole fourth one: 24
    // becomes 32.
    ASSERT_EQ(hidden.size(), 32u);
    EXPECT_EQ(Bytes(hidden.begin(), hidden.begin() + 8), (Bytes{0xe5, 0xc7, 0xcd, 0xde, 0x87, 0x2b, 0xf2, 0x7c}));
    EXPECT_EQ(view(des::decrypt(view(hidden), key, start)), "Now is the time for all ");
    // 31 bytes are no whole number of blocks.
    EXPECT_THROW(des::decrypt(view(hidden).substr(1), key, start), FormatError);
}

}  // namespace
}  // namespace dorvo
