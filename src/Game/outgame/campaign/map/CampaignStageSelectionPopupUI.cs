using System.Numerics;
using Audio.SFX;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;
using Entry = DungeonEntryUiDataProvider;

/// <summary>
/// The map behind the gate: one place of the campaign with its boss, its stars and its price, and the way to all
/// others.
/// </summary>
public sealed class CampaignStageSelectionPopupUI : PopupUI
{
    const float HudFadeSeconds = 0.2f,
        LongestStartSeconds = 20;
    const int Goals = 3;

    static readonly IReadOnlyList<int> _multipliers = [1, 2, 4];

    /// <summary>Left out, the game's own.</summary>
    public CampaignCatalogData? campaignCatalog;
    public required StageScene scene;
    public required Text chapterTitleText,
        chapterProgressText,
        stageNameText,
        stageSubtitleText,
        recommendedPowerText;
    public required Text rewardMultiplierText,
        entryCostText,
        requireX2Text,
        requireX4Text,
        seedsText,
        gemsText,
        listWord;
    public required Button chapterLeftButton,
        chapterRightButton,
        stageLeftButton,
        stageRightButton,
        multiplierLeftButton,
        multiplierRightButton;
    public required Button listButton,
        autoClearButton,
        rewardButton,
        enterButton,
        boostButton,
        sweepToggleButton;
    public required Image listIcon,
        sweepToggleImage;
    public required Picture toList,
        toMap,
        sweepOn,
        sweepOff;
    public required Box autoClear,
        sweepToggle,
        multiplierLockCover,
        starRewardRedDot,
        gemsTaken,
        panel;
    public required Group goals,
        best;
    public required StageGoal goal1,
        goal2,
        goal3;
    public required StageListPanel list;
    public required Color lockedPrice;

    /// <summary>Says that an old stage pays half, in place of the best floor.</summary>
    public required Color alert;

    /// <summary>Of the panel: with stars, without, and without but with a word about old stages.</summary>
    public Vector3 panelHeights = new(512, 230, 280);

    readonly StageChoice _choice = new();
    Action<CampaignStageRoute, int>? _onConfirmEnter;
    int _multiplierSelectedIndex,
        _seeds;
    bool _sweepToggleEnabled,
        _confirmedEnter,
        _isSweeping,
        _autoClearRequestPending;
    double _startingUntil = double.NegativeInfinity;

    public bool IsCampaignOpen => IsOpen;
    public bool IsSweepToggleEnabled => _sweepToggleEnabled;

    /// <summary>What is shown.</summary>
    public StageChoice Choice => _choice;

    int Multiplier => _multipliers[_multiplierSelectedIndex];

    /// <summary>The gate opens the run, and hasn't said yet what came of it.</summary>
    bool IsStarting => !Clock.IsRealOver(_startingUntil);
    bool IsPending => IsStarting || _isSweeping;

    public void SetCampaignCatalog(CampaignCatalogData? catalog)
    {
        if (catalog is not null)
            campaignCatalog = _choice.Catalog = catalog;
    }

    /// <summary>Filled and laid out under the camp's cover, it opens at once.</summary>
    public void Prepare()
    {
        _choice.Catalog ??= campaignCatalog ?? CampaignCatalogData.LoadDefault();
        if (IsOpen || !_choice.Begin())
            return;
        Refresh(way: 0);
        Object.Get<Box>()?.LayoutNow();
    }

    /// <summary>False when no chapter is open.</summary>
    /// <param name="onConfirmEnter">
    /// Called with the stage and the multiplier. The map stays until <see cref="CompleteEntryRequest"/>.
    /// </param>
    public bool OpenForCampaign(Action<CampaignStageRoute, int> onConfirmEnter)
    {
        if (IsOpen)
            return true;
        _choice.Catalog ??= campaignCatalog ?? CampaignCatalogData.LoadDefault();
        (_onConfirmEnter, _multiplierSelectedIndex, _confirmedEnter, _isSweeping, _sweepToggleEnabled, _startingUntil) =
            (onConfirmEnter, 0, false, false, false, double.NegativeInfinity);
        if (!_choice.Begin())
        {
            Log.Warning("[CampaignStageSelectionPopupUI] 열 수 있는 일반 챕터 또는 CampaignCatalog를 찾지 못했습니다.");
            _onConfirmEnter = null;
            return false;
        }
        InitializeIfNeeded();
        list.Hide();
        ShowWay();
        Refresh(way: 0);
        Open();
        if (!IsOpen)
        {
            // Something else has opened meanwhile.
            _onConfirmEnter = null;
            return false;
        }
        RetentionTelemetry.ReportContent(
            RtContent.Campaign,
            RtContentPhase.Opened,
            _choice.Chapter?.chapterId,
            dedup: RtDedup.Visit
        );
        return true;
    }

