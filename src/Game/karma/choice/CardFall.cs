/*
 * Runs the end of a choice as a coroutine. Play stops the row, sets the cards that aren't in front
 * burning, and then waits through the front card's own motion step by step. The copied sparks and
 * the smoke stay until Clear is called. Clear leaves the cards as they ended;
 * KarmaChoiceUIController resets their burn, scale, place and alpha when it lays a row again.
 */
using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The animation after a choice: the chosen card grows, falls into the hero and bursts into smoke, while the others
/// burn. A chosen skip card flies away instead.
/// </summary>
public sealed class CardFall : Component
{
    const float GrowSeconds = 0.12f,
        FallSeconds = 0.18f,
        BurnSeconds = 0.3f,
        SmokeSeconds = 0.1f,
        Grown = 1.15f,
        Fallen = 0.16f,
        Rise = 900;

    /// <summary>Where the hero stands.</summary>
    public required Box hero;

    /// <summary>The smoke where the card lands.</summary>
    public required Box smoke;

    /// <summary>Rise from each burning card.</summary>
    public required Template sparks;

    readonly List<SceneObject> _sparks = [];

    public void Clear()
    {
        smoke.Object.IsOn = false;
        foreach (SceneObject one in _sparks)
            one.Destroy();
        _sparks.Clear();
    }

    public IEnumerator Play(KarmaChoiceUIController row)
    {
        // A row still moving would go on writing shift, scale and alpha through UpdateCards,
        // against the tweens below.
        row.HoldStill();
        foreach (KarmaChoiceUIController.ChoiceCard card in row.ActiveCards)
            if (card != row.FocusedCard)
                Burn(card);
        // With no card in front, all of them burn, and this ends without waiting for them.
        if (row.FocusedCard is not { } taken)
            yield break;
        var place = taken.Object.Need<Box>();
        if (KarmaManager.IsSkipKarmaChoice(taken.Data))
        {
            // Not waited for, so the card fades while it rises. Both take BurnSeconds, so the wait
            // below covers both.
            Game.Tweens.ValueTo(
                    taken,
                    () => taken.canvasGroup.alpha,
                    alpha => taken.canvasGroup.alpha = alpha,
                    0,
                    BurnSeconds
                )
                .With(Ease.InQuad);
            yield return Game
                .Tweens.ValueTo(taken, () => place.Shift.Y, y => place.Shift = new(place.Shift.X, y), Rise, BurnSeconds)
                .With(Ease.InCubic);
            yield break;
        }
        yield return taken.Object.ScaleTo(Grown, GrowSeconds);
        // Shift counts in the row's units, so the canvas distance is divided by the row's scale:
        // 300 canvas units at scale 2 are a shift of 150.
        Vector2 from = place.Shift,
            to = from + (hero.AreaOnCanvas.Middle - place.AreaOnCanvas.Middle) / row.Object.ToWorld.M11;
        Game.Tweens.Run(taken, FallSeconds, part => place.Shift = Vector2.Lerp(from, to, part)).With(Ease.InCubic);
        yield return taken.Object.ScaleTo(Fallen, FallSeconds).With(Ease.InCubic);
        taken.canvasGroup.alpha = 0;
        smoke.Object.IsOn = true;
        Sfx.PlayUI(SfxId.World_Trap_FallingStone_Impact);
        yield return Wait.RealSeconds(SmokeSeconds);
    }

    void Burn(KarmaChoiceUIController.ChoiceCard card)
    {
        Game.Tweens.ValueTo(card, () => card.canvasGroup.burnt, burnt => card.canvasGroup.burnt = burnt, 1, BurnSeconds)
            .With(Ease.Linear);
        SceneObject rising = sparks.Copy(card.Object.Parent);
        // The copy has the same parent as the card, so the same shift puts it on the card.
        rising.Need<Box>().Shift = card.Object.Need<Box>().Shift;
        _sparks.Add(rising);
    }
}
