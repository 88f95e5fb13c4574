/*
 * Plays one celebration on a timeline that Show starts. It first fills everything with the old
 * level, then sends the pieces to the lamp and sets a timer of changeTiming seconds. When that
 * ends, the lamp lights and the new level appears. The tweens belong to this component and run in
 * real time; a new Show or switching the object off kills them.
 */
using System.Numerics;
using Engine;

/// <summary>
/// Celebrates a breakthrough: fragments fly into the next lamp, its flame jumps up, and the hero has grown.
/// </summary>
public sealed class AscendResultUI : Component
{
    const float FlightSeconds = 0.4f,
        BetweenPieces = 0.07f,
        JumpScale = 1.2f,
        JumpSeconds = 0.35f;

    public required Image heroPortrait,
        frameImage,
        frontImage;
    public required Box heroTier,
        card;
    public required Text heroSubNameText,
        heroNameText,
        oldLevelText,
        newLevelText,
        cardLevelText;

    /// <summary>Tells what the lamp has brought.</summary>
    public required Text gainText;
    public required CharacterCardFrameSpriteSet frames;
    public required HeroLamp[] lamps;

    /// <summary>The pieces that fly into the lamp.</summary>
    public required Box[] pieces;
    public required Button closeButton;

    /// <summary>Seconds until the new level is seen.</summary>
    public float changeTiming = 1.32f;

    /// <summary>
    /// The new level must lie between 1 and the number of lamps, as it picks the lamp.
    /// </summary>
    public void Show(PlayerType type, int oldLevel, int newLevel, int skin)
    {
        // A timer left from an earlier celebration would write its own level over this one.
        Game.Tweens.Kill(this);
        PlayerData hero = DataManager.Instance.PlayerDB.GetPlayerByType(type)!; // Only known heroes grow.
        var entry = new CharacterInfoEntry(hero);
        CharacterSubNameLocalization.ApplyTo(heroSubNameText, entry, oldLevel);
        heroNameText.Show(entry.displayName);
        oldLevelText.Value = newLevelText.Value = cardLevelText.Value = $"{oldLevel}";
        HeroWords.Show(
            gainText,
            entry.GetBreakthroughDescription(newLevel),
            text => hero.prefab.Need<Player>().GetBreakthroughDescription(newLevel, text),
            isLit: false
        );
        heroPortrait.picture = hero.GetSkinIcon(skin);
        CharacterCardVisuals.ApplyStarVisuals(heroTier.Object, hero.starGrade);
        CardFrame frame = CharacterCardVisuals.GetFrameSpriteForGrade(hero.starGrade, frames);
        frameImage.picture = frame.frame;
        frontImage.picture = frame.front;
        // From level 2 to 3, lamps 0 and 1 are lit, and lamp 2 is both marked here and won below.
        for (int i = 0; i < lamps.Length; i++)
            lamps[i].Show(i < oldLevel, i == oldLevel);
        Object.IsOn = true;
        EarlyPresses.KeepFrom(closeButton);
        HeroLamp won = lamps[newLevel - 1];
        Fly(won);
        // An empty tween that serves only as a timer.
        Game.Tweens.Run(this, changeTiming, static _ => { })
            .InRealTime()
            .OnCompleted(() =>
            {
                CharacterSubNameLocalization.ApplyTo(heroSubNameText, entry, newLevel);
                won.Light();
                ShowNewLevel(newLevel);
            });
    }

    public void Close() => Object.IsOn = false;

    protected override void Created() => closeButton.Clicked += Close;

    protected override void Disabled()
    {
        // Killed in mid-jump, the card would stay enlarged, so its scale is reset.
        Game.Tweens.Kill(this);
        card.Object.LocalScale = Vector2.One;
    }

    /// <summary>Shows the new level on the card, which jumps.</summary>
    void ShowNewLevel(int level)
    {
        newLevelText.Value = cardLevelText.Value = $"{level}";
        card.Object.LocalScale = new(JumpScale);
        // OutBack overshoots, so the card shrinks slightly below its normal size before it
        // settles.
        Game.Tweens.Run(this, JumpSeconds, part => card.Object.LocalScale = new(float.Lerp(JumpScale, 1, part)))
            .With(Ease.OutBack)
            .InRealTime();
    }

    /// <summary>Lets the pieces fly into the lamp. The last one arrives when the flame jumps.</summary>
    void Fly(HeroLamp lamp)
    {
        // The object has only just been switched on, and the places are measured below.
        Game.Screens.Layout();
        Box goal = lamp.Object.Need<Box>();
        for (int i = 0; i < pieces.Length; i++)
        {
            Box piece = pieces[i];
            // Undoes the last flight, or the way would be measured from the lamp.
            piece.Shift = Vector2.Zero;
            piece.Object.IsOn = true;
            Vector2 way = goal.AreaOnCanvas.Middle - piece.AreaOnCanvas.Middle;
            // With 1.32 seconds, the last piece starts at 0.92 and the one before it at 0.85.
            Game.Tweens.Run(this, FlightSeconds, part => piece.Shift = way * part)
                .With(Ease.InQuad)
                .After(changeTiming - FlightSeconds - (pieces.Length - 1 - i) * BetweenPieces)
                .InRealTime()
                .OnCompleted(() => piece.Object.IsOn = false);
        }
    }
}