    /// <summary>Also for somebody who had to eat first, and goes without another press.</summary>
    public void BeginEntryRequest()
    {
        if (!IsOpen || IsStarting)
            return;
        _startingUntil = Clock.RealTime + LongestStartSeconds;
        Refresh();
    }

    /// <param name="success">Whether the run was opened. If not, the player may choose again.</param>
    public void CompleteEntryRequest(bool success)
    {
        if (double.IsNegativeInfinity(_startingUntil))
            return;
        (_startingUntil, _confirmedEnter) = (double.NegativeInfinity, success);
        if (success)
            Close();
        else
            Refresh();
    }

    public bool SelectDifficulty(CampaignDifficulty difficulty)
    {
        if (!_choice.TrySelect(difficulty))
            return false;
        Refresh(way: 0);
        return true;
    }

    /// <summary>A run that begins would begin behind the player's back.</summary>
    public override void Close()
    {
        if (!IsStarting)
            base.Close();
    }

    protected override void Created()
    {
        base.Created();
        chapterLeftButton.Clicked += () => ChangeChapter(-1);
        chapterRightButton.Clicked += () => ChangeChapter(1);
        stageLeftButton.Clicked += () => ChangeStage(-1);
        stageRightButton.Clicked += () => ChangeStage(1);
        multiplierLeftButton.Clicked += () => ChangeMultiplier(-1);
        multiplierRightButton.Clicked += () => ChangeMultiplier(1);
        listButton.Clicked += ToggleList;
        autoClearButton.Clicked += OpenAllClearPopup;
        rewardButton.Clicked += static () => Popups.Open<CampaignStarRewardPopupUI>();
        enterButton.Clicked += ConfirmEnter;
        sweepToggleButton.Clicked += ToggleSweepMode;
        boostButton.Clicked += static () =>
        {
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            PopupCanvasManager.Instance.OpenBoostPopup();
        };
        list.Chosen += (difficulty, stage) =>
        {
            if (!IsPending && _choice.TrySelect(difficulty, stage))
                Refresh(way: 0);
        };
        scene.Sinking += Sink;
        // Opened without a stage, it still says something.
        if (_choice.Chapter is null)
            RefreshView();
    }

    protected override void Enabled()
    {
        base.Enabled();
        ClaimPendingOverlay.OnChanged += RefreshRedDot;
        Game.Own<CampaignAnswers>().Told += RefreshTold;
        scene.ShowHero();
        RefreshRedDot();
        // Another device may have won stars or taken their gifts meanwhile.
        CampaignProgressService.ReadAheadAsync().Watch("reading the campaign");
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= RefreshRedDot;
        Game.Own<CampaignAnswers>().Told -= RefreshTold;
        // Whoever closes all popups at once says nothing to each.
        if (_onConfirmEnter is not null)
            Leave();
        _startingUntil = double.NegativeInfinity;
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        if (double.IsNegativeInfinity(_startingUntil) || IsStarting)
            return;
        // Nobody has said what came of the run.
        _startingUntil = double.NegativeInfinity;
        Refresh();
    }

    protected override void OnClose()
    {
        Leave();
        base.OnClose();
    }

    void Leave()
    {
        bool isEntering = _confirmedEnter;
        (_confirmedEnter, _onConfirmEnter) = (false, null);
        list.Hide();
        if (!isEntering && GameManager.Instance.CurrentState == GameManager.GameState.Camp)
            FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(1, HudFadeSeconds);
    }

    // What is seen.

    /// <param name="way">Where another place comes from; left out, the place stays.</param>
    void Refresh(int? way = null)
    {
        if (_choice.Setting is { } setting && way is { } from)
            scene.Show(setting.stageType, from);
        RefreshView();
        RefreshRedDot();
        list.ShowCursor(_choice);
        _choice.Remember();
    }

