/*
 * Lets the player pick a chapter and a level of the waves, and shows the reward and recommended
 * power of that stage. The chosen chapter is kept as an index, from which title, description,
 * levels and rewards are read anew at each refresh. Stepping to another chapter goes through
 * SelectChapter, which redraws from the cached progress at once and starts a load without waiting
 * for it. While the popup is enabled, each change of that cache redraws it. The chapter is written
 * to the save only through the callback in the wish.
 */
using Engine;
using static EventModeData;

/// <summary>
/// The entry popup of the waves. Entering is free, and each level pays once, when it is won for the first time. Further
/// chapters are opened by stages of the campaign.
/// </summary>
public sealed class WaveModeConfirmPopupUI : EventModeConfirmPopupUI
{
    const GameModeType Waves = GameModeType.TrialOfBlasphemer;

    public required SteppedValue chapters;

    /// <summary>
    /// Position in the sorted Chapters, counted from 0, and not a ChapterNumber. Only SelectChapter
    /// moves it, after checking the range.
    /// </summary>
    int _chapter;

    /// <summary>
    /// Sorted anew at each access, so an index fits the order of the chapter numbers, whatever
    /// order the content has.
    /// </summary>
    public static IReadOnlyList<WaveModeChapterDefinition> Chapters =>
        [.. Game.Of<Content>().All<WaveModeChapterDefinition>().OrderBy(static chapter => chapter.ChapterNumber)];

    public WaveModeChapterDefinition SelectedChapter => Chapters[_chapter];
    /// <summary>
    /// Levels count from 1 and stages from 0: level 3 is Stages[2].
    /// </summary>
    public WaveModeStageDefinition SelectedStage => SelectedChapter.Stages[ChosenLevel - 1];

    protected override ModeEntryWish Wish
    {
        get
        {
            // Held in a local, so that the callback saves the chapter this wish was made for, even
            // if _chapter has changed by then.
            WaveModeChapterDefinition chapter = SelectedChapter;
            return base.Wish with { LayOut = () => TryChoose(chapter) };
        }
    }

    public static async Task RefreshServerProgressAsync()
    {
        foreach (WaveModeChapterDefinition chapter in Chapters)
            if (WaveModeProgressCache.IsChapterUnlocked(chapter))
                await WaveModeProgressService.EnsureLoadedAsync(chapter.ChapterId);
    }

    public override void Open(GameModeType mode) => base.Open(Waves);

    public override void Open(ModeBannerEntry entry) => Open(Waves);

    /// <summary>False for a chapter that isn't open, and while an entry is under way.</summary>
    public bool SelectChapter(int index)
    {
        if (IsProcessingConfirm || !CanSelect(index))
            return false;
        _chapter = index;
        // A level picked in the previous chapter may not be open in this one, so it is dropped
        // before the redraw.
        ForgetPickedLevel();
        Refresh();
        WaveModeProgressService
            .EnsureLoadedAsync(Chapters[index].ChapterId)
            .Watch("reading how far the player came in the waves");
        return true;
    }

    protected override void EnsureRuntimeBindings() => _chapter = 0;

    protected override int GetMaxSelectableDungeonLevelForMode(GameModeType mode) =>
        WaveModeProgressCache.GetMaxUnlockedLevel(SelectedChapter);

    protected override string Description() => Named(SelectedChapter.descriptionKey, SelectedChapter.Description);

    protected override string Title()
    {
        WaveModeChapterDefinition chapter = SelectedChapter;
        return ChallengeChapterTitleUi.Of(chapter.ChapterNumber, Named(chapter.DisplayNameKey, chapter.DisplayName));
    }

    protected override int GetRecommendedPower(int dungeonLevel)
    {
        // The content check refuses a stage without waves.
        WaveModeConfig waves = SelectedChapter.Stages[dungeonLevel - 1].Config!;
        return StageManager.Instance.CampaignCatalog.PowerFor(waves.bossHealthMultiplier, waves.bossAttackMultiplier);
    }

    protected override void OnWireAdditionalButtons()
    {
        chapters.Object.IsOn = Chapters.Count > 1;
        chapters.value.WriteBy(() => ChallengeChapterTitleUi.Chapter(SelectedChapter.ChapterNumber));
        // At the first chapter this asks for index -1, which CanSelect answers with false, as it
        // does for an index past the last.
        chapters.Offer(CanSelect(_chapter - 1), CanSelect(_chapter + 1), IsProcessingConfirm);
    }

    protected override void RefreshSpecialDungeonEntryButtons() =>
        ShowConfirm(CanSelect(_chapter) ? null : "event_mode_start_failed");

    protected override void RefreshRewardSlots()
    {
        WaveModeStageDefinition stage = SelectedStage;
        // Claims are kept per chapter and level, so all rewards of a stage are marked as taken
        // together.
        bool wasClaimed = WaveModeProgressCache.HasClaimedReward(SelectedChapter.ChapterId, stage.Level);
        rewards.Show([
            .. stage.FirstClearRewards.Select(reward => new ModeRewards.Line(
                reward.itemType,
                reward.amount,
                WasTaken: wasClaimed
            )),
        ]);
    }

    protected override void Created()
    {
        base.Created();
        chapters.Stepped += by => SelectChapter(_chapter + by);
    }

    protected override void Enabled()
    {
        base.Enabled();
        // Subscribed before the loading starts, so that a change it makes at once is drawn too.
        WaveModeProgressCache.Changed += Refresh;
        RefreshServerProgressAsync().Watch("reading how far the player came in the waves");
    }

    protected override void Disabled()
    {
        WaveModeProgressCache.Changed -= Refresh;
        base.Disabled();
    }

    /// <summary>
    /// Checks the lock again when the callback runs. On false the saved chapter stays as it was.
    /// </summary>
    static bool TryChoose(WaveModeChapterDefinition chapter)
    {
        if (!WaveModeProgressCache.IsChapterUnlocked(chapter))
            return false;
        SaveLoadDataManager.Instance.Progress.selectedWaveModeChapterId = chapter.ChapterId;
        return true;
    }

    static bool CanSelect(int index) =>
        Chapters.ElementAtOrDefault(index) is { } chapter && WaveModeProgressCache.IsChapterUnlocked(chapter);

    static string Named(string key, string otherwise) => Game.Of<Texts>().Find(key) ?? otherwise;
}
