/*
 * Turns a JSON list of keys into parallel arrays and works out the value at any second. The
 * constructor refuses an empty list and times that run backwards, and At relies on both. At looks
 * for the keys around the moment and eases between them.
 */
using System.Text.Json;

namespace Engine;

/// <summary>
/// A value over time, given by keys. A key may say how the value moves on its way there: "out", "in" or "step".
/// </summary>
public sealed class Curve
{
    enum Arrival : byte
    {
        /// <summary>
        /// Used when a key has no word: slow at both ends.
        /// </summary>
        Soft,
        Out,
        In,
        Step,
    }

    readonly float[] _times,
        _values;
    readonly Arrival[] _arrivals;

    /// <param name="keys">A list of [second, value, word]; the word may be missing.</param>
    public Curve(JsonElement keys)
    {
        int count = keys.GetArrayLength();
        if (count == 0)
            throw new FormatException("A curve needs at least one key.");
        _times = new float[count];
        _values = new float[count];
        _arrivals = new Arrival[count];
        for (int i = 0; i < count; i++)
        {
            JsonElement key = keys[i];
            _times[i] = key[0].GetSingle();
            _values[i] = key[1].GetSingle();
            _arrivals[i] =
                key.GetArrayLength() < 3
                    ? Arrival.Soft
                    : key[2].GetString() switch
                    {
                        "out" => Arrival.Out,
                        "in" => Arrival.In,
                        "step" => Arrival.Step,
                        var other => throw new FormatException(
                            $"Expected \"out\", \"in\" or \"step\" and found \"{other}\"."
                        ),
                    };
            // Equal times pass and make a jump: with [1, 0] and [1, 5] the value at second 1 is 5.
            if (i > 0 && _times[i] < _times[i - 1])
                throw new FormatException($"The key at {_times[i]} s stands behind a later one.");
        }
    }

    public float At(float time)
    {
        int next = 0;
        // Passing equal times too keeps the divisor below above zero.
        while (next < _times.Length && _times[next] <= time)
            next++;
        if (next == 0)
            return _values[0];
        if (next == _times.Length)
            return _values[^1];
        float part = (time - _times[next - 1]) / (_times[next] - _times[next - 1]);
        // The later key's word decides. Halfway from 0 to 10, "out" gives 7.5, "in" 2.5, no word
        // 5, and "step" stays at 0 until the key's moment.
        part = _arrivals[next] switch
        {
            Arrival.Out => 1 - (1 - part) * (1 - part),
            Arrival.In => part * part,
            Arrival.Step => 0,
            _ => part * part * (3 - 2 * part),
        };
        return _values[next - 1] + (_values[next] - _values[next - 1]) * part;
    }
}
