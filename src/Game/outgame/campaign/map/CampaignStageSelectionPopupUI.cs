using Audio.SFX;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>
/// The map on which the player chooses a stage of the campaign. It shows one stage with its boss, its stars and its
/// price, and arrows and a list lead to the others. Entering calls back with the choice. Then the map waits, locked,
/// until it is told whether the run was opened. This file answers the player, and the other one (View) shows what is
/// chosen.
/// </summary>
public sealed partial class CampaignStageSelectionPopupUI : PopupUI
{
    const float LongestStartSeconds = 20,
        ReadingSeconds = 0.8f;

    /// <summary>Left out, the game's own.</summary>
    public CampaignCatalogData? campaignCatalog;
    public required StageScene scene;
    public required StagePlate plate;
    public required RunStake stake;
    public required StageSweeping sweeping;
    public required Button chapterLeftButton,
        chapterRightButton,
        stageLeftButton,
        stageRightButton;
    public required Button listButton,
        rewardButton,
        enterButton,
        boostButton;
    public required StageListPanel list;

    /// <summary>Set as long as the map is open for an entry.</summary>
    Action<CampaignStageRoute, int>? _onConfirmEnter;

    /// <summary>A run was opened, so the camp's display stays hidden when the map closes.</summary>
    bool _confirmedEnter;

    /// <summary>
    /// Until when the map waits for a run that was requested; null when none is, or when it is known what came of it.
    /// </summary>
    double? _startingUntil;

    public bool IsCampaignOpen => IsOpen;
    public bool IsSweepToggleEnabled => sweeping.IsChosen;

    /// <summary>A run costs food, and whoever waits for the map may press once more while it comes.</summary>
    public override float SecondsUntilRead => ReadingSeconds;

    public StageChoice Choice { get; } = new();

    /// <summary>A run was requested, and there is still hope for an answer.</summary>
    bool IsStarting => _startingUntil is { } end && !Clock.IsRealOver(end);

    /// <summary>The server is working on a request, so the player can't change anything.</summary>
    bool IsPending => IsStarting || sweeping.IsUnderWay;

    public void SetCampaignCatalog(CampaignCatalogData catalog) => campaignCatalog = catalog;

    /// <summary>
    /// Fills the map under the camp's cover, so that it opens without a delay. Called once the player can choose
    /// stages.
    /// </summary>
    public void Prepare()
    {
        TryBegin();
        Refresh(way: 0);
        Object.Need<Box>().LayoutNow();
    }

    /// <summary>False when no chapter is open.</summary>
    /// <param name="onConfirmEnter">
    /// Called with the stage and the multiplier. The map stays until <see cref="CompleteEntryRequest"/>.
    /// </param>
    /// <param name="chapterId">Left out, the map opens where the player was last.</param>
    public bool OpenForCampaign(Action<CampaignStageRoute, int> onConfirmEnter, string? chapterId = null)
    {
        if (IsOpen)
            return true;
        if (!TryBegin())
        {
            Log.Warning("[CampaignStageSelectionPopupUI] no chapter of the campaign is open.");
            return false;
        }
        if (chapterId is not null)
            Choice.TrySelect(chapterId);
        OpenWith(() =>
        {
            stake.Reset();
            sweeping.Reset();
            _onConfirmEnter = onConfirmEnter;
            list.Hide();
            ShowWay();
            Refresh(way: 0);
        });
        StageEntryReports.TellOpened(Choice);
        return true;
    }

