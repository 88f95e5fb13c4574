using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Echoes of a large room: eight delays that feed each other.</summary>
sealed class Hall
{
    const int LineLength = 4096,
        Lines = 8;

    // Walls swallow high sounds first.
    const float Damping = 0.35f;

    // Without common divisors, or the echoes would meet and ring like a pipe.
    readonly int[] _delays = [1553, 1801, 2111, 2399, 2731, 3119, 3583, 4001];
    readonly float[] _memory = new float[Lines * LineLength];
    readonly float[] _soft = new float[Lines];
    readonly float[] _keep = new float[Lines];
    int _at;
    float _seconds;

    public void Clear()
    {
        Array.Clear(_memory);
        Array.Clear(_soft);
    }

    /// <summary>Adds the echoes of the input to the output, and tells how strong they still are.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public float Add(ReadOnlySpan<float> input, Span<float> output, float level, float seconds)
    {
        if (seconds != _seconds)
        {
            _seconds = seconds;
            for (int line = 0; line < Lines; line++)
                _keep[line] = MathF.Pow(0.001f, _delays[line] / (seconds * SoundMixer.Rate));
        }
        ReadOnlySpan<int> delays = _delays;
        Span<float> memory = _memory,
            soft = _soft;
        ReadOnlySpan<float> keep = _keep;
        float loudest = 0;
        for (int i = 0; i + 1 < input.Length; i += 2)
        {
            float left = 0,
                right = 0;
            for (int line = 0; line < Lines; line += 2)
            {
                float even = memory[line * LineLength + ((_at - delays[line]) & (LineLength - 1))];
                float odd = memory[(line + 1) * LineLength + ((_at - delays[line + 1]) & (LineLength - 1))];
                left += soft[line] += (even * keep[line] - soft[line]) * (1 - Damping);
                right += soft[line + 1] += (odd * keep[line + 1] - soft[line + 1]) * (1 - Damping);
            }
            // Each line gets its own echo back less a quarter of all: that neither adds nor takes strength.
            float shared = (left + right) * (2f / Lines);
            for (int line = 0; line < Lines; line++)
                memory[line * LineLength + _at] = input[i + line % 2] * 0.5f + soft[line] - shared;
            _at = (_at + 1) & (LineLength - 1);
            output[i] += left * level * 0.5f;
            output[i + 1] += right * level * 0.5f;
            loudest = Math.Max(loudest, Math.Abs(left) + Math.Abs(right));
        }
        return loudest;
    }
}
