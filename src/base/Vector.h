#pragma once

#include <cmath>

struct Vec2 {
    float x = 0, y = 0;

    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
    friend Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend bool operator==(Vec2 a, Vec2 b) { return a.x == b.x && a.y == b.y; }
    float Length() const { return std::hypot(x, y); }
    friend void Describe(auto& f, Vec2& v) { f("x", v.x)("y", v.y); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    Vec2 xy() const { return {x, y}; }
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec3 operator*(Vec3 a, float k) { return {a.x * k, a.y * k, a.z * k}; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    friend bool operator==(Vec3 a, Vec3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    friend Color operator+(Color p, Color q) { return {p.r + q.r, p.g + q.g, p.b + q.b, p.a + q.a}; }
    friend Color operator-(Color p, Color q) { return {p.r - q.r, p.g - q.g, p.b - q.b, p.a - q.a}; }
    friend Color operator*(Color p, float k) { return {p.r * k, p.g * k, p.b * k, p.a * k}; }
    friend Color operator*(Color p, Color q) { return {p.r * q.r, p.g * q.g, p.b * q.b, p.a * q.a}; }
    friend bool operator==(const Color&, const Color&) = default;
};

// An axis-parallel rectangle: its lower left corner and its size. The y axis points up, in the world and on the canvas.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    float Right() const { return x + w; }
    float Top() const { return y + h; }
    Vec2 Center() const { return {x + w / 2, y + h / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
    bool Touches(const Rect& o) const { return x <= o.Right() && o.x <= Right() && y <= o.Top() && o.y <= Top(); }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// A box: its centre and half its size.
struct Box {
    Vec3 Center, Extents;
};

// An affine transformation of the plane: p -> (a b; c d) p + (x, y).
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    static Affine Of(Vec2 place, float degrees, Vec2 scale) {
        if (degrees == 0) return {scale.x, 0, 0, scale.y, place.x, place.y};
        float turn = degrees * 0.017453292f, cosine = std::cos(turn), sine = std::sin(turn);
        return {cosine * scale.x, -sine * scale.y, sine * scale.x, cosine * scale.y, place.x, place.y};
    }
    Vec2 operator()(Vec2 p) const { return {a * p.x + b * p.y + x, c * p.x + d * p.y + y}; }
    friend Affine operator*(const Affine& m, const Affine& n) {
        return {m.a * n.a + m.b * n.c, m.a * n.b + m.b * n.d,       m.c * n.a + m.d * n.c,
                m.c * n.b + m.d * n.d, m.a * n.x + m.b * n.y + m.x, m.c * n.x + m.d * n.y + m.y};
    }
    // If there is no inverse (a scale of 0), returns a transformation that maps everything to the origin.
    Affine Inverse() const {
        float det = a * d - b * c;
        if (det == 0) return {0, 0, 0, 0, 0, 0};
        Affine i{d / det, -b / det, -c / det, a / det, 0, 0};
        i.x = -(i.a * x + i.b * y);
        i.y = -(i.c * x + i.d * y);
        return i;
    }
    friend bool operator==(const Affine&, const Affine&) = default;
};
