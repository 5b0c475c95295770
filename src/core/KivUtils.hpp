#pragma once
#include "core/StringCipher.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Value.hpp"
#include <functional>
#include <string>
#include <string_view>

class Component;
class Font;
class Material;
class Mesh;
class Scene;
class SceneObject;
class SpriteRenderer;
class Texture;
class Transform;
enum class eMesh;
struct ObjectOrComponent;

// What fits no other file. The operations on the scene and on pictures are in KivUtilsScene.cpp.
struct KivUtils {
    static constexpr int64_t KB = 1024, MB = KB * KB, GB = MB * KB;

    static std::string ToStringIdName(int id, std::string_view niceName);   // Id: 7 (Knight)

    // One equality for all types; what is destroyed equals none.
    template <class T> static bool GenericEquals(const T& a, const T& b) { return a == b; }
    template <class L> static bool AreEqual(const L& a, const L& b) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end());
    }
    template <class T> static void Swap(T& a, T& b) { std::swap(a, b); }

    template <class... T> static int CombineHashCodes(const T&... items) {
        uint32_t code = 17;
        ((code = code * 31 + uint32_t(std::hash<T>()(items))), ...);
        return int(code);
    }

    template <class T, std::invocable F>
    static void UpdateList(std::vector<T>& list, int newSize, const F& newInstance) {
        while (int(list.size()) < newSize) list.push_back(newInstance());
        list.erase(list.begin() + std::max(newSize, 0), list.end());
    }
    // `allocateNew` gives each new Ptr a record.
    template <class T> static void UpdateList(std::vector<T>& list, int newSize, bool allocateNew = false) {
        UpdateList(list, newSize, [&] {
            if constexpr (requires { T::Make(); })
                if (allocateNew) return T::Make();
            return T();
        });
    }
    // A shorter one takes what it lacks from the reference; a longer one becomes a copy of it.
    template <class T> static void UpdateArray(std::vector<T>& target, const std::vector<T>& reference) {
        if (target.size() > reference.size()) target.clear();
        target.insert(target.end(), reference.begin() + std::ssize(target), reference.end());
    }
    template <class T> static void ArrayAdd(std::vector<T>& array, std::type_identity_t<T> value) {
        array.push_back(std::move(value));
    }
    template <class T> static void NewOrClear(std::vector<T>& list) { list.clear(); }
    template <class T> static void AllocIfNull(Ptr<T>& target) {
        if (!target) target = Ptr<T>::Make();
    }
    // Every field of T's record line; shared records stay shared.
    template <class T> static void ReflectiveShallowCopy(T* to, const std::type_identity_t<T>* from) {
        CopyFields(TypeOf<T>(), to, from);
    }
    template <class T> static void ReflectiveClone(T* to, const std::type_identity_t<T>* from) {
        ReflectiveShallowCopy(to, from);
    }
    static std::vector<int> GetArray(int first, int last);   // up or down, both included
    static std::vector<int> GetNumberList(int first, int last) { return GetArray(first, last); }
    static int GetEnumCount(const TypeInfo& enumType) { return int(enumType.values.size()); }

    static std::string ColorToHex(Color color);   // FF8000, without the alpha
    static Color HexToColor(std::string_view hex);
    // As markup of labels.
    static std::string WrapInHexColor(std::string_view text, std::string_view hexColor);
    static std::string GetTimeLeftString(float seconds);          // 1:02:05; 00:00:00 once it is over
    static std::string ConvertSecondsToTimeString(int seconds);   // 0:02:5
    static std::string_view ConvertIntToRomanNumeral(int amount);
    static std::string GetNumberString(int number);                 // 1st, 12th, 22nd
    static int GetTwoDigits(int value, int index);                  // pairs count from the right
    static int GetDigitCount(int value);                            // 1 for all below 10
    static bool TryPraseIntCS(std::string_view text, int& value);   // 1,234: digits and commas alone
    static std::string GetSizeText(int64_t bytes);                  // 512B, 1.50KB
    static void GetSizeText(std::string& builder, int64_t bytes);   // appends 512 Bytes, 1.50 KB
    static uint64_t Megabytes(uint64_t bytes) { return bytes >> 20; }
    static std::u16string XORString(std::u16string input, int key);
    static std::string EncryptString(std::string_view plainText) { return ::EncryptString(plainText); }
    static std::string DecryptString(std::string_view encryptedText) {
        return ::DecryptString(encryptedText);
    }

    struct MemoryUse {
        int64_t allocated, reserved;   // bytes of the heap and of all textures
        int64_t heapUsed, heapSize;
    };
    static MemoryUse GetMemoryUse();
    static std::string GetMemoryLog(bool shortHand);
    static std::string GetCallStack();   // names of functions, the innermost first
    // With their classes, a line each, whatever the flag.
    static std::string GetCallStackVerbose(bool = true);
    static int64_t GetFileSize(const std::string& path);   // 0 when there is none
    // The lines that hold `match`, of every Android manifest below the folder; without one, the packaged resources.
    static std::string GetCombinedManifestContent(std::string_view match, const std::string& folder = {});
    static float Measure(int nTimes, const std::function<void()>& code);   // whole milliseconds
    static void Measure(std::string_view msg, int nTimes, const std::function<void(const std::string&)>& log,
                        const std::function<void()>& code);

    // T is held within 0..1.
    static Vec3 BezierQuadratic(Vec3 start, Vec3 end, Vec3 control1, float t);
    static Vec3 BezierCubic(Vec3 start, Vec3 end, Vec3 control1, Vec3 control2, float t);
    static Vec3 BezierSample(Vec3 start, Vec3 end, std::span<const Vec3> controls, float t);
    // Without controls only the two ends.
    static std::vector<Vec3> BezierPoints(Vec3 start, Vec3 end, std::span<const Vec3> controls, int samples);
    static void GetMinMax_XY(std::span<const Vec3> points, Vec3& min, Vec3& max);
    static bool IsWithinRadiusXY(Vec3 source, Vec3 target, float radius);   // in a square, not a circle

    // On real time; the last step before the end may overshoot.
    static Routine IncrementNumber(float start, float end, std::function<void(float)> setValue, float time,
                                   Curve animCurve = {});

    // All but the last keep their place at the world's origin.
    template <class T> static Ref<T> NewGO(std::string_view name, const Ref<Transform>& parent = {}) {
        return NewGO<T>(name, eMesh{}, parent);
    }
    template <class T>
    static Ref<T> NewGO(std::string_view name, eMesh primitive, const Ref<Transform>& parent) {
        return static_cast<T*>(&AddTo(NewTransform(name, primitive, parent), TypeOf<T>()));
    }
    static Ref<Transform> NewTransform(std::string_view name, eMesh primitive, const Ref<Transform>& parent);
    static Ref<Transform> NewTransform(std::string_view name, const Ref<Transform>& parent);
    static std::vector<Ref<Transform>> GetRootTransforms(const Scene* scene);   // none: not loaded
    static std::string GetCurrentSceneName();

    // On the object and all below it, inactive ones included.
    static void Snap(ObjectOrComponent root);   // to whole local positions
    static void SetDepthRecursive(ObjectOrComponent root, int value, bool increment);
    static void SetAnimatorSpeedRecursive(ObjectOrComponent root, float value);
    static void ModOrderRecursive(ObjectOrComponent root, int increment, std::optional<int> set = {});
    // Of its children.
    static void ModOrderNonRecursive(ObjectOrComponent parent, int increment, std::optional<int> set = {});
    static void ModOrder(const std::vector<Ref<SpriteRenderer>>& renderers, int increment,
                         std::optional<int> set = {});

    static void AdjustColliderToSprite(ObjectOrComponent target);
    static void GetWorldMinMax(ObjectOrComponent target, float width, float height, Vec2 pivotOffset,
                               Vec3& min, Vec3& max);

    static void MakeFontCrispy(const Ptr<Font>& font);   // all fonts share one picture
    static Ptr<Texture> ReadScreenPixels();
    static Ptr<Texture> GetTexture(uint8_t r, uint8_t g, uint8_t b, uint8_t a);   // of one pixel
    static Ptr<Texture> GetTexture(Color color);
    static std::shared_ptr<Mesh> CreateQuad(float width, float height);   // reaches that far to each side

    // See Immediate.
    static void GLVertex(Vec3 vertex);
    static void GLTexCoord(float u, float v);
    static void GLLine(Vec3 from, Vec3 to, const Ptr<Material>&);   // with the material that was set last
    // Thick towards the top, so an upright one is not seen.
    static void GLLine(Vec3 from, Vec3 to, float thickness, const Ptr<Material>& material);
    static void GLQuadFilled(Vec3 topLeft, Vec3 bottomLeft, Vec3 bottomRight, Vec3 topRight,
                             const Ptr<Material>& material);
    // At z 0.
    static void GLQuadFilled(Vec3 center, float width, float height, const Ptr<Material>& material);
    static void GLQuadFilled(Vec3 center, float size, const Ptr<Material>& material);
    static void GLQuadEmpty(Vec3 topLeft, Vec3 bottomLeft, Vec3 bottomRight, Vec3 topRight,
                            const Ptr<Material>& material);

private:
    static void CopyFields(const TypeInfo& type, void* to, const void* from);
    static Component& AddTo(const Ref<Transform>& t, const TypeInfo& type);
};
