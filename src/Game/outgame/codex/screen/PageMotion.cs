using System.Numerics;
using Engine;

/// <summary>
/// Moves pages in and out. A motion always starts from the page's resting place, so however quickly a player turns the
/// pages, they end where they belong.
/// </summary>
static class PageMotion
{
    const float FadeShare = 0.65f;

    public static void Reveal(Box page, Vector2 from, float scale, float seconds)
    {
        Tweens tweens = page.Game.Tweens;
        tweens.Kill(page);
        page.Shift = from;
        page.Object.LocalScale = new(scale);
        tweens.Run(page, seconds, part => page.Shift = from * (1 - part)).With(Ease.OutCubic);
        tweens.Run(page, seconds, part => page.Object.LocalScale = new(float.Lerp(scale, 1, part))).With(Ease.OutBack);
        Group group = page.Object.Need<Group>();
        group.alpha = 0;
        tweens.Run(page, seconds * FadeShare, part => group.alpha = part);
    }

    /// <summary>Fades the page out, and then switches it off.</summary>
    public static void Leave(Box page, float scale, float seconds)
    {
        Tweens tweens = page.Game.Tweens;
        Group group = page.Object.Need<Group>();
        tweens.Kill(page);
        page.Shift = Vector2.Zero;
        tweens
            .Run(page, seconds, part =>
            {
                page.Object.LocalScale = new(float.Lerp(1, scale, part));
                group.alpha = 1 - part;
            })
            .With(Ease.InQuad)
            .OnCompleted(() => page.Object.IsOn = false);
    }
}
