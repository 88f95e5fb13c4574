using Engine;

/// <summary>
/// Fills the first page of the border's window: the season, the choice of the difficulty, and what a victory brings.
/// The second page is filled by <see cref="party"/> and <see cref="loadout"/>.
/// </summary>
public sealed class BorderBlockadePopupController : Component
{
    const float StepSeconds = 0.25f;

    public required BorderBlockadePopup popup;

    /// <summary>The first and the second page.</summary>
    public required Group enterPage,
        mainPage;

    public required FigureImage seasonEntryBossImage;
    public required Text seasonEntryBossName,
        seasonEntryDescription,
        remainTimeText,
        difficultyText,
        powerText,
        enterText,
        coinText,
        bestText,
        keyText;
    public required Image price;
    public required Picture payable,
        spent;
    public required Button previous,
        next,
        enter,
        rewardButton,
        rankingButton;
    public required Box news;
    public required Image[] skulls;

    /// <summary>The tint of skulls above the chosen difficulty.</summary>
    public required Color unlit;
    public required RaidPartyView party;
    public required RaidLoadoutView loadout;

    readonly RaidBoardScore _board = new();

    EndClock EndClock => field ??= new(remainTimeText, hasSign: true);

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public BorderBlockadeSeasonStatus? Season => Raid.CurrentSeason;
    public BorderBlockadeSeasonConfig? Config =>
        Raid.Registry.TryGet(Season?.clientConfigId, out BorderBlockadeSeasonConfig? config) ? config : null;
    public BorderBlockadeDifficulty Difficulty { get; private set; } = BorderBlockadeDifficulty.Easy;

    /// <summary>What the player has chosen on both pages.</summary>
    public RaidWish Wish => new(Season, party.Party.Members, Difficulty, loadout.practice.isSet);

    int MostDifficulty => Config?.MaxDifficulty ?? (int)BorderBlockadeDifficulty.Chaos;

    public static void OpenCalamityRewardPopup() => PopupCanvasManager.Instance.OpenBorderBlockadeRewardPopup();

    /// <summary>
    /// Opens the board of blessings if a fight was prepared and the player hasn't been asked for it yet.
    /// </summary>
    public static void TryOpenRaidBlessArrangeAfterDungeonEnter()
    {
        if (!Raid.TryConsumeRaidBlessArrangeAfterDungeonEnter(out BorderBlockadeSeasonConfig? config))
            return;
        Popups
            .Get<BlessingRaidPopup>()
            .Controller.Open(
                config,
                onConfirmed: static () => GameManager.Instance.TryApplyConfirmedBorderBlockadeRaidBlessBoard(),
                onCancelled: Raid.ClearPendingRaidBlessPlacements
            );
    }

    public static string GetDifficultyLabel(BorderBlockadeDifficulty difficulty) =>
        Game.Of<Texts>().Get($"UI_Difficulty_{difficulty}");

    /// <summary>Shows what is known now. The newest answer follows by itself.</summary>
    public void OpenEnterPopup()
    {
        if (!RaidStart.IsOpen(Difficulty))
            Difficulty = BorderBlockadeDifficulty.Easy;
        Show(enterPage, mainPage, animated: false);
        Raid.WarmupOverview();
        ReadNewKeys();
        BorderBlockadeEntryTelemetry.ReportEnterPopupViewed(Wish.EntryId);
        Refresh();
    }

    /// <returns>False if the first page is already shown.</returns>
    public bool ShowFirstStep()
    {
        if (!mainPage.Object.IsOn)
            return false;
        Show(enterPage, mainPage, animated: true);
        return true;
    }

    public void Refresh()
    {
        if (Season is not { } season)
            return;
        ShowSeason(season);
        ShowDifficulty();
        party.Show(season);
        loadout.Show(Config, Wish);
    }

    /// <summary>Closes this window and the choice of a hero that may be open over it.</summary>
    public void CloseSubPopups()
    {
        if (PopupCanvasManager.Instance.FindPopup<CharacterSelectPopupUI>() is { } heroes)
            heroes.CloseBorderBlockadeSelection();
        popup.Close();
    }

    protected override void Created()
    {
        previous.Clicked += () => ChangeDifficulty(-1);
        next.Clicked += () => ChangeDifficulty(1);
        enter.Clicked += OpenMainPopup;
        rewardButton.Clicked += OpenCalamityRewardPopup;
        rankingButton.Clicked += static () =>
            PopupCanvasManager.Instance.OpenRankingPopup(LeaderboardService.CategoryBorderBlockade);
        party.Changed += Refresh;
        loadout.practice.Changed += _ => Refresh();
        loadout.deploy.Clicked += Deploy;
    }

    protected override void Enabled()
    {
        Raid.OverviewChanged += OverviewChanged;
        UserCurrencyManager.Instance.OnDimensionKeyChanged += KeysChanged;
        Game.Own<ModeEntryFlow>().Changed += Refresh;
    }

    protected override void Update()
    {
        if (!EndClock.Look(Clock))
            return;
        CloseSubPopups();
        Raid.RefreshOverviewAfterBoundary();
    }

