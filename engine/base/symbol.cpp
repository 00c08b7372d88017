// The loader knows only exported functions, and most of ours are not. So names come from the program file's own table
// of symbols, which is mapped at the first question.
#include "engine/base/symbol.h"

#include <cxxabi.h>
#include <fcntl.h>
#include <link.h>
#include <sys/auxv.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdlib>
#include <memory>
#include <span>

#include "engine/base/immortal.h"
#include "engine/base/text.h"

namespace ember {
namespace {

class SymbolTable {
 public:
  SymbolTable() {
    const int file = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
    if (file < 0) return;
    const void* bytes = mmap(nullptr, lseek(file, 0, SEEK_END), PROT_READ, MAP_PRIVATE, file, 0);
    close(file);
    if (bytes != MAP_FAILED) Read(static_cast<const char*>(bytes));
  }

  const char* NameAt(const void* address) const {
    const uintptr_t inFile = reinterpret_cast<uintptr_t>(address) - shift_;
    for (const ElfW(Sym) & symbol : symbols_) {
      if (inFile - symbol.st_value < symbol.st_size) return names_ + symbol.st_name;
    }
    return "";
  }

 private:
  void Read(const char* bytes) {
    const auto& head = *reinterpret_cast<const ElfW(Ehdr)*>(bytes);
    shift_ = getauxval(AT_ENTRY) - head.e_entry;
    const std::span sections(reinterpret_cast<const ElfW(Shdr)*>(bytes + head.e_shoff), head.e_shnum);
    for (const ElfW(Shdr) & section : sections) {
      if (section.sh_type != SHT_SYMTAB) continue;
      symbols_ = {reinterpret_cast<const ElfW(Sym)*>(bytes + section.sh_offset), section.sh_size / sizeof(ElfW(Sym))};
      names_ = bytes + sections[section.sh_link].sh_offset;
    }
  }

  std::span<const ElfW(Sym)> symbols_;
  const char* names_ = nullptr;
  uintptr_t shift_ = 0;  // from an address in the file to that in memory
};

// "void a::B<int>::C(int)::$_0::operator()()" gives "a::B::C".
std::string OutermostName(std::string_view text) {
  std::string name;
  for (int depth = 0; !text.empty(); text.remove_prefix(1)) {
    const char c = text.front();
    if (depth == 0 && (c == '(' || c == '[' || text.starts_with("::operator") || text.starts_with("::$_"))) break;
    depth += c == '<';
    if (depth == 0) name = c == ' ' ? "" : name + c;
    depth -= c == '>';
  }
  return name;
}

}  // namespace

std::string ReadableSymbol(const char* symbol) {
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                         &std::free);
  return name ? name.get() : symbol;
}

std::string FunctionAt(const void* address) {
  constexpr std::string_view kOurs = "ember::", kBeforeCallable = "), ";
  std::string text = Replace(ReadableSymbol(Immortal<SymbolTable>().NameAt(address)), "(anonymous namespace)::", "");
  // An optimised lambda is left only as the second argument of the wrapper that calls it.
  if (text.starts_with("std::_Function_handler<")) text.erase(0, text.find(kBeforeCallable) + kBeforeCallable.size());
  const std::string name = OutermostName(text);
  return name.starts_with(kOurs) ? name.substr(kOurs.size()) : "";
}

}  // namespace ember
