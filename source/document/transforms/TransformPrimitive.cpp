/*
 * Turns the stored values of a function into a matrix, or into a distance for Perspective. Lengths
 * go through Resolve with a base from the element's content box, so the answer can change with its
 * size; the other classes hold plain floats and ignore the element. Nothing is cached here.
 */
#include "document/transforms/TransformPrimitive.h"

#include "document/elements/Element.h"

namespace Folio::Core::Transforms {

float NumericValue::Resolve(Element& element, float base) const
{
    // The temporary Property leaves the unit conversion to the element. A percentage is taken of
    // base: 50% with a base of 200 gives 100.
    const Property property(number, unit);
    return element.ResolveProperty(&property, base);
}

float NumericValue::ResolveWidth(Element& element) const
{
    return Resolve(element, element.GetBox().GetSize(Box::CONTENT).x);
}

float NumericValue::ResolveHeight(Element& element) const
{
    return Resolve(element, element.GetBox().GetSize(Box::CONTENT).y);
}

float NumericValue::ResolveDepth(Element& element) const
{
    // A box has no depth, so its larger side serves as one: at 300 by 200, 10% gives 30.
    const Vector2f size = element.GetBox().GetSize(Box::CONTENT);
    return Resolve(element, Math::Max(size.x, size.y));
}

// The result is pasted into the method, where it can use values and element. Its commas must lie
// inside parentheses, or the preprocessor would split it into more arguments.
#define FOLIO_RESOLVE(Function, result)                                                                                \
    bool Function::ResolveTransform(Matrix4f& matrix, Element& element) const                                          \
    {                                                                                                                  \
        matrix = result;                                                                                               \
        return true;                                                                                                   \
    }

// Units of factors and angles need no care from here on: the constructors have already made 50% a
// factor of 0.5 and turned radians into degrees.
FOLIO_RESOLVE(Matrix2D, Matrix4f::FromRows({values[0], values[1], 0, values[2]}, {values[3], values[4], 0, values[5]},
                                           {0, 0, 1, 0}, {0, 0, 0, 1}))
FOLIO_RESOLVE(Matrix3D, Matrix4f::FromRows({values[0], values[1], values[2], values[3]},
                                           {values[4], values[5], values[6], values[7]},
                                           {values[8], values[9], values[10], values[11]},
                                           {values[12], values[13], values[14], values[15]}))
FOLIO_RESOLVE(TranslateX, Matrix4f::TranslateX(values[0].ResolveWidth(element)))
FOLIO_RESOLVE(TranslateY, Matrix4f::TranslateY(values[0].ResolveHeight(element)))
FOLIO_RESOLVE(TranslateZ, Matrix4f::TranslateZ(values[0].ResolveDepth(element)))
FOLIO_RESOLVE(Translate2D, Matrix4f::Translate(values[0].ResolveWidth(element), values[1].ResolveHeight(element), 0))
FOLIO_RESOLVE(Translate3D, Matrix4f::Translate(values[0].ResolveWidth(element), values[1].ResolveHeight(element),
                                               values[2].ResolveDepth(element)))
FOLIO_RESOLVE(ScaleX, Matrix4f::ScaleX(values[0]))
FOLIO_RESOLVE(ScaleY, Matrix4f::ScaleY(values[0]))
FOLIO_RESOLVE(ScaleZ, Matrix4f::ScaleZ(values[0]))
FOLIO_RESOLVE(Scale2D, Matrix4f::Scale(values[0], values[1], 1))
FOLIO_RESOLVE(Scale3D, Matrix4f::Scale(values[0], values[1], values[2]))
FOLIO_RESOLVE(RotateX, Matrix4f::RotateX(values[0]))
FOLIO_RESOLVE(RotateY, Matrix4f::RotateY(values[0]))
FOLIO_RESOLVE(RotateZ, Matrix4f::RotateZ(values[0]))
FOLIO_RESOLVE(Rotate2D, Matrix4f::RotateZ(values[0]))
FOLIO_RESOLVE(Rotate3D, Matrix4f::Rotate({values[0], values[1], values[2]}, values[3]))
FOLIO_RESOLVE(SkewX, Matrix4f::SkewX(values[0]))
FOLIO_RESOLVE(SkewY, Matrix4f::SkewY(values[0]))
FOLIO_RESOLVE(Skew2D, Matrix4f::Skew(values[0], values[1]))

bool Perspective::ResolvePerspective(float& distance, Element& element) const
{
    // This class keeps the inherited ResolveTransform, which answers false, so a caller has to ask
    // for both kinds of result.
    distance = values[0].ResolveDepth(element);
    return true;
}

} // namespace Folio::Core::Transforms
