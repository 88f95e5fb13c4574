using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using static EventModeData;

/// <summary>
/// The entry popup of a special mode: what to do there, which level it has, what that pays and what it costs. It opens
/// out of the window that was tapped, and <see cref="ModeEntryFlow"/> pays and starts the run. A mode with more to
/// choose has a derived popup, which <see cref="SpecialMode.EntryPopup"/> names.
/// </summary>
public class EventModeConfirmPopupUI : PopupUI
{
    /// <summary>The mode for <see cref="Open()"/>, which names none.</summary>
    public GameModeType mode = GameModeType.GoldenGhoul;

    public required TappedWindow window;
    public required Text titleText,
        descriptionText;

    public required Button confirmButton;
    public required Text confirmText,
        blockedText;

    public required SteppedValue level;

    /// <summary>The combat power that is enough for the level.</summary>
    public required Text powerText;

    public required ModeRewards rewards;

    /// <summary>Says how many times more the mode pays today. The rewards that are shown include that.</summary>
    public required Text boostText;

    /// <summary>The keys that the player has for this mode.</summary>
    public required Image keyCount;
    public required Text keyCountText;

    readonly LevelChoice _level = new();

    /// <summary>The label of the window that was tapped.</summary>
    Text? _title;

    /// <summary>The mode as it was chosen. Every way to open the popup sets it before anything is shown.</summary>
    protected ModeBannerEntry CurrentEntry { get; private set; } = new();

    protected int ChosenLevel => _level.Chosen;

    /// <summary>What is chosen now. Its price stands on the button, and exactly this is paid and played.</summary>
    protected virtual ModeEntryWish Wish => new(CurrentEntry, ChosenLevel);

    protected string KeyIcon => ExchangeGoods.Sign(KeyOf(CurrentEntry.costType));

    protected static ModeEntryFlow Flow => Game.Own<ModeEntryFlow>();
    protected static bool IsProcessingConfirm => Flow.IsUnderWay;

    /// <summary>Shows the picture and the name of the window that was tapped.</summary>
    public void ComeFrom(SceneObject tapped, Template view, Text title)
    {
        _title = title;
        window.ComeFrom(tapped, view);
    }

    public override void Open() => Open(mode);

    public virtual void Open(GameModeType mode) => Begin(ModeBannerEntry.Of(mode));

    /// <summary>For others to open the popup with an entry of their own, which may also cost satiety.</summary>
    public virtual void Open(ModeBannerEntry entry)
    {
        Begin(entry);
        RetentionTelemetry.ReportContent(
            RetentionTelemetry.MapModeToContent(entry.mode),
            RtContentPhase.Opened,
            $"{entry.mode}".ToLowerInvariant(),
            dedup: RtDedup.Visit
        );
    }

    protected override void Created()
    {
        base.Created();
        pausesTime = false;
        confirmButton.Authored += OnConfirmClicked;
        level.Stepped += StepLevel;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Flow.Changed += Refresh;
        Game.Own<ModeKeys>().Changed += Refresh;
        // With a new membership, the player needn't watch the advertisement.
        ShopManager.Instance.OnShopDataRefreshed += Refresh;
        SpecialDungeonRewardBoostService.Changed += Refresh;
        SpecialDungeonRewardBoostService.RefreshAsync(forceRefresh: false).Watch("asking what pays more");
        Refresh();
    }

    protected override void Disabled()
    {
        Flow.Changed -= Refresh;
        Game.Own<ModeKeys>().Changed -= Refresh;
        ShopManager.Instance.OnShopDataRefreshed -= Refresh;
        SpecialDungeonRewardBoostService.Changed -= Refresh;
        base.Disabled();
    }

    protected override void Shown() => window.Grow();

    /// <summary>Called each time the popup opens. What was chosen in it the last time doesn't count any more.</summary>
    protected virtual void EnsureRuntimeBindings() { }

    protected virtual string Title() => _title is { IsAlive: true } ? _title.Value : "";

    /// <summary>Says what to do in the mode.</summary>
    protected virtual string Description() => ModeBriefing.WhatToDo(CurrentEntry.mode);

    protected virtual int GetMaxSelectableDungeonLevelForMode(GameModeType mode) => GetUnlockedModeLevel(mode);

    /// <summary>0 for a mode that never gets harder.</summary>
    protected virtual int GetRecommendedPower(int dungeonLevel) =>
        PowerFor(SpecialMode.Of(CurrentEntry.mode)?.Levels, dungeonLevel);

