/*
 * Pops the banner in with a growing glow when the run it is given is flawless, then leaves it
 * standing until it is faded or reset. MoonFesUI offers the run on each refresh outside a
 * measurement, and resets the banner when the run changes. The animations share one tween, so
 * beginning one kills the last.
 */
using Audio.SFX;
using Engine;

/// <summary>Shown once in a song, when the player has struck every foe without a mistake.</summary>
public sealed class FullComboBanner : Component
{
    const float FadeSeconds = 0.4f,
        GlowSeconds = 0.5f,
        GlowGrowth = 1.8f;

    /// <summary>The banner, and the glow that grows out of it.</summary>
    public required Group banner,
        glow;

    Sequence? _tween;
    bool _isShown;

    public void TryShow(MoonCollectRhythmRun? run)
    {
        if (_isShown || run is not { IsFlawless: true })
            return;
        // Stays set even after a fade, so that later refreshes can't replay the sound and the pop
        // before a reset.
        _isShown = true;
        Sfx.Play(SfxId.UI_Bingo_Activate);
        banner.Object.IsOn = true;
        glow.Object.IsOn = true;
        banner.Object.LocalScale = new(0.65f);
        // The pop takes 0.1 + 0.22 = 0.32 seconds; the glow starts with it and lasts 0.5, so it is
        // switched off once fully faded.
        Begin()
            .Append(banner.Object.ScaleTo(1.2f, 0.1f).With(Ease.OutCubic))
            .Append(banner.Object.ScaleTo(1, 0.22f).With(Ease.OutBack))
            .Insert(0, glow.Object.ScaleTo(GlowGrowth, GlowSeconds).With(Ease.OutCubic))
            .Insert(0, Fade(glow, GlowSeconds).With(Ease.OutQuad))
            .InRealTime()
            .OnCompleted(() => glow.Object.IsOn = false);
    }

    /// <summary>Fades the banner out, before something covers the song.</summary>
    public void FadeOut()
    {
        if (_isShown)
            Begin().Append(Fade(banner, FadeSeconds)).Join(Fade(glow, FadeSeconds)).InRealTime();
    }

    public void Reset()
    {
        // Must come first, or a running tween would overwrite the values restored below.
        _tween?.Kill();
        _isShown = false;
        foreach (Group part in (ReadOnlySpan<Group>)[banner, glow])
        {
            part.alpha = 1;
            part.Object.LocalScale = new(1);
            part.Object.IsOn = false;
        }
    }

    protected override void Disabled() => _tween?.Kill();

    Sequence Begin()
    {
        _tween?.Kill();
        return _tween = Game.Tweens.Sequence(this);
    }

    Tween Fade(Group part, float seconds) =>
        Game.Tweens.ValueTo(part, () => part.alpha, alpha => part.alpha = alpha, 0, seconds);
}
