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
        (float third, double start) = (Math.Max(0.01f, boardChangeDuration) / 3, Clock.RealTime);
        bool isChanged = false;
        for (float part = 0; part < 3; part = (float)(Clock.RealTime - start) / third)
        {
            cover.tint =
                part < 1 ? from.WithAlpha(part)
                : part < 2 ? Color.Mix(from, to, part - 1)
                : to.WithAlpha(3 - part);
            if (part >= 2 && !isChanged)
            {
                isChanged = true;
                change();
            }
            yield return null;
        }
        if (!isChanged)
            change();
        cover.Object.IsOn = false;
    }
}