    /// <summary>Shows everything anew.</summary>
    protected void Refresh()
    {
        ModeBannerEntry entry = CurrentEntry;
        // Whoever is on his way in still sees the level that he enters, whatever the server tells meanwhile.
        if (!IsProcessingConfirm)
            _level.Suggest(GetMaxSelectableDungeonLevelForMode(entry.mode));
        ShowLevel(entry.mode);
        RefreshRewardSlots();
        titleText.WriteBy(Title);
        descriptionText.WriteBy(Description);
        descriptionText.Object.IsOn = descriptionText.Value.Length > 0;
        keyCount.Object.IsOn = entry is { costType: not ResourceCostType.None, keyCost: > 0 };
        keyCountText.Value =
            $"{KeyIcon} {AnimatedCurrencyDisplay.FormatCompactNumber(GetKeyBalanceForCostType(entry.costType))}";
        boostText.Show("modes.boosted", BoostOf(entry));
        boostText.Object.IsOn = BoostOf(entry) > 1;
        OnWireAdditionalButtons();
        RefreshSpecialDungeonEntryButtons();
    }

    protected virtual void RefreshRewardSlots()
    {
        ModeBannerEntry entry = CurrentEntry;
        int times = Math.Min(ModeBoost.HighestMultiplier, BoostOf(entry) * Wish.Multiplier);
        rewards.Show([
            .. StageManager
                .Instance.GetEventModeClearRewards(entry.mode, ChosenLevel)
                .Select(reward => new ModeRewards.Line(reward.itemType, reward.amount * times)),
        ]);
    }

    /// <summary>Shows what can be chosen only in this popup.</summary>
    protected virtual void OnWireAdditionalButtons() { }

    /// <summary>Shows the price, or what keeps the player out.</summary>
    protected virtual void RefreshSpecialDungeonEntryButtons() => ShowConfirm(Wish.Price.Shortage);

    /// <param name="blocked">The text that says why the player can't enter; null when he can.</param>
    protected void ShowConfirm(string? blocked)
    {
        int keys = Wish.Price.Keys;
        string text =
            CurrentEntry.costType == ResourceCostType.None ? "modes.enter"
            : keys > 0 ? "modes.enter_for"
            : ShopManager.Ads is null ? "modes.enter_free"
            : "modes.enter_watch";
        confirmText.Show(text, KeyIcon, keys);
        confirmButton.isPressable = blocked is null && !IsProcessingConfirm;
        blockedText.Object.IsOn = blocked is not null;
        if (blocked is not null)
            blockedText.Show(blocked);
    }

    protected virtual void OnConfirmClicked() => Enter(Wish);

    protected void Enter(ModeEntryWish wish)
    {
        EnterAndClose().Watch("entering a special mode");

        async Task EnterAndClose()
        {
            bool hasBegun = await Flow.Enter(wish);
            if (hasBegun)
                Close();
        }
    }

    /// <summary>Called when the player looks at another mode or chapter, which has levels of its own.</summary>
    protected void ForgetPickedLevel() => _level.Restart(GetMaxSelectableDungeonLevelForMode(CurrentEntry.mode));

    protected static int PowerFor(EventModeLevelTableAsset? levels, int dungeonLevel) =>
        levels?.GetRow(dungeonLevel) is { } row
            ? StageManager.Instance.CampaignCatalog.PowerFor(row.enemyHpMultiplier, row.enemyAtkMultiplier)
            : 0;

    void Begin(ModeBannerEntry entry)
    {
        CurrentEntry = entry;
        EnsureRuntimeBindings();
        ForgetPickedLevel();
        // Otherwise Enabled does it.
        if (IsActive)
            Refresh();
        base.Open();
    }

    void ShowLevel(GameModeType mode)
    {
        bool canChoose = SpecialMode.Of(mode) is { OffersLevels: true };
        int power = GetRecommendedPower(ChosenLevel);
        level.Object.IsOn = canChoose || SupportsLevelData(mode);
        level.value.Show("modes.level", ChosenLevel);
        level.Offer(canChoose && _level.HasLower, canChoose && _level.HasHigher, IsProcessingConfirm);
        powerText.WriteBy(() => PowerLine(power));
        powerText.Object.IsOn = power > 0;
    }

    /// <summary>The combat power that the level takes, and the hero's own.</summary>
    static string PowerLine(int needed)
    {
        var power = new PowerCheck(needed);
        Texts texts = Game.Of<Texts>();
        string line = $"{texts.Get("UI_RecommendedCP")}{Texts.Colon}{power.Needed}";
        return power switch
        {
            { Own: null } => line,
            { IsTooWeak: true } => $"{line}\n{texts.Format("entry.power_weak", power.Own)}",
            _ => $"{line}\n{texts.Get("entry.power_own")}{Texts.Colon}{power.Own}",
        };
    }

    void StepLevel(int by)
    {
        _level.Step(by);
        Refresh();
        level.Slide(by);
    }

    static int BoostOf(ModeBannerEntry entry) => SpecialDungeonRewardBoostService.GetRewardMultiplier(entry.mode);
}
