/*
 * Shows one ChallengeEntry at a time, held in _chapter; the title, the levels on offer, the
 * rewards and the stairs are all read from it. TurnTo changes the chapter, redraws the popup and
 * starts a read of its progress. When the server's answer raises Changed, the popup redraws once
 * more. On confirming, Wish hands over the LayOut of the chapter shown.
 */
using Engine;

/// <summary>
/// The entry popup of the challenge. Entering is free. The player chooses a chapter, or goes on with a challenge that
/// was interrupted.
/// </summary>
public sealed class ChallengeConfirmPopupUI : EventModeConfirmPopupUI
{
    public required SteppedValue chapters;
    public required ChallengeContinue interrupted;

    ChallengeEntry _chapter = new FirstChallenge();

    /// <summary>
    /// LayOut is bound to the chapter that is shown when Wish is read, so a wish taken before a
    /// step still lays out the former chapter.
    /// </summary>
    protected override ModeEntryWish Wish => base.Wish with { LayOut = _chapter.LayOut };

    /// <summary>Opens with a chapter other than the first.</summary>
    public void Open(ChallengeChapterDefinition chapter)
    {
        // The order matters: EnsureRuntimeBindings puts the first chapter back, so a chapter
        // chosen before it runs would be lost.
        Open(GameModeType.Classic);
        TurnTo(new LaterChallenge(chapter));
    }

    protected override void Created()
    {
        base.Created();
        chapters.Stepped += StepChapter;
        interrupted.goOn.Authored += () =>
        {
            if (!IsProcessingConfirm)
                interrupted.GoOn();
        };
    }

    protected override void Enabled()
    {
        base.Enabled();
        ChallengeChapterProgressService.Changed += Refresh;
    }

    protected override void Disabled()
    {
        ChallengeChapterProgressService.Changed -= Refresh;
        base.Disabled();
    }

    protected override void EnsureRuntimeBindings() => _chapter = new FirstChallenge();

    protected override string Title() => ChallengeChapterTitleUi.Of(_chapter.Id);

    protected override int GetMaxSelectableDungeonLevelForMode(GameModeType mode) => _chapter.HighestOpenLevel;

    protected override int GetRecommendedPower(int dungeonLevel) =>
        _chapter is LaterChallenge later
            ? PowerFor(later.Chapter.levelTable, dungeonLevel)
            : base.GetRecommendedPower(dungeonLevel);

    protected override void OnWireAdditionalButtons()
    {
        List<ChallengeEntry> all = ChallengeEntry.AllOpen();
        // AllOpen makes new entries at each call, and they are still found because records compare
        // by value. If the chapter has closed meanwhile, this is -1: the way back is shut, and a
        // step forward leads to index 0, the first chapter.
        int at = all.IndexOf(_chapter);
        chapters.Object.IsOn = all.Count > 1;
        chapters.value.WriteBy(() =>
            ChallengeChapterTitleUi.Chapter(ChallengeChapterTitleUi.GetChapterNumber(_chapter.Id))
        );
        chapters.Offer(at > 0, at + 1 < all.Count, IsProcessingConfirm);
        interrupted.Show(_chapter.Id);
    }

    protected override void RefreshRewardSlots()
    {
        rewards.Show(_chapter.RewardsOn(ChosenLevel));
        window.Stairs?.Show(_chapter, ChosenLevel);
    }

    protected override void OnConfirmClicked()
    {
        // Waiting covers a run of any chapter, even one for which the button to continue is hidden
        // here, because LayOut gives it up all the same.
        if (interrupted.Waiting is { } waiting)
            Popups.Get<NewChallengePopup>().Ask(waiting, () => base.OnConfirmClicked());
        else
            base.OnConfirmClicked();
    }

    void StepChapter(int by)
    {
        List<ChallengeEntry> all = ChallengeEntry.AllOpen();
        // An answer of the server may have closed the chapter since the arrows were drawn.
        if (all.ElementAtOrDefault(all.IndexOf(_chapter) + by) is not { } next)
            return;
        TurnTo(next);
        EventModeTextChangeTween.Play(titleText, by);
        chapters.Slide(by);
    }

    void TurnTo(ChallengeEntry chapter)
    {
        _chapter = chapter;
        ForgetPickedLevel();
        Refresh();
        chapter.ReadProgress().Watch("reading how far the player came in a chapter");
    }
}
