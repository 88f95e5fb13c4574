using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Low-pass and hall for all sources that share it: their sum goes through it once. Changes glide. Its values may be
/// set from the game at any time.
/// </summary>
public sealed class SoundFilter
{
    /// <summary>As a cutoff this lets everything through.</summary>
    public const float OpenHz = 22000;

    // Low-pass and levels change once every so many frames.
    const int PieceFrames = 32;

    // About 7 ms from the old value to the new one, shorter than a picture.
    const float Glide = 0.1f;
    const float Silence = 1e-5f;

    // Longer than any echo takes through the hall.
    const int SilentFrames = 6000;

    readonly Hall _hall = new();

    // Where the gliding values are now.
    float _cutoffHz = OpenHz,
        _dry = 1,
        _wet;

    // The factors of the low-pass for the present cutoff, and what it remembers of each side.
    float _a1,
        _a2,
        _a3;
    float _left1,
        _left2,
        _right1,
        _right2;
    int _silentFrames;

    /// <summary>Sounds above this grow weaker. In hertz, from 200 to 22,000.</summary>
    public float LowPassHz { get; set; } = OpenHz;

    /// <summary>How loud the hall answers, 0 for none.</summary>
    public float Hall { get; set; }

    /// <summary>How long the hall rings until it is a thousand times weaker.</summary>
    public float HallSeconds { get; set; } = 2;

    /// <summary>How much is heard of the sound itself.</summary>
    public float Dry { get; set; } = 1;

    internal float[] Input { get; } = new float[SoundMixer.BlockFrames * 2];

    /// <summary>
    /// Adds the filtered input to the output, and empties the input. False once the filter has fallen silent.
    /// </summary>
    internal bool AddTo(Span<float> output)
    {
        float loudest = 0;
        for (int at = 0; at < output.Length; at += PieceFrames * 2)
        {
            int length = Math.Min(PieceFrames * 2, output.Length - at);
            _cutoffHz += (LowPassHz - _cutoffHz) * Glide;
            _dry += (Dry - _dry) * Glide;
            _wet += (Hall - _wet) * Glide;
            loudest = Math.Max(loudest, AddPiece(Input.AsSpan(at, length), output.Slice(at, length)));
        }
        Input.AsSpan().Clear();
        _silentFrames = loudest < Silence ? _silentFrames + output.Length / 2 : 0;
        if (_silentFrames < SilentFrames)
            return true;
        // Zeros in place of what is left: numbers that go on shrinking make the processor slow.
        _left1 = 0;
        _left2 = 0;
        _right1 = 0;
        _right2 = 0;
        _silentFrames = 0;
        _cutoffHz = LowPassHz;
        _dry = Dry;
        _wet = Hall;
        _hall.Clear();
        return false;
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    float AddPiece(Span<float> input, Span<float> output)
    {
        float bend = MathF.Tan(MathF.PI * _cutoffHz / SoundMixer.Rate);
        _a1 = 1 / (1 + bend * (bend + MathF.Sqrt(2)));
        _a2 = bend * _a1;
        _a3 = bend * _a2;
        float loudest = 0;
        for (int i = 0; i + 1 < input.Length; i += 2)
        {
            input[i] = LowPass(input[i], ref _left1, ref _left2);
            input[i + 1] = LowPass(input[i + 1], ref _right1, ref _right2);
            output[i] += input[i] * _dry;
            output[i + 1] += input[i + 1] * _dry;
            loudest = Math.Max(loudest, Math.Max(Math.Abs(input[i]), Math.Abs(input[i + 1])));
        }
        return _wet < Silence ? loudest : Math.Max(loudest, _hall.Add(input, output, _wet, HallSeconds));
    }

    // Two poles that stay stable however fast the cutoff moves.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    float LowPass(float sample, ref float first, ref float second)
    {
        float rest = sample - second;
        float band = _a1 * first + _a2 * rest;
        float low = second + _a2 * first + _a3 * rest;
        first = 2 * band - first;
        second = 2 * low - second;
        return low;
    }
}