    void RefreshView()
    {
        CampaignStageRoute route = _choice.Route;
        StageSetting? setting = _choice.Setting;
        CampaignProgressService.EntryState entry = CampaignProgressService.GetEntryState(route);
        bool isHard = _choice.Difficulty == CampaignDifficulty.Hard,
            isCleared = CampaignProgressService.IsStageCleared(route),
            isOld = entry.RewardScale < 1;
        sweepToggle.Object.IsOn = setting is not null && isCleared;
        _sweepToggleEnabled &= sweepToggle.Object.IsOn;
        RefreshSweepToggleVisual();
        chapterTitleText.WriteBy(() =>
            $"<color=#c9c0e0>{Game.Of<Texts>().Format("UI_Sweep_Chapter_Format", _choice.ChapterIndex + 1)}"
            + $"</color>\n{StageWords.Chapter(_choice.Chapter)}"
        );
        int stages = _choice.Chapter?.GetStageCount(CampaignDifficulty.Normal) ?? 0;
        int stars = Enumerable
            .Range(0, stages)
            .Select(stage => _choice.RouteOf(CampaignDifficulty.Normal, stage))
            .Sum(CampaignProgressService.GetMaxStars);
        chapterProgressText.Value = $"{stars}/{Goals * stages}";
        scene.ShowHell(isHard);
        stageNameText.WriteBy(() => StageWords.Title(_choice, _choice.Difficulty, _choice.Stage));
        stageSubtitleText.WriteBy(() => isOld ? Entry.GetLocalizedPastStageReward50Line() : StageWords.Best(_choice));
        stageSubtitleText.color = isOld ? alert : null;
        int needed = _choice.PowerOf(_choice.Difficulty, _choice.Stage);
        string power = CombatPowerDisplayFormat.Format(needed);
        // Whoever is too weak may try, and knows it.
        if (CombatPowerSnapshots.TryRoundActiveCombatPower(out int own) && own < needed)
            recommendedPowerText.Show(
                "stage.power_own",
                $"<weak>{CombatPowerDisplayFormat.Format(own)}</weak>/{power}"
            );
        else
            recommendedPowerText.Show("stage.power", power);
        ShowStake(entry, setting);
        stageLeftButton.isPressable = !IsPending && _choice.CanStep(-1);
        stageRightButton.isPressable = !IsPending && _choice.CanStep(1);
        DungeonEnterPopupUI.ShowArrow(chapterLeftButton, !IsPending && _choice.CanTurn(-1));
        DungeonEnterPopupUI.ShowArrow(chapterRightButton, !IsPending && _choice.CanTurn(1));
        closeButton?.isPressable = !IsStarting;
        boostButton.Object.IsOn = SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone;
        autoClear.Object.IsOn =
            !isHard && !_autoClearRequestPending && CampaignAllClear.Candidates(_choice, out _).Count > 0;
        goals.Object.IsOn = !isHard;
        if (!isHard)
            ShowGoals(route);
        ShowPay(route, setting, entry.RewardScale, isCleared);
        Sink();
    }

    void ShowGoals(CampaignStageRoute route)
    {
        int won = CampaignProgressService.GetCompletedObjectiveMask(route),
            row = 0;
        IReadOnlyList<CampaignStageObjectiveDefinition> asked = CampaignProgressService.GetObjectiveDefinitions(
            _choice.Chapter,
            route.difficulty,
            route.stageIndex
        );
        foreach (StageGoal goal in new[] { goal1, goal2, goal3 })
        {
            goal.Show(StageWords.Goal(asked, row), (won & 1 << row) != 0);
            row++;
        }
    }

    /// <summary>What a whole run brings, and the gift for the first one.</summary>
    void ShowPay(CampaignStageRoute route, StageSetting? setting, float scale, bool isCleared)
    {
        _seeds =
            setting is not null && CampaignProgressService.TryGetStarSeedRewardOrder(route, out int order)
                ? StarSeedReward.Amount(order, setting.totalFloors, Multiplier, scale)
                : 0;
        seedsText.Value = _seeds.ToString("N0", Texts.Writing);
        gemsText.Value = (setting?.firstClearRewards.Sum(static reward => reward.amount) ?? 0).ToString(
            "N0",
            Texts.Writing
        );
        (gemsText.Object.IsOn, gemsTaken.Object.IsOn) = (!isCleared, isCleared);
    }

    void ShowStake(CampaignProgressService.EntryState entry, StageSetting? setting)
    {
        int multiplier = Multiplier;
        bool isLocked = !Entry.IsUnlocked(multiplier),
            mayEnter = setting is not null && entry.CanEnter && !isLocked && !IsPending;
        rewardMultiplierText.Value = $"x{multiplier}";
        entryCostText.Show(_sweepToggleEnabled ? "stage.sweep_for" : "entry.enter", Entry.GetSatietyCost(multiplier));
        (enterButton.isPressable, entryCostText.color) = (mayEnter, mayEnter ? null : lockedPrice);
        (multiplierLeftButton.Object.IsOn, multiplierRightButton.Object.IsOn) = (
            _multiplierSelectedIndex > 0,
            _multiplierSelectedIndex < _multipliers.Count - 1
        );
        (multiplierLockCover.Object.IsOn, requireX2Text.Object.IsOn, requireX4Text.Object.IsOn) = (
            isLocked,
            isLocked && multiplier == 2,
            isLocked && multiplier == 4
        );
        requireX2Text.WriteBy(static () => Entry.GetLocalizedReqStageClearLine(3));
        requireX4Text.WriteBy(Entry.GetLocalizedReqMembershipLine);
    }

