#pragma once

#include "document/style/Property.h"
#include "document/values/Matrix4.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace Folio::Core {

class Element;

/// The functions of a `transform` value, one class each.
///
/// Numbers, factors and angles are settled when a function is read. Lengths keep their units: a percentage means the
/// element's size at the moment of drawing.
namespace Transforms {

struct NumericValue {
    NumericValue() = default;
    NumericValue(float number, Property::Unit unit) : number(number), unit(unit) {}

    float Resolve(Element& element, float base) const;
    float ResolveWidth(Element& element) const;
    float ResolveHeight(Element& element) const;
    /// Against the larger of width and height.
    float ResolveDepth(Element& element) const;

    float number = 0;
    Property::Unit unit = Property::UNKNOWN;
};

class Primitive {
public:
    virtual ~Primitive() = default;

    /// The caller owns the copy.
    virtual Primitive* Clone() const = 0;
    /// False when the function gives no matrix.
    virtual bool ResolveTransform(Matrix4f& matrix, Element& element) const { return false; }
    /// False when the function gives no perspective.
    virtual bool ResolvePerspective(float& distance, Element& element) const { return false; }
};

/// Plain floats; angles are in degrees.
template <std::size_t N>
class ResolvedValuesPrimitive : public Primitive {
public:
    enum class Percent { Number, Fraction };

    explicit ResolvedValuesPrimitive(const NumericValue* scanned, Percent percent = Percent::Number)
    {
        for (std::size_t i = 0; i < N; ++i) {
            values[i] = scanned[i].number;
            if (scanned[i].unit == Property::RAD)
                values[i] = Math::RadiansToDegrees(values[i]);
            else if (scanned[i].unit == Property::PERCENT && percent == Percent::Fraction)
                values[i] /= 100;
        }
    }

protected:
    std::array<float, N> values;
};

template <std::size_t N>
class ScalePrimitive : public ResolvedValuesPrimitive<N> {
public:
    explicit ScalePrimitive(const NumericValue* scanned)
        : ResolvedValuesPrimitive<N>(scanned, ResolvedValuesPrimitive<N>::Percent::Fraction)
    {
    }
};

template <std::size_t N>
class UnresolvedValuesPrimitive : public Primitive {
public:
    explicit UnresolvedValuesPrimitive(const NumericValue* scanned) { std::copy_n(scanned, N, values.begin()); }

protected:
    std::array<NumericValue, N> values;
};

/// Gives a function its copies, and its constructor from the scanned values.
template <class Function, class Values>
class Cloned : public Values {
public:
    using Values::Values;
    Primitive* Clone() const override { return new Function(static_cast<const Function&>(*this)); }
};

#define FOLIO_TRANSFORM(Function, Values)                                                                              \
    class Function : public Cloned<Function, Values> {                                                                 \
    public:                                                                                                            \
        using Cloned::Cloned;                                                                                          \
        bool ResolveTransform(Matrix4f& matrix, Element& element) const override;                                      \
    };

FOLIO_TRANSFORM(Matrix2D, ResolvedValuesPrimitive<6>)
FOLIO_TRANSFORM(Matrix3D, ResolvedValuesPrimitive<16>)
FOLIO_TRANSFORM(TranslateX, UnresolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(TranslateY, UnresolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(TranslateZ, UnresolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(Translate2D, UnresolvedValuesPrimitive<2>)
FOLIO_TRANSFORM(Translate3D, UnresolvedValuesPrimitive<3>)
FOLIO_TRANSFORM(ScaleX, ScalePrimitive<1>)
FOLIO_TRANSFORM(ScaleY, ScalePrimitive<1>)
FOLIO_TRANSFORM(ScaleZ, ScalePrimitive<1>)
FOLIO_TRANSFORM(Scale2D, ScalePrimitive<2>)
FOLIO_TRANSFORM(Scale3D, ScalePrimitive<3>)
FOLIO_TRANSFORM(RotateX, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(RotateY, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(RotateZ, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(Rotate2D, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(Rotate3D, ResolvedValuesPrimitive<4>)
FOLIO_TRANSFORM(SkewX, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(SkewY, ResolvedValuesPrimitive<1>)
FOLIO_TRANSFORM(Skew2D, ResolvedValuesPrimitive<2>)

#undef FOLIO_TRANSFORM

class Perspective : public Cloned<Perspective, UnresolvedValuesPrimitive<1>> {
public:
    using Cloned::Cloned;
    bool ResolvePerspective(float& distance, Element& element) const override;
};

} // namespace Transforms
} // namespace Folio::Core
