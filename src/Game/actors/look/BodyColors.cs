using System.Collections;
using Engine;

/// <summary>
/// What light does to a body: it flashes when it is hurt, a rim around it warns of its blow, and it can change its
/// colour or fade.
/// </summary>
sealed class BodyColors(Character body)
{
    /// <summary>In units of the canvas.</summary>
    const float RimWidth = 5;

    readonly Sprite _seen = body.Renderer;
    Color _own = body.Renderer.tint;
    Routine? _flashing,
        _tinting,
        _lighting;

    /// <summary>The colour that it has now is its own from now on.</summary>
    public void Remember() => _own = _seen.tint;

    /// <summary>Gives the body its own colour and no light, whatever was fading.</summary>
    public void Reset()
    {
        _flashing?.Stop();
        _tinting?.Stop();
        _lighting?.Stop();
        _seen.tint = _own;
        _seen.flash = 0;
        ShowRim(new Color(0, 0, 0));
    }

    /// <param name="strength">How white it gets, from 0 to 1.</param>
    public void Flash(float strength, float seconds, float interval)
    {
        _flashing?.Stop();
        _flashing = body.Run(Co_Flash(strength, seconds, interval));
    }

    /// <summary>Black for none.</summary>
    public void ShowRim(Color color)
    {
        float strength = Math.Max(color.R, Math.Max(color.G, color.B));
        _seen.outlineWidth = strength > 0 ? RimWidth : 0;
        if (strength > 0)
            _seen.outlineColor = new Color(
                color.R / strength,
                color.G / strength,
                color.B / strength,
                Math.Min(strength, 1) * color.A
            );
    }

    /// <param name="restore">The first one is back at the end.</param>
    public void ChangeRim(Color from, Color to, float seconds, bool restore)
    {
        _lighting?.Stop();
        _lighting = body.Run(Co_ChangeRim(from, to, seconds, restore));
    }

    /// <param name="secondsBack">Null when it stays so.</param>
    public void Tint(Color to, float seconds, float? secondsBack)
    {
        _tinting?.Stop();
        _tinting = body.Run(Co_Tint(to, seconds, secondsBack));
    }

    public void FadeOut(float seconds, float? secondsBack) => Tint(_seen.tint.WithAlpha(0), seconds, secondsBack);

    public void FadeIn(float seconds) => Tint(_seen.tint.WithAlpha(_own.A), seconds, null);

    /// <summary>Briefly, at the start of every other interval. Between them the face says that it hurts.</summary>
    IEnumerator Co_Flash(float strength, float seconds, float interval)
    {
        const float FlashSeconds = 0.05f;
        float lit = Math.Min(FlashSeconds, interval);
        try
        {
            for (float passed = 0; passed < seconds - Clock.Slack; passed += 2 * interval)
            {
                _seen.flash = strength;
                yield return Wait.Seconds(lit);
                _seen.flash = 0;
                yield return Wait.Seconds(2 * interval - lit);
            }
        }
        finally
        {
            _seen.flash = 0;
        }
    }

    IEnumerator Co_ChangeRim(Color from, Color to, float seconds, bool restore)
    {
        for (float passed = 0; passed < seconds; passed += body.Clock.Delta)
        {
            ShowRim(Color.Mix(from, to, passed / seconds));
            yield return null;
        }
        ShowRim(restore ? from : to);
    }

    IEnumerator Co_Tint(Color to, float seconds, float? secondsBack)
    {
        yield return Co_Blend(_seen.tint, to, seconds);
        if (secondsBack is { } back)
            yield return Co_Blend(to, _own, back);
    }

    IEnumerator Co_Blend(Color from, Color to, float seconds)
    {
        for (float passed = body.Clock.Delta; passed < seconds; passed += body.Clock.Delta)
        {
            _seen.tint = Color.Mix(from, to, passed / seconds);
            yield return null;
        }
        _seen.tint = to;
    }
}