    /// <summary>Hard stages have nothing to say of stars, so the panel is lower and the boss larger.</summary>
    void Sink()
    {
        bool hasWord = _choice.Difficulty == CampaignDifficulty.Hard && stageSubtitleText.color is not null;
        panel.size.Y = float.Lerp(panelHeights.X, hasWord ? panelHeights.Z : panelHeights.Y, scene.Sunk);
        // While the panel is low, words of a normal stage would lie on the pay.
        goals.alpha = Math.Max(0, 1 - 4 * scene.Sunk);
        best.alpha = _choice.Difficulty == CampaignDifficulty.Hard ? 1 : goals.alpha;
        foreach (Button arrow in new[] { stageLeftButton, stageRightButton })
            arrow.Object.Get<Box>()?.Shift = new(0, -scene.sinking * scene.Sunk);
    }

    void RefreshTold()
    {
        if (!IsPending)
            Refresh();
    }

    void RefreshRedDot() =>
        starRewardRedDot.Object.IsOn = CampaignStarRewardPopupUI.HasClaimableReward(_choice.Catalog);

    // Where to.

    void ChangeChapter(int way)
    {
        if (IsPending || !_choice.Turn(way))
            return;
        if (list.IsShown)
            list.Show(_choice);
        Refresh(way);
    }

    void ChangeStage(int way)
    {
        if (!IsPending && _choice.Step(way))
            Refresh(way);
    }

    void ChangeMultiplier(int way)
    {
        int next = Math.Clamp(_multiplierSelectedIndex + way, 0, _multipliers.Count - 1);
        if (IsPending || next == _multiplierSelectedIndex)
            return;
        _multiplierSelectedIndex = next;
        Refresh();
    }

    void ToggleList()
    {
        if (list.IsShown)
            list.Hide();
        else
            list.Show(_choice);
        ShowWay();
    }

    /// <summary>The button says where it leads.</summary>
    void ShowWay()
    {
        scene.Dim(list.IsShown);
        listIcon.picture = list.IsShown ? toMap : toList;
        listWord.Show(list.IsShown ? "stage.map" : "stage.list");
    }

    void ConfirmEnter()
    {
        CampaignStageRoute route = _choice.Route;
        int multiplier = Multiplier;
        string stage = new AnalyticsStageIdentity(route.chapterId, $"{route.difficulty}", route.stageIndex).StageKey;
        RtOp? entry = RetentionTelemetry.BeginAction(RtAction.CampaignEnter, stage);
        CampaignProgressService.EntryState state = CampaignProgressService.GetEntryState(route);
        if (IsPending)
            RetentionTelemetry.ReportLocalBlocked(entry, RtReason.Busy);
        else if (!state.CanEnter || _choice.Setting is null || !Entry.IsUnlocked(multiplier))
        {
            RetentionTelemetry.ReportLocalBlocked(entry, RtReason.Locked, restriction: "locked");
            RetentionTelemetry.ReportContent(
                RtContent.Campaign,
                RtContentPhase.EntryAttempted,
                stage,
                state.CanEnter ? "unknown"
                    : route.stageIndex > state.HighestClearedStageIndex + 1 ? "stage_required"
                    : "previous_stage",
                state.HighestClearedStageIndex + 1,
                route.stageIndex
            );
        }
        else if (_sweepToggleEnabled)
        {
            RetentionTelemetry.ReportAction(entry, RtActionPhase.Cancelled, "sweep", null, RtAuthority.ClientObserved);
            StageSweep.Ask(_choice.Catalog, route, multiplier, _seeds, () => !IsPending, ShowSweeping);
        }
        else if (_onConfirmEnter is not { } enter)
            RetentionTelemetry.ReportLocalBlocked(entry, RtReason.NotReady);
        else
        {
            BeginEntryRequest();
            RetentionTelemetry.SetPendingEntryOp(entry);
            enter(route, multiplier);
        }
    }

    // Without a fight.

    void ToggleSweepMode()
    {
        if (IsPending)
            return;
        _sweepToggleEnabled = !_sweepToggleEnabled;
        Refresh();
    }

    void RefreshSweepToggleVisual() => sweepToggleImage.picture = _sweepToggleEnabled ? sweepOn : sweepOff;

    /// <summary>It may end after the map has closed.</summary>
    void ShowSweeping(bool isUnderWay)
    {
        _isSweeping = isUnderWay;
        if (IsOpen)
            Refresh();
    }

    void OpenAllClearPopup()
    {
        if (_autoClearRequestPending || CampaignAllClear.Candidates(_choice, out _).Count == 0)
            return;
        Popups
            .Get<AllClearPopup>()
            .Open(() => CampaignAllClear.Take(_choice, ShowClearing).Watch("winning stars without a fight"), null);
    }

    void ShowClearing(bool isUnderWay)
    {
        _autoClearRequestPending = isUnderWay;
        if (!IsOpen)
            return;
        if (!isUnderWay && list.IsShown)
            list.Show(_choice);
        Refresh();
    }
}
