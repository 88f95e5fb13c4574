using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// The gate of the camp, through which a run begins. When the hero touches it, the player chooses where to go and pays
/// (<see cref="GatePayment"/>); then the gate opens and the hero walks through.
/// </summary>
public sealed class StairGate : Portal
{
    const float HudFadeSeconds = 0.2f,
        LongestReadSeconds = 8;

    /// <summary>The panel that says where the gate leads is shown.</summary>
    bool _isNamed;

    GatePayment Payment => field ??= new(this);
    ProgressReading Reading => field ??= new(this);

    static bool IsCamp => GameManager.Instance.CurrentState == GameManager.GameState.Camp;

    public override void Interact(Player player)
    {
        if (!IsCamp || IsProcessingEnter || UIManager.Instance.CurrentOpenPopup is not null)
            return;
        if (!SaveLoadDataManager.Instance.IsCampBonfireInteractCompleted)
        {
            // The fire of the camp has to be lit first.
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

    /// <summary>
    /// Offers the next stage of the first chapter, to a player who has no map yet or whose map can't be opened.
    /// </summary>
    public void OpenEntry(Player player)
    {
        if (!PopupCanvasManager.Instance.OpenDungeonEnterPopup(multiplier => Payment.EnterListed(player, multiplier)))
            ShowHud();
    }

    /// <summary>Opens the map at that chapter, wherever in the camp the hero stands.</summary>
    public void ShowChapter(Player player, string chapterId)
    {
        if (IsCamp && !IsProcessingEnter && UIManager.Instance.CurrentOpenPopup is null)
            Run(Co_Choose(player, chapterId));
    }

    /// <summary>
    /// If the run doesn't begin after all, the gate shuts again, and the player can make another choice.
    /// </summary>
    public override void OnCharacterEnter(Character character)
    {
        base.OnCharacterEnter(character);
        if (character is not Player || !IsCamp || GameManager.Instance.onTransition)
            return;
        SetGateState(false, immediate: false);
        ShowHud();
    }

    /// <summary>Builds the screen of stages together with the camp, so that it opens without a delay later.</summary>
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
        Reading.ReadAhead();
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

    internal static void ShowHud() => FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(1, HudFadeSeconds);

    /// <summary>Asks the player to review the game. Whatever he answers, he chooses a stage after it.</summary>
    IEnumerator Co_AskAndChoose(IEnumerator review, Player player)
    {
        using (HoldHero())
            yield return review;
        yield return Co_Choose(player);
    }

    /// <summary>Until the tenth stage is cleared, the next one is shown, and from then on the map.</summary>
    /// <param name="chapterId">Where the map opens; left out, where the player was last.</param>
    IEnumerator Co_Choose(Player player, string? chapterId = null)
    {
        GameManager game = GameManager.Instance;
        if (!SaveLoadDataManager.Instance.IsCampTutorialDone)
        {
            // The first way out asks nothing.
            TutorialManager.Instance.CompleteCampTutorial();
            Payment.EnterListed(player, 1);
            yield break;
        }
        if (!ProgressReading.IsProgressKnown)
        {
            Task read = Reading.Read();
            using (HoldHero())
                yield return Wait.Ended(read, LongestReadSeconds);
            if (!read.IsCompleted)
                Log.Warning("[Portal] Campaign progress read timed out; falling back to legacy entry popup.");
            // A player who has pressed another button of the camp meanwhile wants something else now.
            if (UIManager.Instance.CurrentOpenPopup is not null || game.onTransition)
                yield break;
        }
        if (
            !CampaignProgressService.CanOpenStageSelection()
            || !CampaignProgressService.IsStageSelectionUnlocked()
            || !PopupCanvasManager.Instance.OpenCampaignStageSelectionPopup(
                (route, multiplier) => Payment.EnterCampaign(player, route, multiplier),
                chapterId
            )
        )
            OpenEntry(player);
    }

    /// <summary>The run is paid: the gate opens, and the hero walks in.</summary>
    internal void Open(Player player)
    {
        Sfx.PlayAt(SfxId.World_Gate_Open, Object.Position);
        Run(Co_WalkIn(player));
    }

    IEnumerator Co_WalkIn(Player player)
    {
        using (HoldHero())
        {
            FixedCanvasManager.InstanceOrNone?.HideDungeonStagePanelImmediate();
            FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(0, HudFadeSeconds);
            SetGateState(true, immediate: false);
            yield return Wait.Seconds(portalUnlockDelay);
            // The gate's own delay is in real time and may end a step later.
            while (!IsPassable)
                yield return null;
        }
        // If the hero can't take the step just now, or is elsewhere in the camp, the run begins without it.
        if (
            ThisGrid is not { } cell
            || player.ThisGrid?.StepsTo(cell) != 1
            || !player.IsAlive
            || !player.PerformMoveAction(cell)
        )
            OnCharacterEnter(player);
    }

    /// <summary>Until it is disposed, the hero stands still and the gate takes no other wish.</summary>
    internal IDisposable HoldHero() => new Hold(this);

    sealed class Hold : IDisposable
    {
        readonly GameManager _game = GameManager.Instance;
        readonly StairGate _gate;

        public Hold(StairGate gate)
        {
            _gate = gate;
            gate.IsProcessingEnter = true;
            _game.StopPlay(gate);
        }

        public void Dispose()
        {
            _gate.IsProcessingEnter = false;
            _game.ResumePlay(_gate);
        }
    }
}
