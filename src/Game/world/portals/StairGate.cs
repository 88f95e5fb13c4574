using System.Collections;
using Audio.SFX;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The gate of the camp, and of no other place. Whoever touches it reads what waits behind it, pays and walks through;
/// the run begins there.
/// </summary>
public sealed class StairGate : Portal
{
    const float HudFadeSeconds = 0.2f,
        LongestReadSeconds = 8,
        LongestStartSeconds = 8,
        PauseBetweenReadsSeconds = 20;

    bool _isNamed;
    Task? _reading;
    double _nextRead;

    static bool IsCamp => GameManager.Instance.CurrentState == GameManager.GameState.Camp;
    static bool IsProgressKnown =>
        CampaignProgressService.CanOpenStageSelection() && !CampaignProgressService.NeedsLegacyHnscSynchronization();

    public override void Interact(Player player)
    {
        if (!IsCamp || IsProcessingEnter || UIManager.Instance.CurrentOpenPopup is not null)
            return;
        if (!SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted)
        {
            // First things first: the fire is still cold.
            TutorialManager.Instance.ShowMilestone(TutorialMilestoneType.InteractBonfire);
            Run(Remarks.Co_Say("lesson.camp", player.Object));
            return;
        }
        if (InAppReviewService.ShouldPromptAfterCampTutorialComplete())
            Run(Co_AskAndChoose(InAppReviewService.CoRequestReviewThenContinue(null), player));
        else if (InAppReviewService.ShouldPromptBeforeNormalRunEntryForTutorialSkip())
            Run(Co_AskAndChoose(InAppReviewService.CoRequestReviewBeforeNormalRunEntryThenContinue(null), player));
        else
            Run(Co_Choose(player));
    }

    /// <summary>The stages of the first chapter, without the map.</summary>
    public void OpenEntry(Player player)
    {
        if (!PopupCanvasManager.Instance.OpenDungeonEnterPopup(multiplier => EnterListed(player, multiplier)))
            ShowHud();
    }

    /// <summary>
    /// When the way in was refused after all, the gate shuts, and the player can choose and pay once more.
    /// </summary>
    public override void OnCharacterEnter(Character character)
    {
        base.OnCharacterEnter(character);
        if (character is not Player || !IsCamp || GameManager.Instance.onTransition)
            return;
        SetGateState(false, immediate: false);
        ShowHud();
    }

    /// <summary>The screen is made together with the camp, so that it opens at once.</summary>
    protected override void Started()
    {
        base.Started();
        if (!IsCamp)
            return;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        if (CampaignProgressService.IsStageSelectionUnlocked())
            popups.GetPopup<CampaignStageSelectionPopupUI>().Prepare();
        else
            popups.GetPopup<DungeonEnterPopupUI>();
    }

    /// <summary>A hero beside the gate reads where it leads.</summary>
    protected override void Update()
    {
        if (!IsCamp || FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        ReadAhead();
        GameManager game = GameManager.Instance;
        bool isNear =
            !IsProcessingEnter
            && !IsOpen
            && game.ActivePlayer is { ThisGrid: { } at }
            && !game.InGamePlayPauseCheck()
            && GridRepository.Instance.GetManhattanDistance(at, ThisGrid) is 0 or 1;
        if (isNear == _isNamed)
            return;
        _isNamed = isNear;
        if (isNear)
            hud.ShowDungeonStagePanel();
        else
            hud.HideDungeonStagePanel();
    }

    protected override void Disabled()
    {
        _isNamed = false;
        base.Disabled();
    }

    static void ShowHud() => FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(1, HudFadeSeconds);

    // Choosing where to go.

    /// <summary>Whatever comes of the question, the gate opens after it.</summary>
    IEnumerator Co_AskAndChoose(IEnumerator review, Player player)
    {
        GameManager game = GameManager.Instance;
        IsProcessingEnter = true;
        game.StopPlay(this);
        try
        {
            yield return review;
        }
        finally
        {
            IsProcessingEnter = false;
            game.ResumePlay(this);
        }
        yield return Co_Choose(player);
    }

    /// <summary>Until the tenth stage is cleared, the next one is shown, and from then on the map.</summary>
    IEnumerator Co_Choose(Player player)
    {
        GameManager game = GameManager.Instance;
        if (!SaveLoadDataManager.Instance.IsCampTutorialDone)
        {
            // The first way out asks nothing.
            TutorialManager.Instance.CompleteCampTutorial();
            EnterListed(player, 1);
            yield break;
        }
        IsProcessingEnter = true;
        game.StopPlay(this);
        try
        {
            if (!IsProgressKnown)
            {
                Task read = _reading is { IsCompleted: false } underWay
                    ? underWay
                    : CampaignProgressService.RefreshAsync();
                _reading = read;
                yield return Wait.Ended(read, LongestReadSeconds);
                if (!read.IsCompleted)
                    Log.Warning("[Portal] Campaign progress read timed out; falling back to legacy entry popup.");
                // The buttons of the camp can be pressed meanwhile, and whoever has done so wants something else.
                if (UIManager.Instance.CurrentOpenPopup is not null || game.onTransition)
                    yield break;
            }
        }
        finally
        {
            IsProcessingEnter = false;
            game.ResumePlay(this);
        }
        if (
            !CampaignProgressService.CanOpenStageSelection()
            || !CampaignProgressService.IsStageSelectionUnlocked()
            || !PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup(
                (route, multiplier) => EnterCampaign(player, route, multiplier)
            )
        )
            OpenEntry(player);
    }

    /// <summary>
    /// Asks the server now and then how far the player has come, so that he needn't wait for it at the gate.
    /// </summary>
    void ReadAhead()
    {
        if (!Clock.IsRealOver(_nextRead))
            return;
        _nextRead = Clock.RealTime + PauseBetweenReadsSeconds;
        if (
            _reading is { IsCompleted: false }
            || AuthRuntimeContext.Uid.Length == 0
            || IsProgressKnown && !CampaignProgressService.IsReadOwed && StageBossKillService.HasAuthoritativeCounts
        )
            return;
        _reading = CampaignProgressService.ReadAheadAsync();
    }

    // Paying and going in.

    /// <summary>On the stage that the save names, or on the next one.</summary>
    void EnterListed(Player player, int multiplier)
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        SaveLoadDataManager.Instance.Identity.PrepareListed(StageManager.Instance.NormalStages.Start, multiplier);
        Pay(player, multiplier, game.RunEntry.Scale, () => EnterListed(player, multiplier));
    }

