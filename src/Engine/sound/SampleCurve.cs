using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Draws a curve through the samples of a clip, so that it can be heard at any pitch. Positions and steps are frames
/// with 32 bits behind the point.
/// </summary>
static class SampleCurve
{
    const float Scale = 1f / short.MaxValue;

    // The two loops that cost the time of the mixer: compiled well at once, since slow first calls would make gaps.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void AddMono(
        ReadOnlySpan<short> samples,
        long position,
        long step,
        in SoundLevel level,
        Span<float> output
    )
    {
        float left = level.Left * Scale,
            right = level.Right * Scale,
            leftStep = level.LeftStep * Scale,
            rightStep = level.RightStep * Scale;
        for (int i = 0; i + 1 < output.Length; i += 2, position += step)
        {
            int index = (int)(position >> 32);
            float sample = Between(
                samples[index],
                samples[index + 1],
                samples[index + 2],
                samples[index + 3],
                Behind(position)
            );
            output[i] += sample * left;
            output[i + 1] += sample * right;
            left += leftStep;
            right += rightStep;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public static void AddStereo(
        ReadOnlySpan<short> samples,
        long position,
        long step,
        in SoundLevel level,
        Span<float> output
    )
    {
        float left = level.Left * Scale,
            right = level.Right * Scale,
            leftStep = level.LeftStep * Scale,
            rightStep = level.RightStep * Scale;
        for (int i = 0; i + 1 < output.Length; i += 2, position += step)
        {
            int index = (int)(position >> 32) * 2;
            float part = Behind(position);
            output[i] +=
                Between(samples[index], samples[index + 2], samples[index + 4], samples[index + 6], part) * left;
            output[i + 1] +=
                Between(samples[index + 1], samples[index + 3], samples[index + 5], samples[index + 7], part) * right;
            left += leftStep;
            right += rightStep;
        }
    }

    // A smooth curve from the second to the third: straight lines would add a hiss to high sounds at another pitch.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Between(float before, float here, float next, float after, float part)
    {
        float slope = (next - before) * 0.5f,
            nextSlope = (after - here) * 0.5f,
            rise = here - next;
        float bend = slope + rise;
        float twist = bend + rise + nextSlope;
        return ((twist * part - (bend + twist)) * part + slope) * part + here;
    }

    // The part behind the point, from 0 to 1. 24 bits are all that a float holds.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Behind(long position) => (int)((uint)position >> 8) * (1f / (1 << 24));
}