    protected override void Disabled()
    {
        Raid.OverviewChanged -= OverviewChanged;
        UserCurrencyManager.Instance.OnDimensionKeyChanged -= KeysChanged;
        Game.Own<ModeEntryFlow>().Changed -= Refresh;
        _board.Forget();
    }

    void OverviewChanged(BorderBlockadeGetActiveEventsResponse overview)
    {
        ReadNewKeys();
        if (overview.seasons.Count == 0)
            CloseSubPopups();
        else
            Refresh();
    }

    /// <summary>
    /// Reads the player's keys again if the server knows of more than the game does, as after the start of a new day.
    /// </summary>
    static void ReadNewKeys()
    {
        if (Raid.PeekCachedOverview(allowStale: true) is { } overview && overview.dimensionKey > RaidStart.Price.Owned)
            UserCurrencyManager.Instance.Keys.Read().Watch("reading the keys");
    }

    void KeysChanged(int count) => Refresh();

    void OpenMainPopup()
    {
        if (!RaidStart.IsOpen(Difficulty))
            return;
        Show(mainPage, enterPage, animated: true);
        BorderBlockadeEntryTelemetry.ReportMainPopupOpened(Wish.EntryId);
        Refresh();
    }

    void Deploy()
    {
        RaidStart.Begin(Wish, ShowLeap).Watch("going to the border");
        // If the season was over before this window opened, its clock doesn't close it.
        if (Raid.IsSeasonEntryClosed(Season))
            CloseSubPopups();
    }

    /// <summary>Difficulties that aren't open yet can be looked at, too.</summary>
    void ChangeDifficulty(int by)
    {
        var changed = (BorderBlockadeDifficulty)Math.Clamp((int)Difficulty + by, 1, MostDifficulty);
        if (changed == Difficulty)
            return;
        Difficulty = changed;
        Refresh();
        EventModeTextChangeTween.Play(difficultyText, by);
    }

    void ShowSeason(BorderBlockadeSeasonStatus season)
    {
        BorderBlockadeSeasonPresentation? look = Config?.presentation;
        if (seasonEntryBossImage.picture != look?.entryBossImage)
        {
            seasonEntryBossImage.picture = look?.entryBossImage;
            seasonEntryBossImage.Play("idle");
        }
        seasonEntryBossName.WriteBy(() => BorderBlockadeSeasonPresentation.ResolveText(look?.bossName));
        seasonEntryDescription.WriteBy(() => BorderBlockadeSeasonPresentation.ResolveText(look?.entryDescription));
        EndClock.Show(season.endsAtUtcMs);
        // In the window that opens over this one.
        news.Object.IsOn = RaidBonuses.AreWaiting(season);
        _board.Ask(season, Refresh);
        long? best = new[] { _board.Best, SaveLoadDataManager.Instance.Raids.HighestOf(season.eventId) }.Max();
        bestText.Value = best is { } score ? ResultNumbers.Grouped(score) : "-";
        price.picture = RaidStart.HasKeys ? payable : spent;
        KeysLeft.Show(keyText, GameModeType.BorderBlockade, RaidStart.HasKeys);
    }

    void ShowDifficulty()
    {
        bool isOpen = RaidStart.IsOpen(Difficulty);
        difficultyText.WriteBy(() => GetDifficultyLabel(Difficulty));
        powerText.Show(
            "raid.power",
            Config?.GetDifficulty(Difficulty) is { recommendedPower: > 0 and var power }
                ? ResultNumbers.Grouped(power)
                : "-"
        );
        coinText.Value = AnimatedCurrencyDisplay.FormatNumber(
            Game.Of<Content>().Get<RaidRules>(RaidRules.ResourceName).CoinsAt(Difficulty)
        );
        for (int i = 0; i < skulls.Length; i++)
        {
            skulls[i].Object.IsOn = i < MostDifficulty;
            skulls[i].tint = i < (int)Difficulty ? Color.White : unlit;
        }
        previous.Object.IsOn = (int)Difficulty > 1;
        next.Object.IsOn = (int)Difficulty < MostDifficulty;
        enter.isPressable = isOpen;
        enterText.WriteBy(() =>
            isOpen
                ? Game.Of<Texts>().Get("raid.enter")
                : Game.Of<Texts>().Format("raid.win_first", GetDifficultyLabel(Difficulty - 1))
        );
    }

    /// <summary>Shows how the first hero leaves, or all of them on the wall again.</summary>
    void ShowLeap(bool isLeaping)
    {
        popup.IsBusy = isLeaping;
        if (isLeaping)
            party.Leap();
        else
            party.Rest();
    }

    void Show(Group shown, Group hidden, bool animated)
    {
        shown.Object.IsOn = true;
        hidden.Object.IsOn = false;
        Game.Tweens.Kill(shown);
        shown.alpha = animated ? 0 : 1;
        if (animated)
            Game.Tweens.ValueTo(shown, () => shown.alpha, alpha => shown.alpha = alpha, 1, StepSeconds).InRealTime();
    }
}