    void EnterCampaign(Player player, CampaignStageRoute route, int multiplier)
    {
        if (!GameManager.Instance.onTransition && route.IsValid)
            Run(Co_Start(player, route, multiplier));
        else
            PopupCanvasManager.Instance.CompleteCampaignStageEntryRequest(false);
    }

    /// <summary>
    /// The server opens the run. Without an answer it begins all the same: it is one run, whoever tells the server of
    /// it.
    /// </summary>
    IEnumerator Co_Start(Player player, CampaignStageRoute route, int multiplier)
    {
        GameManager game = GameManager.Instance;
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        int price = DungeonEntryUiDataProvider.GetSatietyCost(multiplier);
        var told = new CampaignEntryEvents(route, price);
        if (UserCurrencyManager.Instance.IsKnownSatietyShortage(price))
        {
            told.TellHunger();
            popups.CompleteCampaignStageEntryRequest(false);
            popups.OpenSatietyChargePopup(() => EnterCampaign(player, route, multiplier), price);
            yield break;
        }
        popups.BeginCampaignStageEntryRequest();
        float scale = CampaignProgressService.GetEntryState(route).RewardScale;
        IsProcessingEnter = true;
        game.StopPlay(this);
        using var patience = new CancellationTokenSource();
        told.BeginWait();
        Task<CampaignStartRunResponse> start = CampaignProgressService.StartRunAsync(route, multiplier, patience.Token);
        try
        {
            yield return Wait.Ended(start, LongestStartSeconds);
        }
        finally
        {
            // An answer that comes now would begin the run anew in the midst of it.
            patience.Cancel();
            IsProcessingEnter = false;
            game.ResumePlay(this);
        }
        CampaignStartRunResponse? answer = start.IsCompletedSuccessfully ? start.Result : null;
        bool isAway = answer is null && IsNobodyThere(start.Exception?.InnerException);
        told.EndWait(answer, isAway);
        popups.CompleteCampaignStageEntryRequest(isAway || answer is { ok: true });
        if (isAway)
            Pay(player, multiplier, scale, () => EnterCampaign(player, route, multiplier));
        else if (answer is { ok: true })
        {
            game.RunEntry.MarkPaid(multiplier);
            Open(player);
        }
        else
            TellRefusal(answer?.error, () => EnterCampaign(player, route, multiplier), price);
    }

    static void TellRefusal(string? error, Action again, int price)
    {
        PopupCanvasManager popups = PopupCanvasManager.Instance;
        ShowHud();
        if (error == "ERR_NOT_ENOUGH_SATIETY")
            popups.OpenSatietyChargePopup(again, price);
        else
            popups.ShowSystemMessage("run.entry_refused", SystemMessages.ShortSeconds);
    }

    /// <summary>The server couldn't be asked, or has failed. A refusal would be an answer.</summary>
    static bool IsNobodyThere(Exception? problem) =>
        problem is null or BackendCallException or BackendApiException { IsForGood: false };

    /// <param name="again">For somebody who was too hungry, once he has eaten.</param>
    void Pay(Player player, int multiplier, float scale, Action again)
    {
        if (GameManager.Instance.RunEntry.TryPay(multiplier, scale, "camp_dungeon_entry"))
        {
            Open(player);
            return;
        }
        ShowHud();
        RunEntry.TellRefusal(again, DungeonEntryUiDataProvider.GetSatietyCost(multiplier));
    }

    void Open(Player player)
    {
        Sfx.PlayAt(SfxId.World_Gate_Open, Object.Position);
        Run(Co_WalkIn(player));
    }

    IEnumerator Co_WalkIn(Player player)
    {
        GameManager game = GameManager.Instance;
        IsProcessingEnter = true;
        game.StopPlay(this);
        FixedCanvasManager.InstanceOrNone?.HideDungeonStagePanelImmediate();
        FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(0, HudFadeSeconds);
        try
        {
            SetGateState(true, immediate: false);
            yield return Wait.Seconds(portalUnlockDelay);
            // The gate's own delay is in real time and may end a step later.
            while (!IsPassable)
                yield return null;
        }
        finally
        {
            IsProcessingEnter = false;
            game.ResumePlay(this);
        }
        // Whoever can't take the step just now is let in all the same.
        if (ThisGrid is not { } cell || !player.IsAlive || !player.PerformMoveAction(cell))
            OnCharacterEnter(player);
    }
}
