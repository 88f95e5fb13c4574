using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Asks whether a fallen hero is to rise again. The hero stays visible, in a light as wide as the blast that would come
/// with his rising.
/// </summary>
public sealed class ResurrectPopupUI : PopupUI
{
    const float LightSeconds = 0.6f,
        ReadingSeconds = 1,
        WidestLight = 3,
        RiseFrom = -260;

    public required Button AdReviveButton,
        AdFreeReviveButton;
    public required Button GemReviveButton,
        GiveUpButton;
    public required Text GemPriceLabel,
        ask;
    public Box? AdButtonVisual,
        AdFreeButtonVisual,
        GemButtonVisual;

    public required ReviveGain small,
        large;
    public required Box light,
        cards;

    /// <summary>The scale at which the light is as wide as the blast.</summary>
    float _narrow = 1;

    Vector2 _place = CanvasFit.Middle;

    /// <summary>How many times as wide as the blast the light is now.</summary>
    float _widened = 1;

    /// <summary>
    /// A player may go on pressing for a while, as he does after other deaths to get to the result of the run.
    /// </summary>
    public override float SecondsUntilRead => LightSeconds + contentFadeInDuration + ReadingSeconds;

    public override PopupHearing Hearing => PopupHearing.InFight;

    /// <summary>Only an answer closes the question.</summary>
    public override void GoBack() { }

    /// <summary>Lays the light on the hero. Place and diameter are in units of the canvas.</summary>
    public void Light(Vector2 place, float diameter)
    {
        _place = place;
        _narrow = diameter / light.size.X;
        Widen(_widened);
    }

    protected override IEnumerator PlayOpenAnimation()
    {
        cards.Shift = new(0, RiseFrom);
        Widen(WidestLight);
        yield return WidenTo(1, LightSeconds).With(Ease.OutCubic);
        Game.Tweens.ValueTo(cards, () => cards.Shift.Y, y => cards.Shift = new(0, y), 0, contentFadeInDuration)
            .With(Ease.OutCubic);
        yield return base.PlayOpenAnimation();
    }

    protected override IEnumerator PlayCloseAnimation()
    {
        WidenTo(WidestLight, contentFadeOutDuration).With(Ease.InCubic);
        return base.PlayCloseAnimation();
    }

    Tween WidenTo(float times, float seconds) => Game.Tweens.ValueTo(light, () => _widened, Widen, times, seconds);

    void Widen(float times)
    {
        _widened = times;
        // On whole pixels, or a line would show where the dark around the light begins.
        CanvasFit fit = Game.Of<ISurface>().Fit;
        float half = OnPixel(_narrow * times * light.size.X / 2);
        light.Object.LocalScale = new(2 * half / light.size.X);
        light.Shift =
            new Vector2(OnPixel(_place.X), CanvasFit.Height - OnPixel(CanvasFit.Height - _place.Y)) - CanvasFit.Middle;

        float OnPixel(float units) => MathF.Round(units * fit.PixelsPerUnit) / fit.PixelsPerUnit;
    }
}
