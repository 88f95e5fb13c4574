using System.Collections;
using Engine;

/// <summary>
/// The colours of a body: it flashes when it is hurt, a rim of light around it warns of its blow, and it can change its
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

    /// <summary>Makes the present colour the body's own.</summary>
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

    /// <param name="restore">Whether the first colour comes back at the end.</param>
    public void ChangeRim(Color from, Color to, float seconds, bool restore)
    {
        _lighting?.Stop();
        _lighting = body.Run(Co_Over(seconds, part => ShowRim(Color.Mix(from, to, restore && part == 1 ? 0 : part))));
    }

    /// <param name="secondsBack">
    /// How long the way back to the body's own colour takes; null to keep the new one.
    /// </param>
    public void Tint(Color to, float seconds, float? secondsBack)
    {
        _tinting?.Stop();
        _tinting = body.Run(Co_Tint(to, seconds, secondsBack));
    }

    public void FadeOut(float seconds, float? secondsBack) => Tint(_seen.tint.WithAlpha(0), seconds, secondsBack);

    public void FadeIn(float seconds) => Tint(_seen.tint.WithAlpha(_own.A), seconds, null);

    /// <summary>
    /// Flashes briefly at the start of every other interval. In between the face can be seen, which shows pain. No
    /// flash lasts longer when time stands still or hardly moves.
    /// </summary>
    IEnumerator Co_Flash(float strength, float seconds, float interval)
    {
        const float FlashSeconds = 0.05f;
        float lit = Math.Min(FlashSeconds, interval);
        try
        {
            for (float passed = 0; passed < seconds - Clock.Slack; passed += 2 * interval)
            {
                _seen.flash = strength;
                yield return Wait.RealSeconds(lit);
                _seen.flash = 0;
                yield return Wait.Seconds(2 * interval - lit);
            }
        }
        finally
        {
            _seen.flash = 0;
        }
    }

    IEnumerator Co_Tint(Color to, float seconds, float? secondsBack)
    {
        Color from = _seen.tint;
        yield return Co_Over(seconds, part => _seen.tint = Color.Mix(from, to, part));
        if (secondsBack is { } back)
            yield return Co_Over(back, part => _seen.tint = Color.Mix(to, _own, part));
    }

    /// <summary>Calls it in each step with the part of the time that has passed, and at the end with 1.</summary>
    IEnumerator Co_Over(float seconds, Action<float> show)
    {
        double start = body.Clock.Time;
        while (!body.Clock.IsOver(start + seconds))
        {
            show((float)(body.Clock.Time - start) / seconds);
            yield return null;
        }
        show(1);
    }
}
