/*
 * Fills the window of a challenge chapter with its title, lock, progress, light and stairs. Setup,
 * which is called from outside, draws at once from what ChallengeChapterProgressService has; for
 * an open chapter ReadProgress then awaits the service and draws the progress again. Both draw
 * through ShowProgress. Pressing the button leads to OpenPopup, which gives the chapter to the
 * confirm popup.
 */
using Audio.SFX;
using Engine;

/// <summary>
/// The window of a challenge chapter in the list of modes. The first chapter has an <see cref="EventModeBannerUI"/>.
/// </summary>
public sealed class ChallengeChapterBannerUI : Component
{
    /// <summary>The list leaves out a window without a chapter.</summary>
    public ChallengeChapterDefinition? chapterDefinition;
    public required Template view;
    public required Button button;
    public required Text titleText;
    public required ModeState state;

    /// <summary>
    /// Looked up on first use, then kept for later calls.
    /// </summary>
    ModeScene Scene => field ??= ModeScene.In(Object, view);

    public bool IsConfigured => ChallengeChapterRuntime.IsAdditionalChapterId(chapterDefinition?.chapterId);

    public void Setup()
    {
        if (chapterDefinition is not { } chapter)
            return;
        titleText.WriteBy(() => ChallengeChapterTitleUi.Of(chapter.chapterId));
        bool isOpen = ChallengeChapterUnlockEvaluator.IsUnlocked(chapter);
        // OpenPopup tests only for a chapter, so the lock rests on this flag.
        button.isPressable = isOpen;
        ShowProgress(chapter, isOpen);
        Scene.Show(isOpen ? ModeScene.Light.Day : ModeScene.Light.Night);
        if (isOpen)
            ReadProgress(chapter).Watch("reading how far the player came in a chapter");
    }

    public void OpenPopup()
    {
        if (chapterDefinition is not { } chapter)
            return;
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        ChallengeConfirmPopupUI popup = Popups.Get<ChallengeConfirmPopupUI>();
        popup.ComeFrom(Object, view, titleText);
        popup.Open(chapter);
    }

    protected override void Created() => button.Clicked += OpenPopup;

    async Task ReadProgress(ChallengeChapterDefinition chapter)
    {
        await ChallengeChapterProgressService.ReadAsync(chapter);
        // The window may have been switched off during the wait. Only open chapters are read,
        // hence the fixed true.
        if (IsActive)
            ShowProgress(chapter, isOpen: true);
    }

    void ShowProgress(ChallengeChapterDefinition chapter, bool isOpen)
    {
        string id = chapter.chapterId;
        int floors = chapter.TotalFloors;
        // The best floor is that of the selected level, so the level has to be found first.
        int level = ChallengeChapterProgressService.GetSelectedLevel(id, chapter.MaxChallengeLevel),
            floor = ChallengeChapterProgressService.GetBestFloor(id, level, floors);
        state.Show(isOpen, isOpen ? Reached : Condition);
        // Locked chapters get their stairs too. With checkpoints at 5, 10 and 15, a best floor of
        // 10 and chests claimed through 5, two landings count as passed and only the first chest
        // is open.
        Scene
            .Object.Need<ModeStairs>()
            .Show(
                [.. chapter.Checkpoints.Select(static checkpoint => checkpoint.Floor)],
                floor,
                ChallengeChapterProgressService.GetClaimedThrough(id, level, floors)
            );

        string Reached() =>
            floor > 0
                ? Game.Of<Texts>().Format("modes.level_and_floor", level, floor)
                : Game.Of<Texts>().Format("modes.level", level);

        // A chapter without an unlock condition counts as locked and ends up here;
        // GetChapterNumber then makes 1 of the missing id.
        string Condition() =>
            Game.Of<Texts>()
                .Format(
                    "modes.clear_later_stage",
                    ChallengeChapterTitleUi.GetChapterNumber(chapter.UnlockCondition?.CampaignChapterId),
                    chapter.UnlockCondition?.RequiredNormalStageNumber
                );
    }
}
