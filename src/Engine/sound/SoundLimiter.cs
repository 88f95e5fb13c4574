using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Turns the sum down while it is too loud, and rounds off what is left above: no sample reaches 1.</summary>
sealed class SoundLimiter
{
    // Below this nothing is touched.
    const float Threshold = 0.8f,
        Limit = 0.98f;
    const int PieceFrames = 48;

    // Down within 1 ms, up again within a fifth of a second.
    const float Down = 1 / 48f,
        Up = 1 / 9600f;

    float _gain = 1;

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Apply(ReadOnlySpan<float> input, Span<float> output)
    {
        for (int from = 0; from < input.Length; from += PieceFrames * 2)
        {
            ReadOnlySpan<float> piece = input.Slice(from, Math.Min(PieceFrames * 2, input.Length - from));
            Span<float> target = output.Slice(from, piece.Length);
            float loudest = Threshold;
            foreach (float sample in piece)
                loudest = Math.Max(loudest, Math.Abs(sample));
            float goal = Threshold / loudest,
                pace = goal < _gain ? Down : Up;
            if (_gain == 1 && goal == 1)
            {
                piece.CopyTo(target);
                continue;
            }
            for (int i = 0; i + 1 < piece.Length; i += 2)
            {
                _gain += (goal - _gain) * pace;
                target[i] = Round(piece[i] * _gain);
                target[i + 1] = Round(piece[i + 1] * _gain);
            }
            // Much nearer to 1 the steps get too small for a float, and it would never arrive.
            if (_gain > 0.999f)
                _gain = 1;
        }
    }

    static float Round(float sample)
    {
        float above = Math.Abs(sample) - Threshold;
        return above <= 0
            ? sample
            : MathF.CopySign(Threshold + (Limit - Threshold) * MathF.Tanh(above / (Limit - Threshold)), sample);
    }
}
