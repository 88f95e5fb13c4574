/*
 * Shows one later challenge chapter as a window and opens its confirmation popup on a click. Setup
 * needs chapterDefinition to be set first; it writes the title, decides from the unlock condition
 * whether the button can be pressed and which light the scene has, then calls ShowProgress.
 * ShowProgress runs again whenever the progress service reports a change while the window is
 * enabled, but it leaves button and light alone.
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
    /// Looked up on first use and then kept, so Setup and ShowProgress work on the same scene.
    /// </summary>
    ModeScene Scene => field ??= ModeScene.In(Object, view);

    public bool IsConfigured => ChallengeChapterRuntime.IsAdditionalChapterId(chapterDefinition?.chapterId);

    public void Setup()
    {
        if (chapterDefinition is not { } chapter)
            return;
        titleText.WriteBy(() => ChallengeChapterTitleUi.Of(chapter.chapterId));
        bool isOpen = ModeUnlocks.IsMet(chapter.UnlockCondition);
        button.isPressable = isOpen;
        Scene.Show(isOpen ? ModeScene.Light.Day : ModeScene.Light.Night);
        ShowProgress();
        // Nobody waits for this read, so ShowProgress above has already drawn what was known
        // before it. A closed chapter asks for nothing.
        if (isOpen)
            new LaterChallenge(chapter).ReadProgress().Watch("reading how far the player came in a chapter");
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

    /// <summary>
    /// The event doesn't say which chapter changed, so news of another one redraws this window too.
    /// </summary>
    protected override void Enabled() => ChallengeChapterProgressService.Changed += ShowProgress;

    protected override void Disabled() => ChallengeChapterProgressService.Changed -= ShowProgress;

    void ShowProgress()
    {
        if (chapterDefinition is not { } chapter)
            return;
        var entry = new LaterChallenge(chapter);
        bool isOpen = ModeUnlocks.IsMet(chapter.UnlockCondition);
        // Both lines are passed as functions, so their text is made when the state calls them, not
        // here.
        state.Show(isOpen, isOpen ? () => entry.BestLine : Condition);
        Scene.Object.Need<ModeStairs>().Show(entry, entry.HighestOpenLevel);

        string Condition() =>
            Game.Of<Texts>()
                .Format(
                    "modes.clear_later_stage",
                    ChallengeChapterTitleUi.GetChapterNumber(chapter.UnlockCondition?.CampaignChapterId),
                    chapter.UnlockCondition?.RequiredNormalStageNumber
                );
    }
}
