using Engine;
using static EventModeData;

/// <summary>
/// The entry popup of most special modes. The golden ghoul and the star mode can be entered for several times their
/// rewards, and a level that was won before can be taken without playing. The challenge has chapters to choose from.
/// </summary>
public class DoubleEntryConfirmPopupUI : EventModeConfirmPopupUI
{
    public required SteppedValue stake,
        chapters;
    public required Toggle sweep;
    public required Box sweepPlace,
        sweepBox;
    public required Text sweepText;
    public required ChallengeContinue interrupted;

    int _selectedRewardMultiplier = 1;

    /// <summary>The chapter that is shown while the popup is open for the challenge.</summary>
    ChallengeEntry _chapter = new FirstChallenge();

    /// <summary>A derived popup may leave out the interrupted challenge.</summary>
    protected virtual bool SupportsClassicContinueSection => true;

    bool IsDungeon => SpecialMode.Of(CurrentEntry.mode) is KeyMode;

    /// <summary>An entry for an advertisement pays only the plain reward.</summary>
    bool IsLockedToOne => IsDungeon && GetEntryPhaseForMode(CurrentEntry.mode) == SpecialDungeonEntryPhase.AdEntry;

    public override void Open(GameModeType mode)
    {
        Forget();
        base.Open(mode);
        ReadKeys();
    }

    /// <summary>When it opens with the same entry again, the popup keeps the stake.</summary>
    public override void Open(ModeBannerEntry entry)
    {
        int kept = entry == CurrentEntry ? _selectedRewardMultiplier : 1;
        Forget();
        _selectedRewardMultiplier = kept;
        base.Open(entry);
        ReadKeys();
    }

    public void OpenChallengeChapter(ChallengeChapterDefinition definition)
    {
        Forget();
        var chapter = new LaterChallenge(definition);
        _chapter = chapter;
        base.Open(GameModeType.Classic);
        ReadProgress(chapter).Watch("reading how far the player came in a chapter");
    }

    protected override void Created()
    {
        base.Created();
        stake.Stepped += StepStake;
        chapters.Stepped += StepChapter;
        sweep.Changed += _ => Refresh();
        interrupted.goOn.Authored += () =>
        {
            if (!IsProcessingConfirm)
                interrupted.GoOn();
        };
    }

    protected override string Title() =>
        CurrentEntry.mode == GameModeType.Classic ? ChallengeChapterTitleUi.Of(_chapter.Id) : base.Title();

    protected override int GetSelectedRewardMultiplier() => IsDungeon && !IsLockedToOne ? _selectedRewardMultiplier : 1;

    protected override int GetMaxSelectableDungeonLevelForMode(GameModeType mode) =>
        mode == GameModeType.Classic ? _chapter.HighestOpenLevel : base.GetMaxSelectableDungeonLevelForMode(mode);

    protected override int GetRecommendedPower(GameModeType mode, int dungeonLevel) =>
        _chapter is LaterChallenge later
            ? PowerFor(later.Chapter.levelTable, dungeonLevel)
            : base.GetRecommendedPower(mode, dungeonLevel);

    protected override void RefreshSpecialDungeonEntryButtons()
    {
        ModeBannerEntry entry = CurrentEntry;
        stake.Object.IsOn = IsDungeon;
        stake.value.Value = $"x{GetSelectedRewardMultiplier()}";
        stake.Offer(hasLess: !IsLockedToOne, hasMore: !IsLockedToOne, IsProcessingConfirm);
        ShowChapters(entry);
        ShowSweep(entry);
        interrupted.Show(SupportsClassicContinueSection && entry.mode == GameModeType.Classic, _chapter.Id);
        if (!IsDungeon)
        {
            base.RefreshSpecialDungeonEntryButtons();
            return;
        }
        int keys = IsLockedToOne ? 0 : GetRequiredKeyCount(entry);
        ShowConfirm(entry, keys, BlockedBy(entry, keys));
        if (sweep.isSet)
            confirmText.Show("modes.sweep_for", IconOf(entry), keys);
    }

    protected override void OnConfirmClicked()
    {
        ModeBannerEntry entry = CurrentEntry;
        if (sweep.isSet)
            ModeSweep.Ask(entry, GetSelectedDungeonLevel(entry.mode), GetSelectedRewardMultiplier());
        else if (IsLockedToOne && ShopManager.Ads is { } ads)
        {
            ModeEntryWish wish = Wish(isFree: true);
            ads.ShowRewardedAd(
                OutGame.Ads.AdPlacement.EventModeEntry,
                () => Enter(wish),
                static () => Tell("ad_load_failed"),
                onFullScreenClosed: null
            );
        }
        else if (entry.mode == GameModeType.Classic && interrupted.Waiting is { } waiting)
            Popups.Get<NewChallengePopup>().Ask(waiting, () => base.OnConfirmClicked());
        else
            base.OnConfirmClicked();
    }

