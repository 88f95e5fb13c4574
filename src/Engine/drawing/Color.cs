/*
 * Holds a colour as four floats and converts it to and from hex text, a packed uint and a Vector4.
 * The floats aren't clamped when stored or mixed; only packing forces them into 0 to 1.
 */
using System.Globalization;
using System.Numerics;

namespace Engine;

/// <summary>Red, green, blue and alpha from 0 to 1. In files and texts: #rrggbb or #rrggbbaa.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Clear => new(1, 1, 1, 0);

    /// <summary>The colour as the graphics card reads it, with red in the lowest byte.</summary>
    public uint Packed => Byte(R) | Byte(G) << 8 | Byte(B) << 16 | Byte(A) << 24;

    public Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>
    /// A part outside 0 to 1 isn't clamped and goes on beyond the two colours.
    /// </summary>
    public static Color Mix(Color from, Color to, float part) =>
        new(
            float.Lerp(from.R, to.R, part),
            float.Lerp(from.G, to.G, part),
            float.Lerp(from.B, to.B, part),
            float.Lerp(from.A, to.A, part)
        );

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        // A failed parse leaves all four channels at 0, alpha too, since default skips the
        // constructor's A = 1.
        color = default;
        if (
            text.Length is not (7 or 9)
            || text[0] != '#'
            || !uint.TryParse(text[1..], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out uint bits)
        )
            return false;
        // Six digits get a full alpha as their lowest byte: #ffc63d becomes 0xFFC63DFF, so both
        // lengths are split alike below.
        if (text.Length == 7)
            bits = bits << 8 | 0xFF;
        color = new((bits >> 24) / 255f, (bits >> 16 & 255) / 255f, (bits >> 8 & 255) / 255f, (bits & 255) / 255f);
        return true;
    }

    public static Color Parse(string text) =>
        TryParse(text, out Color color)
            ? color
            : throw new FormatException($"\"{text}\" is no colour such as #ffc63d.");

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    /// <summary>This colour times a packed one.</summary>
    public uint Over(uint packed) =>
        Part(packed & 255, R)
        | Part(packed >> 8 & 255, G) << 8
        | Part(packed >> 16 & 255, B) << 16
        | Part(packed >> 24, A) << 24;

    /// <summary>
    /// The factor is clamped, so a channel never gets brighter: 200 at 0.5 gives 100, and 200 at
    /// 1.5 stays 200.
    /// </summary>
    static uint Part(uint whole, float part) => (uint)(whole * Math.Clamp(part, 0, 1) + 0.5f);

    /// <summary>
    /// Adding 0.5 rounds where the cast alone would cut off: 0.5 gives 128.
    /// </summary>
    static uint Byte(float part) => (uint)(Math.Clamp(part, 0, 1) * 255 + 0.5f);
}
