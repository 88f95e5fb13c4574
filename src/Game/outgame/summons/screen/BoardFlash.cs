using System.Collections;
using Engine;

/// <summary>Fills the screen with light. What changes meanwhile is seen when it fades.</summary>
public sealed class BoardFlash : Component
{
    public required Image cover;
    public float boardChangeDuration = 1;
    public Color from = Color.Parse("#d600ff"),
        to = Color.Parse("#ffffff");

    /// <param name="change">Called once, when nothing can be seen.</param>
    public IEnumerator Co_Flash(Action change)
    {
        cover.Object.IsOn = true;
        try
        {
            yield return FadeThird(from.WithAlpha(0), from);
            yield return FadeThird(from, to);
            change();
            yield return FadeThird(to, to.WithAlpha(0));
        }
        finally
        {
            cover.Object.IsOn = false;
        }
    }

    Tween FadeThird(Color first, Color last) =>
        Game
            .Tweens.Run(cover, boardChangeDuration / 3, part => cover.tint = Color.Mix(first, last, part))
            .With(Ease.Linear)
            .InRealTime();
}
