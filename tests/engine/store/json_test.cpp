/*
 * Turns nested sample records into JSON and back, and compares text with text, so one comparison
 * covers each written field. The strict path goes from FullDepot through WriteJson with kStored to
 * Strict and back to WriteJson; it must reproduce its own output and refuse other spellings.
 * ReadTable is the lenient path for hand-written rows, and LogText the one-way path that masks
 * secrets. Crate and Depot serve all of them, so a change to a field or default alters the
 * expected texts throughout.
 */
#include "engine/store/json.h"

#include <gmock/gmock.h>

#include "engine/base/random.h"
#include "tests/support/support.h"

namespace ember {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

enum class Size { Small, Large };

// Holds further crates, which gives the tests depth and even cycles. The default of 7 differs from
// zero, so a field that was left out can be told from one that was cleared.
struct Crate {
  int count = 7;
  std::string label;
  std::vector<Rec<Crate>> inner;

  // Secrecy depends on the record as well as on the field name: the label is masked with count 13
  // and shown with count -1.
  bool IsSecret(std::string_view field) const { return field == "label" && count == 13; }
  EMBER_FIELDS(count, label, inner)
};

struct Depot {
  int64_t owner = 0;
  std::optional<std::string> motto;
  Rec<Crate> best;
  std::vector<Rec<Crate>> crates;
  float weight = 0;
  bool open = false;
  Size size = Size::Small;

  // Names given here appear unchanged in both forms, whereas Crate's count becomes "Count" in the
  // stored form and stays "count" in the plain one.
  void Fields(auto& v) {
    EMBER_VISIT(v, owner);
    v("Motto", motto);
    v("Best", best);
    v("Crates", crates);
    v("Weight", weight);
    v("Open", open);
    v("Size", size);
  }
};

// The extra names belong to the outermost object: "_t" must be "Depot" there, "C" is written as an
// empty list and skipped on reading, and "_id" is accepted but not written. Inside a crate, "_id"
// is refused.
const JsonForm kStored{true, true, true, "_t", "Depot", {{"_id", ""}, {"C", "[]"}}};

Depot Strict(std::string_view text) {
  const std::vector<char> exact(text.begin(), text.end());  // so that the sanitizer sees a read past the end
  Depot depot;
  ReadStrictJson({exact.data(), exact.size()}, depot, kStored);
  return depot;
}

Depot FullDepot() {
  // The label mixes a multi-byte character and a slash, which stay as they are, with a quote, a
  // backslash, a line break and a control character, which must be escaped.
  const auto crate = New(Crate{13, "灯/\"\\\n\x01", {New<Crate>()}});
  return {5'000'000'000, "", nullptr, {crate, New(Crate{-1, "b"})}, 0.1f, true, Size::Large};
}

TEST(StoredJson, IsWrittenExactlyAndReadBack) {
  // 5000000000 exceeds 32 bits and is therefore quoted inside NumberLong, while INT32_MIN further
  // down is not. The float must come out as 0.1, without the digits that widening it to double
  // would add.
  const std::string text =
      R"({ "_t" : "Depot", "C" : [], "owner" : NumberLong("5000000000"), "Motto" : "", "Best" : null, "Crates" : [)"
      R"({ "Count" : 13, "Label" : "灯/\"\\\n\u0001", "Inner" : [{ "Count" : 7, "Label" : "", "Inner" : [] }] }, )"
      R"({ "Count" : -1, "Label" : "b", "Inner" : [] }], "Weight" : 0.1, "Open" : true, "Size" : 1 })";
  EXPECT_EQ(WriteJson(FullDepot(), kStored), text);
  EXPECT_EQ(WriteJson(Strict(text), kStored), text);
  EXPECT_THAT(WriteJson(Depot{INT32_MIN}, kStored), HasSubstr(R"(NumberLong(-2147483648), "Motto" : null)"));
  EXPECT_EQ(WriteJson(Depot{5}),
            R"({"owner":5,"Motto":null,"Best":null,"Crates":[],"Weight":0,"Open":false,"Size":0})");
}

TEST(StoredJson, TakesAnyOrderAndKeepsDefaults) {
  const Depot depot = Strict(R"( {"Best":{"Inner":null,"Label":"\u706f\ud83d\udd25\/"}, "_id" : NumberLong("9"),
                                  "owner":NumberLong( 5 ),"C":[{"a":[1.5,null]}],"_t":"Depot"} )");
  EXPECT_EQ(depot.owner, 5);
  EXPECT_EQ(depot.best->count, 7);
  EXPECT_EQ(depot.best->label, "灯🔥/");
  EXPECT_FALSE(depot.motto);
}

