using Engine;

/// <summary>
/// The last scene of the opening film: five figures walk down a staircase with lamps, which go out one after the other,
/// from below upwards. Only the figures' eyes can still be seen.
/// </summary>
public sealed class DyingLamps : Component
{
    const float FirstAt = 9,
        BetweenSeconds = 0.6f,
        BlueSeconds = 0.2f,
        StepUnits = 10,
        StepSpeed = 3,
        GlowAlpha = 0.69f,
        BlackAt = 12;

    static readonly Color _blue = Color.Parse("#4a4272");

    /// <summary>The figures, beginning with the one at the upper end of the stairs.</summary>
    public required FigureImage[] walkers;
    public required Image[] lamps,
        glows;
    public required Picture lampOut;
    public required Image black,
        shade;

    /// <param name="isHigh">Whether the window also shows the night above the stairs.</param>
    public void Show(float at, bool isHigh)
    {
        for (int i = 0; i < walkers.Length; i++)
        {
            float since = at - FirstAt - BetweenSeconds * (walkers.Length - 1 - i),
                dusk = Math.Clamp(since / BlueSeconds, 0, 1);
            walkers[i].tint = Color.Mix(Color.White, _blue, dusk);
            glows[i].tint = glows[i].tint.WithAlpha(GlowAlpha * (1 - dusk));
            if (dusk > 0)
                lamps[i].picture = lampOut;
            walkers[i].Object.Need<Box>().Shift = new(0, -MathF.Abs(MathF.Sin(at * StepSpeed + i)) * StepUnits);
        }
        shade.tint = shade.tint.WithAlpha(OpeningFilm.NightAbove(at, OpeningFilm.SecondFall, isHigh));
        black.tint = black.tint.WithAlpha(Math.Clamp((at - BlackAt) / (OpeningFilm.Seconds - BlackAt), 0, 1));
    }
}
