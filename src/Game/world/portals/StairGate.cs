using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// The gate of the camp. Whoever touches it chooses a stage, pays and walks through; the run begins behind it. In a run it is a way
/// out like any other.
/// </summary>
public sealed class StairGate : Portal
{
    const float HudFadeSeconds = 0.2f;

    bool _isNamed;

    static bool IsCamp => GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp };

    public override void Interact(Player player)
    {
        if (!IsCamp || IsProcessingEnter || UIManager.Instance is { CurrentOpenPopup: not null }) return;
        Popups.Get<StageListPopup>().Ask(route => Enter(player, route));
    }

    /// <summary>Who stands beside it reads where it leads.</summary>
    protected override void Update()
    {
        if (!IsCamp || FixedCanvasManager.InstanceOrNone is not { } hud) return;
        bool isNear = !IsProcessingEnter && GameManager.Instance is { ActivePlayer.ThisGrid: { } at } game && !game.InGamePlayPauseCheck()
            && GridRepository.Instance?.GetManhattanDistance(at, ThisGrid) is 0 or 1;
        if (isNear == _isNamed) return;
        _isNamed = isNear;
        if (isNear) hud.ShowDungeonStagePanel();
        else hud.HideDungeonStagePanel();
    }

    /// <summary>Who may not go after all can choose and pay once more.</summary>
    public override void OnCharacterEnter(Character character)
    {
        base.OnCharacterEnter(character);
        if (character is not Player || !IsCamp || GameManager.Instance is { onTransition: true }) return;
        SetGateState(false, immediate: false);
        FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(1, HudFadeSeconds);
    }

    protected override void Disabled()
    {
        _isNamed = false;
        base.Disabled();
    }

    void Enter(Player player, CampaignStageRoute route)
    {
        if (GameManager.Instance is not { onTransition: false } game || SaveLoadDataManager.Instance is not { } save) return;
        save.PrepareClientRunSessionForCampaignEntry(route, (int)game.currentPlayerType);
        if (!game.RunEntry.TryPay())
        {
            RunEntry.TellRefusal(() => Enter(player, route));
            return;
        }
        Sfx.PlayAt(SfxId.World_Gate_Open, Object.Position);
        Run(Co_WalkIn(game, player));
    }

    IEnumerator Co_WalkIn(GameManager game, Player player)
    {
        IsProcessingEnter = true;
        game.StopPlay(this);
        FixedCanvasManager.InstanceOrNone?.HideDungeonStagePanelImmediate();
        FixedCanvasManager.InstanceOrNone?.FadeCanvasTo(0, HudFadeSeconds);
        try
        {
            SetGateState(true, immediate: false);
            yield return Wait.Seconds(portalUnlockDelay);
            // Its own delay is in real time and may end a step later.
            while (!IsPassable) yield return null;
        }
        finally
        {
            IsProcessingEnter = false;
            game.ResumePlay(this);
        }
        if (ThisGrid is not { } cell || !player.IsAlive || !player.PerformMoveAction(cell)) game.OnStageClear();
    }
}
