// What JSON readers and writers know of a type without being templates themselves: its kind, and how to reach what is
// inside it. So a type with Fields costs the compiler one small function, whatever is done with it.
//
// Shapes exist for bool, whole numbers, enums, float, double, std::string, types with Fields (which must list their own
// members only, and always the same), and for std::vector, std::optional and Rec of these.
#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/fields.h"

namespace ember {

struct Shape;

struct FieldShape {
  std::string name;
  std::string raisedName;  // with a capital first letter
  size_t offset;
  const Shape* shape;
};

struct Shape {
  enum class Kind { Flag, Whole, Float, Double, Text, List, Maybe, Record };
  Kind kind;

  // Whole
  int64_t least = 0, most = 0;
  int64_t (*load)(const void*) = nullptr;
  void (*store)(void*, int64_t) = nullptr;

  // List, and Maybe, which holds one entry or none
  const Shape* inner = nullptr;
  size_t (*count)(const void*) = nullptr;
  const void* (*entry)(const void*, size_t) = nullptr;
  void* (*add)(void*) = nullptr;
  void (*clear)(void*) = nullptr;

  // Record
  const std::vector<FieldShape>& (*fields)() = nullptr;
  bool (*isSecret)(const void*, std::string_view field) = nullptr;

  bool IsLong() const { return most > std::numeric_limits<int32_t>::max(); }
};

template <class T>
constexpr Shape MakeShape();
template <class T>
struct ShapeOf {
  static const Shape kShape;
};
template <class T>
constinit const Shape ShapeOf<T>::kShape = MakeShape<T>();

// A value of any type that has a shape, to be read or to be filled. It does not own the value.
struct AnyValue {
  template <class T>
  AnyValue(const T& value) : address(&value), shape(&ShapeOf<T>::kShape) {}
  AnyValue(const void* address, const Shape* shape) : address(address), shape(shape) {}
  const void* address;
  const Shape* shape;
};
struct AnyTarget {
  template <class T>
    requires(!std::is_same_v<std::remove_const_t<T>, AnyTarget>)
  AnyTarget(T& value) : address(&value), shape(&ShapeOf<T>::kShape) {}
  AnyTarget(void* address, const Shape* shape) : address(address), shape(shape) {}
  template <class T>
  T& As() const {
    return *static_cast<T*>(address);
  }
  AnyTarget Field(const FieldShape& field) const { return {static_cast<char*>(address) + field.offset, field.shape}; }
  AnyTarget Add() const { return {shape->add(address), shape->inner}; }
  void* address;
  const Shape* shape;
};

// Notes where the fields of one record lie.
class FieldLister {
 public:
  FieldLister(const void* record, size_t size);
  template <class T>
  void operator()(std::string_view name, T& field) {
    Note(name, &field, &ShapeOf<T>::kShape);
  }
  const std::vector<FieldShape>& Listed() const { return *fields_; }

 private:
  void Note(std::string_view name, const void* field, const Shape* shape);
  const char* record_;
  size_t size_;
  std::vector<FieldShape>* fields_;  // kept for the life of the process
};

template <class T>
const std::vector<FieldShape>& FieldShapes() {
  static const std::vector<FieldShape>& fields = []() -> const std::vector<FieldShape>& {
    T sample{};
    FieldLister lister(&sample, sizeof sample);
    sample.Fields(lister);
    return lister.Listed();
  }();
  return fields;
}

template <class T, class Number>
constexpr Shape WholeShape() {
  static_assert(std::in_range<int64_t>(std::numeric_limits<Number>::max()), "use a signed 64-bit number");
  return {.kind = Shape::Kind::Whole,
          .least = std::numeric_limits<Number>::min(),
          .most = std::numeric_limits<Number>::max(),
          .load = [](const void* at) { return static_cast<int64_t>(*static_cast<const T*>(at)); },
          .store = [](void* at, int64_t number) { *static_cast<T*>(at) = static_cast<T>(number); }};
}

template <class T>
constexpr Shape ListShape() {
  return {.kind = Shape::Kind::List,
          .inner = &ShapeOf<typename T::value_type>::kShape,
          .count = [](const void* at) { return static_cast<const T*>(at)->size(); },
          .entry = [](const void* at, size_t i) -> const void* { return &(*static_cast<const T*>(at))[i]; },
          .add = [](void* at) -> void* { return &static_cast<T*>(at)->emplace_back(); },
          .clear = [](void* at) { static_cast<T*>(at)->clear(); }};
}

template <class T, class Inner>
constexpr Shape MaybeShape() {
  return {.kind = Shape::Kind::Maybe,
          .inner = &ShapeOf<Inner>::kShape,
          .count = [](const void* at) -> size_t { return static_cast<bool>(*static_cast<const T*>(at)); },
          .entry = [](const void* at, size_t) -> const void* { return &**static_cast<const T*>(at); },
          .add = [](void* at) -> void* {
            if constexpr (IsRec<T>) {
              const auto record = std::make_shared<Inner>();
              *static_cast<T*>(at) = T(record);
              return record.get();
            } else {
              return &static_cast<T*>(at)->emplace();
            }
          },
          .clear = [](void* at) { *static_cast<T*>(at) = T(); }};
}

template <class T>
constexpr Shape RecordShape() {
  Shape shape{.kind = Shape::Kind::Record, .fields = &FieldShapes<T>};
  if constexpr (requires(const T& record) { record.IsSecret(std::string_view()); }) {
    shape.isSecret = [](const void* at, std::string_view field) { return static_cast<const T*>(at)->IsSecret(field); };
  }
  return shape;
}

template <class T>
constexpr Shape MakeShape() {
  if constexpr (std::is_same_v<T, bool>) {
    return {Shape::Kind::Flag};
  } else if constexpr (std::is_same_v<T, float>) {
    return {Shape::Kind::Float};
  } else if constexpr (std::is_same_v<T, double>) {
    return {Shape::Kind::Double};
  } else if constexpr (std::is_same_v<T, std::string>) {
    return {Shape::Kind::Text};
  } else if constexpr (std::is_enum_v<T>) {
    return WholeShape<T, std::underlying_type_t<T>>();
  } else if constexpr (std::is_integral_v<T>) {
    return WholeShape<T, T>();
  } else if constexpr (IsList<T>) {
    return ListShape<T>();
  } else if constexpr (IsOptional<T>) {
    return MaybeShape<T, typename T::value_type>();
  } else if constexpr (IsRec<T>) {
    return MaybeShape<T, std::remove_const_t<typename T::Record>>();
  } else {
    return RecordShape<T>();
  }
}

// The field of this name, or null. Members mostly come in the declared order, so the search begins at `next`, which
// is then moved behind the field.
const FieldShape* FindField(const std::vector<FieldShape>& fields, std::string_view name, size_t& next,
                            std::string FieldShape::* spelling = &FieldShape::name);

}  // namespace ember
