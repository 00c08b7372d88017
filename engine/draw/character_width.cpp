/*
 * Looks up how wide a character is, so that text can be measured without loading a font.
 * Thousandths goes from plain ASCII through accented letters and a few signs to a full-width
 * default, and CharacterWidth scales the result to the style's size.
 */
#include "engine/draw/character_width.h"

namespace ember {
namespace {

// Thousandths of the size, as Noto Sans and Serif CJK have them: a row for each face, from the blank to "~".
constexpr short kAsciiWidths[3][95] = {
    {224, 323, 474, 555, 555, 921, 680, 278, 338, 338, 467, 555, 278, 347, 278, 392, 555, 555, 555,
     555, 555, 555, 555, 555, 555, 555, 278, 278, 555, 555, 555, 474, 946, 608, 657, 638, 688, 589,
     552, 689, 728, 293, 535, 646, 543, 812, 723, 742, 633, 742, 635, 596, 599, 721, 575, 878, 573,
     531, 603, 338, 392, 338, 555, 559, 606, 563, 618, 510, 620, 554, 325, 564, 607, 275, 275, 552,
     284, 926, 610, 606, 620, 620, 388, 468, 377, 607, 521, 802, 498, 521, 475, 338, 270, 338, 555},
    {227, 370, 574, 590, 590, 963, 740, 325, 378, 378, 507, 590, 325, 370,  325, 387, 590, 590, 590,
     590, 590, 590, 590, 590, 590, 590, 325, 325, 590, 590, 590, 514, 1007, 641, 681, 656, 714, 615,
     585, 717, 757, 330, 568, 686, 578, 853, 749, 770, 667, 770, 682, 624,  625, 748, 619, 915, 627,
     580, 613, 378, 387, 378, 590, 567, 626, 591, 644, 527, 644, 581, 372,  597, 640, 304, 306, 604,
     315, 964, 641, 626, 644, 644, 436, 495, 421, 637, 576, 863, 562, 574,  511, 378, 296, 378, 590},
    {250, 355,  447, 615, 589, 966, 803, 235,  400, 400, 485, 603, 335, 370, 335, 400, 593, 466,  594,
     593, 593,  594, 594, 588, 594, 596, 335,  335, 603, 603, 603, 473, 970, 746, 708, 702, 789,  666,
     648, 757,  864, 426, 428, 767, 642, 1001, 815, 785, 673, 785, 751, 597, 695, 818, 734, 1091, 726,
     701, 627,  372, 400, 372, 603, 593, 447,  585, 672, 565, 658, 572, 402, 596, 687, 349, 335,  651,
     355, 1008, 685, 623, 671, 640, 500, 499,  393, 678, 578, 874, 599, 582, 517, 380, 338, 380,  603},
};

// Signs beyond ASCII that are not simply full width. The three widths follow the same order of
// faces as the rows above.
constexpr struct {
  char32_t code;
  short widths[3];
} kSignWidths[] = {
    {U'\u00a0', {224, 227, 250}}, {U'¥', {555, 590, 589}}, {U'°', {370, 404, 358}},
    {U'·', {1000, 1000, 335}},    {U'–', {536, 544, 593}}, {U'—', {894, 908, 928}},
};

// Latin letters with accents: near enough for a name that a player types.
constexpr bool IsAccented(char32_t code) { return code >= U'À' && code <= U'ɏ' && code != U'×' && code != U'÷'; }

int Thousandths(char32_t code, int face) {
  // Control characters such as a line break take no room.
  if (code < U' ') return 0;
  // The table begins at the blank, so "A" is at 65 - 32 = 33 and "~" at 94, the last of 95.
  if (code <= U'~') return kAsciiWidths[face][code - U' '];
  // All of them borrow the width of "n": "é" and "Ł" both give 610 in the first face.
  if (IsAccented(code)) return kAsciiWidths[face]['n' - ' '];
  for (const auto& sign : kSignWidths) {
    if (sign.code == code) return sign.widths[face];
  }
  // Whatever is not listed is as wide as the size, "×" and "÷" among it.
  return 1000;
}

}  // namespace

float CharacterWidth(char32_t code, const TextStyle& style) {
  // The face is used as a row index, so its values must be 0 to 2 in the order of the rows. "A" in
  // the first face at size 50 gives 608 * 50 / 1000 = 30.4.
  return static_cast<float>(Thousandths(code, static_cast<int>(style.face))) * style.size / 1000;
}

}  // namespace ember