TEST(StoredJson, RefusesWhatItDidNotWrite) {
  // Each text departs from the stored form in one respect, some by the smallest step: 2147483648
  // is one above the 32-bit range, 9223372036854775808 one above the 64-bit range, and "Owner"
  // differs from "owner" only in case.
  for (const char* text : {"",
                           "null",
                           "[]",
                           "{} x",
                           R"({"Other":1})",
                           R"({"_t":"Shed"})",
                           R"({"Owner":1})",
                           R"({"Best":{"count":1}})",
                           R"({"Best":{"_id":1}})",
                           R"({"Best":{"Count":2147483648}})",
                           R"({"Best":{"Count":"1"}})",
                           R"({"Best":{"Count":1.5}})",
                           R"({"Best":{"Count":null}})",
                           R"({"Best":{"Count":NumberLong(1)}})",
                           R"({"owner":NumberLong("9223372036854775808")})",
                           R"({"Motto":5})",
                           R"({"Motto":"\ud83d"})",
                           R"({"Motto":"\x"})",
                           R"({"Weight":-inf})",
                           R"({"Open":1})",
                           R"({"Open":true,})"}) {
    EXPECT_THROW(Strict(text), JsonError) << text;
  }
  // With the object around them, 15 lists make 16 levels, the deepest that is accepted.
  const auto nested = [](int lists) { return "{\"C\":" + std::string(lists, '[') + std::string(lists, ']') + "}"; };
  EXPECT_NO_THROW(Strict(nested(15)));
  EXPECT_THROW(Strict(nested(16)), JsonError);
}

TEST(StoredJson, NeverWritesWhatCannotBeReadBack) {
  EXPECT_THROW(WriteJson(Depot{.weight = INFINITY}), JsonError);
  const auto ring = New<Crate>();
  // The crate now contains itself, so writing without a limit would never end. WriteJson must
  // throw, while a log line has to come out anyway, with a "?" in it.
  ring->inner = {ring};
  EXPECT_THROW(WriteJson(ring), JsonError);
  EXPECT_THAT(LogText(ring), HasSubstr("?"));
  // Breaks the cycle, so that the crate no longer holds itself.
  ring->inner.clear();
}

TEST(StoredJson, DamagedTextIsRefusedOrReadWhole) {
  const std::string sound = WriteJson(FullDepot(), kStored);
  // The closing brace of the outer object is the last byte, so no shorter beginning can be a whole
  // text.
  for (size_t length = 0; length < sound.size(); ++length) EXPECT_THROW(Strict(sound.substr(0, length)), JsonError);
  for (int round = IsLongRun() ? 300'000 : 3000; round > 0; --round) {
    std::string text = sound;
    const int at = RandomInt(0, text.size()), from = RandomInt(0, text.size()), length = RandomInt(0, 12);
    // The replacement is a piece of the sound text itself, so the damage often still looks like
    // JSON and gets deep into the parser.
    text.replace(at, RandomInt(0, 4), sound, from, length);
    std::string written;
    try {
      written = WriteJson(Strict(text), kStored);
    } catch (const JsonError&) {
      continue;
    }
    // Damaged text may still be valid with other values or spacing, so it is not compared with the
    // input. What was read only has to survive another round unchanged.
    EXPECT_EQ(WriteJson(Strict(written), kStored), written);
  }
}

TEST(LogText, MasksSecretFieldsAtAnyDepth) {
  const std::string text = LogText(FullDepot());
  EXPECT_THAT(text, HasSubstr(R"({"count":13,"label":"***",)"));
  EXPECT_THAT(text, HasSubstr(R"({"count":-1,"label":"b",)"));
}

TEST(Table, TakesWhatPeopleWrite) {
  // The leading bytes are a UTF-8 byte order mark. The "owner" inside the unknown "remark" must
  // not replace 500, 1.50 must keep its last zero as text, and null leaves the default.
  const auto rows = ReadTable<Depot>(
      "\xEF\xBB\xBF"
      R"([
    {"Motto": 0, "owner": "500", "remark": {"owner": [1, {"Open": true}]}, "Weight": 2, "Size": 1.0},
    {"Motto": 1.50, "owner": null, "Weight": "0.5", "Open": 1, "Crates": [{"label": "a"}]}])");
  ASSERT_EQ(rows.size(), 2);
  EXPECT_EQ(WriteJson(rows[0]), WriteJson(Depot{.owner = 500, .motto = "0", .weight = 2, .size = Size::Large}));
  EXPECT_EQ(WriteJson(rows[1]), WriteJson(Depot{0, "1.50", nullptr, {New(Crate{7, "a"})}, 0.5f, true}));
}

TEST(Table, FaultNamesRowAndKey) {
  const std::pair<const char*, const char*> cases[] = {
      {R"([{}, {"count": "many"}])", "row 2, key count: a number is needed"},
      {R"([{"count": 1.5}])", "row 1, key count: a whole number is needed"},
      {R"([{"count": 3000000000}])", "row 1, key count: the number is out of range"},
      {R"([{"inner": [{}, {"label": []}]}])", "row 1, key inner, row 2, key label: a list does not fit"},
      {"[{},\n{}\n{}]", "row 2: this is no JSON (line 3)"},
      {"{}", "an object does not fit"},
      {"", "this is no JSON"},
  };
  for (const auto& [text, reason] : cases) {
    EXPECT_THAT([&] { ReadTable<Crate>(text); }, ThrowsMessage<JsonError>(HasSubstr(reason)));
  }
}

}  // namespace
}  // namespace ember