    /// <summary>
    /// Locks the map while a run is requested. Also called from outside: a player who had to eat first needn't press
    /// the button again.
    /// </summary>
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
        if (_startingUntil is null)
            return;
        _startingUntil = null;
        _confirmedEnter = success;
        if (success)
            Close();
        else
            Refresh();
    }

    public bool SelectDifficulty(CampaignDifficulty difficulty)
    {
        if (!Choice.TrySelect(difficulty))
            return false;
        Refresh(way: 0);
        return true;
    }

    /// <summary>Stays open while a run is requested, or it would begin after the player has left the map.</summary>
    public override void Close()
    {
        if (!IsStarting)
            base.Close();
    }

    /// <summary>Closes the list first, if it lies over the map.</summary>
    public override void GoBack()
    {
        if (!list.IsShown)
        {
            base.GoBack();
            return;
        }
        ToggleList();
        KeyCursor.Instance.Offer(enterButton);
    }

    protected override void Created()
    {
        base.Created();
        chapterLeftButton.Clicked += () => ChangeChapter(-1);
        chapterRightButton.Clicked += () => ChangeChapter(1);
        stageLeftButton.Clicked += () => ChangeStage(-1);
        stageRightButton.Clicked += () => ChangeStage(1);
        Explain(chapterRightButton, () => Choice.NeededToTurn);
        Explain(stageRightButton, () => Choice.NeededToStep);
        stake.less.Clicked += () => ChangeMultiplier(-1);
        stake.more.Clicked += () => ChangeMultiplier(1);
        listButton.Clicked += ToggleList;
        rewardButton.Clicked += static () => Popups.Open<CampaignStarRewardPopupUI>();
        enterButton.Clicked += ConfirmEnter;
        sweeping.sweepToggleButton.Clicked += ToggleSweepMode;
        sweeping.Changed += () =>
        {
            if (IsOpen)
                Refresh();
        };
        boostButton.Clicked += static () =>
        {
            Sfx.Play(SfxId.UI_PopupSmallOpen);
            PopupCanvasManager.Instance.OpenBoostPopup();
        };
        list.Chosen += (difficulty, stage) =>
        {
            if (!IsPending && Choice.TrySelect(difficulty, stage))
                Refresh(way: 0);
        };
        scene.Sinking += Sink;
        // Filled even if it is shown before any stage was chosen.
        if (Choice.Chapter is null)
            RefreshView();
    }

    protected override void Enabled()
    {
        base.Enabled();
        ClaimPendingOverlay.OnChanged += RefreshRedDot;
        Game.Own<CampaignAnswers>().Told += RefreshTold;
        scene.ShowHero();
        RefreshRedDot();
        // The player may have won stars or taken gifts on another device.
        CampaignProgressService.ReadAheadAsync().Watch("reading the campaign");
    }

    protected override void Disabled()
    {
        ClaimPendingOverlay.OnChanged -= RefreshRedDot;
        Game.Own<CampaignAnswers>().Told -= RefreshTold;
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        if (_startingUntil is null || IsStarting)
            return;
        // The time is over, and no answer about the run has come.
        _startingUntil = null;
        Refresh();
    }

    protected override void Dismissed()
    {
        bool isEntering = _confirmedEnter;
        _confirmedEnter = false;
        _onConfirmEnter = null;
        _startingUntil = null;
        list.Hide();
        if (!isEntering)
            PopupCanvasManager.ShowCampHud();
    }

    bool TryBegin()
    {
        if (campaignCatalog is { } given)
            Choice.Catalog = given;
        return Choice.Begin();
    }

    /// <param name="way">
    /// The side from which the chosen place slides in: -1 for the left, 1 for the right, 0 for at once. Left out, the
    /// same place stays.
    /// </param>
    void Refresh(int? way = null)
    {
        if (Choice.Chosen is { Setting: not null, Place: var place } && way is { } from)
            scene.Show(place, from);
        RefreshView();
        RefreshRedDot();
        list.Refresh(Choice);
        Choice.Remember();
    }

    /// <summary>Whether the chosen stage and the chosen stake are open to the player.</summary>
    bool IsUnlocked(CampaignProgressService.EntryState entry) =>
        Choice.Chosen.Setting is not null && entry.CanEnter && stake.IsUnlocked;

    void RefreshTold()
    {
        if (!IsPending)
            Refresh();
    }

    void ChangeChapter(int way)
    {
        if (!Choice.Turn(way))
            return;
        if (list.IsShown)
            list.Turn(Choice);
        Refresh(way);
    }

    void ChangeStage(int way)
    {
        if (Choice.Step(way))
            Refresh(way);
    }

    void ChangeMultiplier(int way)
    {
        if (!IsPending && stake.Raise(way))
            Refresh();
    }

    void ToggleList()
    {
        if (list.IsShown)
            list.Hide();
        else
            list.Open(Choice);
        ShowWay();
    }

    void ConfirmEnter()
    {
        CampaignStageRoute route = Choice.Chosen.Route;
        int multiplier = stake.Multiplier;
        string stage = new AnalyticsStageIdentity(route.chapterId, $"{route.difficulty}", route.stageIndex).StageKey;
        RtOp? entry = RetentionTelemetry.BeginAction(RtAction.CampaignEnter, stage);
        CampaignProgressService.EntryState state = CampaignProgressService.GetEntryState(route);
        if (IsPending)
            RetentionTelemetry.ReportLocalBlocked(entry, RtReason.Busy);
        else if (!IsUnlocked(state))
            StageEntryReports.TellLocked(entry, stage, route, state);
        else if (sweeping.IsChosen)
        {
            RetentionTelemetry.ReportAction(entry, RtActionPhase.Cancelled, "sweep", null, RtAuthority.ClientObserved);
            sweeping.Ask(Choice, multiplier, plate.Seeds, () => !IsPending);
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

    void ToggleSweepMode()
    {
        if (IsPending)
            return;
        sweeping.Toggle();
        Refresh();
    }
}
