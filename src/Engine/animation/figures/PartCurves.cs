/*
 * Reads the curves of one part from a JSON object and samples them together into a PartPose. The
 * constructor sorts them into fields by property name, and At asks each field for its value at the
 * same moment.
 */
using System.Text.Json;

namespace Engine;

/// <summary>What one clip does to one part.</summary>
sealed class PartCurves
{
    /// <summary>
    /// Null where the JSON names no such curve; At then fills in the rest value.
    /// </summary>
    readonly Curve? _x,
        _y,
        _turn,
        _wide,
        _high,
        _alpha,
        _flash;

    public PartCurves(JsonElement curves)
    {
        foreach (JsonProperty curve in curves.EnumerateObject())
            switch (curve.Name)
            {
                case "x":
                    _x = new Curve(curve.Value);
                    break;
                case "y":
                    _y = new Curve(curve.Value);
                    break;
                case "turn":
                    _turn = new Curve(curve.Value);
                    break;
                case "wide":
                    _wide = new Curve(curve.Value);
                    break;
                case "high":
                    _high = new Curve(curve.Value);
                    break;
                // Both fields share one curve. The order in the JSON counts: a "wide" after
                // "scale" replaces the width, one before it is overwritten.
                case "scale":
                    _wide = _high = new Curve(curve.Value);
                    break;
                case "alpha":
                    _alpha = new Curve(curve.Value);
                    break;
                case "flash":
                    _flash = new Curve(curve.Value);
                    break;
                case "show":
                    // Which face is seen belongs to the whole clip, which reads it.
                    break;
                default:
                    throw new FormatException(
                        $"Parts have x, y, turn, wide, high, scale, alpha, flash and show, but no \"{curve.Name}\"."
                    );
            }
    }

    /// <summary>
    /// The fallbacks equal PartPose.Rest, 0 for shifts and 1 for factors. With only "x" keys [0, 0]
    /// and [1, 4], second 0.5 gives X 2 and leaves Wide at 1.
    /// </summary>
    public PartPose At(float time) =>
        new()
        {
            X = _x?.At(time) ?? 0,
            Y = _y?.At(time) ?? 0,
            Turn = _turn?.At(time) ?? 0,
            Wide = _wide?.At(time) ?? 1,
            High = _high?.At(time) ?? 1,
            Alpha = _alpha?.At(time) ?? 1,
            Flash = _flash?.At(time) ?? 0,
        };
}
