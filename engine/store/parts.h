// Shared parts, from content/parts/*.xml, are put in place before a template is first built:
//
//   <parts>
//     <part name="Window" title="" width="600">          its other attributes are the defaults of its $names
//       <col style="window" size="$width -">
//         <text if="$title">$title</text>                left out when empty or "false"; `unless` is the opposite
//         <slot/>                                        the children of the <use>; without any, the slot's own
//         <row> <slot name="foot"/> </row>               those that say slot="foot"
//       </col>
//     </part>
//   </parts>
//
//   <use part="Window" title="Notes" key="notes" anchor="center"> <text key="body"/> </use>
//
// $name or ${name} is replaced in attributes and texts, and $$ is one $. An attribute that becomes empty is dropped.
// The text inside a <use> is its $text. A part may hold several objects, and components, which go to the object that
// holds the <use>. The part's first object takes the attributes of the <use> that are no $names of the part, its
// components, and its children when the part has no slot. A <use> with a key is a holder, unless holder="false".
#pragma once

#include "engine/store/template_source.h"

namespace ember {

// The tree of a template's element, with all parts in place.
TemplateNode WithPartsInPlace(const TemplateNode& written);

}  // namespace ember
