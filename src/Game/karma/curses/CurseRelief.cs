using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>The hero breathes again: a curse is over. It waits until he can be seen.</summary>
static class CurseRelief
{
    const string TemplateName = "relief",
        Words = "cards.curse_over";
    const float SecondsBetweenSigns = 0.3f;

    static bool IsHeroSeen =>
        TransitionCanvasManager.InstanceOrNone is not { IsCovered: true }
        && GameManager.InstanceOrNone is { onTransition: false, ActivePlayer.CurrentHp: > 0 };

    /// <param name="signs">Of those that have ended; null for one that has none.</param>
    public static IEnumerator Co_Show(IReadOnlyList<Picture?> signs)
    {
        while (!IsHeroSeen)
            yield return null;
        if (GameManager.InstanceOrNone?.ActivePlayer is not { } hero)
            yield break;
        if (Game.Find<Content>()?.Find<Template>(TemplateName) is { } relief)
            Pool.Get(relief, hero.Object.Position);
        Sfx.PlayAt(SfxId.Blessing_FloatAway, hero.Object.Position);
        InGameMessageManager.InstanceOrNone?.ShowLocalizedMessage(Words, hero.Object);
        foreach (Picture? sign in signs)
        {
            if (!hero.IsAlive)
                yield break;
            CurseSign.Show(sign, hero, isOver: true);
            yield return Wait.Seconds(SecondsBetweenSigns);
        }
    }
}
