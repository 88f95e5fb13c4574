using System.Collections;
using Engine;

/// <summary>
/// The popup in which a song and its difficulty are chosen, in front of the festival's own scenery. The
/// <see cref="MoonFestivalPopupController"/> fills it and decides what can be pressed.
/// </summary>
public sealed class MoonFestivalEnterPopupUI : PopupUI
{
    const float NightSeconds = 0.14f,
        DawnSeconds = 0.3f;

    public required SteppedValue song,
        difficulty;
    public required Button enterButton;
    public required Text enterText,
        rewardText,
        highScoreText,
        fullText;

    /// <summary>How long it is until songs bring rewards again.</summary>
    public required Text nextDay;
    public required Image rewardIcon,
        fullComboMedal;
    public required Picture medal,
        medalToWin;

    /// <summary>Darkens the screen for a moment while the game and the festival's scenery change places.</summary>
    public required Image veil;

    /// <summary>Null if this screen is opened alone, as a designer does to look at it.</summary>
    MoonFestivalPopupController? _owner;

    public void Configure(MoonFestivalPopupController owner)
    {
        _owner = owner;
        pausesTime = false;
    }

    public void ShowRecord(MoonCollectLocalRecords.Record best)
    {
        highScoreText.Value = best.bestScore.ToString("N0", Texts.Writing);
        fullComboMedal.picture = best.fullComboAchieved ? medal : medalToWin;
    }

    protected override IEnumerator PlayOpenAnimation()
    {
        yield return Fade(1, NightSeconds);
        _owner?.ShowWater(this);
        ShowContent(1);
        yield return Fade(0, DawnSeconds);
    }

    protected override IEnumerator PlayCloseAnimation()
    {
        yield return Fade(1, NightSeconds);
        _owner?.HideWater();
        _owner?.LeaveList();
        ShowContent(0);
        yield return Fade(0, DawnSeconds);
    }

    protected override void Dismissed() => _owner?.OnEntryPopupClosing();

    protected override void Disabled()
    {
        _owner?.HideWater();
        base.Disabled();
    }

    void ShowContent(float alpha) => contentRoot.Object.Need<Group>().alpha = alpha;

    Tween Fade(float alpha, float seconds)
    {
        Game.Tweens.Kill(veil);
        return Game
            .Tweens.ValueTo(veil, () => veil.tint.A, value => veil.tint = veil.tint.WithAlpha(value), alpha, seconds)
            .InRealTime();
    }
}