    /// <summary>The interrupted challenge is given up only now, when the new one can begin.</summary>
    protected override bool PrepareRunStateBeforeStart(GameModeType targetMode)
    {
        if (targetMode != GameModeType.Classic)
            return true;
        if (!_chapter.TryPrepareRun())
            return false;
        GameManager.Instance.AbandonClassicContinueForNewEntry();
        return true;
    }

    protected override void RefreshRewardSlots()
    {
        if (CurrentEntry.mode != GameModeType.Classic)
        {
            base.RefreshRewardSlots();
            return;
        }
        int chosen = GetSelectedDungeonLevel(GameModeType.Classic);
        IReadOnlyList<ModeRewards.Line> lines = _chapter.RewardsOn(chosen);
        rewards.Show(lines);
        window.Stairs?.Show(
            [.. lines.Select(static line => line.Floor)],
            _chapter.BestFloorOn(chosen),
            _chapter.ClaimedThroughOn(chosen)
        );
    }

    void Forget()
    {
        _chapter = new FirstChallenge();
        _selectedRewardMultiplier = 1;
        sweep.Set(false, tell: false);
    }

    /// <summary>One step above the highest stake is the lowest one, and the other way round.</summary>
    void StepStake(int by)
    {
        const int Most = SpecialDungeonEntryMultiplier.MaxRewardMultiplier;
        _selectedRewardMultiplier = (_selectedRewardMultiplier - 1 + by + Most) % Most + 1;
        Refresh();
        stake.Slide(by);
    }

    /// <summary>Shows whether the reward can be had without playing.</summary>
    void ShowSweep(ModeBannerEntry entry)
    {
        bool canSweep = IsDungeon && ModeSweep.CanTake(entry.mode, GetSelectedDungeonLevel(entry.mode));
        sweepPlace.Object.IsOn = IsDungeon;
        sweep.Object.IsOn = GetEntryPhaseForMode(entry.mode) == SpecialDungeonEntryPhase.KeyEntry;
        sweepBox.Object.IsOn = canSweep;
        sweepText.Show(canSweep ? "modes.sweep_choice" : "modes.sweep_later");
        if (!canSweep)
            sweep.Set(false);
        sweep.isPressable = canSweep && !IsProcessingConfirm;
    }

    /// <summary>A missing membership is named first, since keys wouldn't help.</summary>
    string? BlockedBy(ModeBannerEntry entry, int keys)
    {
        if (!SpecialDungeonEntryMultiplier.IsMembershipSatisfied(GetSelectedRewardMultiplier()))
            return SpecialDungeonEntryMultiplier.HasBoostMembership()
                ? "UI_AdRemovalRequired"
                : "UI_ReqMembership_Info";
        return ModeEntryWish.ShortageFor(entry, keys);
    }

    void ShowChapters(ModeBannerEntry entry)
    {
        List<ChallengeEntry> all = ChallengeEntry.AllOpen();
        int at = all.IndexOf(_chapter);
        chapters.Object.IsOn = entry.mode == GameModeType.Classic && all.Count > 1;
        chapters.value.WriteBy(() =>
            ChallengeChapterTitleUi.Chapter(ChallengeChapterTitleUi.GetChapterNumber(_chapter.Id))
        );
        chapters.Offer(at > 0, at + 1 < all.Count, IsProcessingConfirm);
    }

    void StepChapter(int by)
    {
        List<ChallengeEntry> all = ChallengeEntry.AllOpen();
        // An answer of the server may have closed the chapter since the arrows were drawn.
        if (all.ElementAtOrDefault(all.IndexOf(_chapter) + by) is not { } next)
            return;
        _chapter = next;
        ForgetPickedLevel();
        InitializeDungeonLevelSelection(GameModeType.Classic);
        Refresh();
        EventModeTextChangeTween.Play(titleText, by);
        chapters.Slide(by);
        if (_chapter is LaterChallenge later)
            ReadProgress(later).Watch("reading how far the player came in a chapter");
    }

    async Task ReadProgress(LaterChallenge asked)
    {
        await ChallengeChapterProgressService.ReadAsync(asked.Chapter);
        // The player may look at another chapter by now, or be on his way into this one.
        if (!IsAlive || !IsOpen || _chapter != asked || IsProcessingConfirm)
            return;
        InitializeDungeonLevelSelection(GameModeType.Classic);
        Refresh();
    }

    /// <summary>
    /// Asks for the keys, since the highest stake is cheaper until today's free entry is used, perhaps on another
    /// device.
    /// </summary>
    void ReadKeys()
    {
        if (!IsDungeon)
            return;
        Read().Watch("reading the keys");

        async Task Read()
        {
            bool isTold = await UserCurrencyManager.Instance.RefreshKeysFromCloudAsync(showLoading: false);
            if (isTold && IsAlive && IsOpen)
                Refresh();
        }
    }

    static void Tell(string key) => PopupCanvasManager.Instance.ShowSystemMessage(key);
}
