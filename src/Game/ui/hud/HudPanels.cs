using System.Collections;
using Engine;

/// <summary>Shows one of the two panels of the HUD: that of the camp, or that of a fight.</summary>
public sealed class HudPanels : Component
{
    const float SwitchSeconds = 0.1f,
        PreviewSeconds = 5;

    public required BattlePanelController battlePanelRoot;
    public required Group campPanelRoot;

    /// <summary>Shows the panel of a fight for a few seconds, in the camp.</summary>
    public required Button switchButton;

    Routine? _preview;

    public bool IsCampShown => campPanelRoot.Object.IsOn;

    /// <summary>Whether the camp's buttons leave only a narrow middle between them, as in a tall window.</summary>
    public bool IsNarrowCampShown => IsCampShown && !WhenWide.IsWide(Game.Screens);

    Group Battle => battlePanelRoot.Object.Need<Group>();

    /// <summary>Raised after each choice of a panel, even if that was shown already.</summary>
    public event Action? Chosen;

    /// <summary>The panel of the camp is seen only in the lobby, and only while no enemy lives there.</summary>
    public static bool ShouldShowCamp(GameManager.GameState state, RoomType roomType, RoomController? currentRoom) =>
        state == GameManager.GameState.Camp
        && roomType == RoomType.Lobby
        && currentRoom is not { HasLivingEnemies: true };

    /// <summary>
    /// As long as the camp has no room the panels stay as they are: the choice is made when its room starts.
    /// </summary>
    public void SetPanelForState(GameManager.GameState state)
    {
        RoomController? room = GameManager.Instance.CurrentRoom;
        if (state != GameManager.GameState.Camp || room is not null)
            Show(ShouldShowCamp(state, room?.Type ?? RoomType.Empty, room));
        else
        {
            _preview?.Stop();
            Chosen?.Invoke();
        }
    }

    public void Show(bool isCamp)
    {
        _preview?.Stop();
        campPanelRoot.StopFade();
        Battle.StopFade();
        campPanelRoot.Object.IsOn = isCamp;
        battlePanelRoot.Object.IsOn = !isCamp;
        campPanelRoot.ShowAt(isCamp ? 1 : 0);
        Battle.ShowAt(isCamp ? 0 : 1);
        switchButton.Object.IsOn = isCamp;
        Chosen?.Invoke();
    }

    protected override void Created() =>
        switchButton.Clicked += () =>
        {
            _preview?.Stop();
            _preview = Run(Co_Preview());
        };

    protected override void Enabled() => EventManager.Instance.OnRoomStart += RoomStarted;

    protected override void Disabled() => EventManager.Instance.OnRoomStart -= RoomStarted;

    void RoomStarted(Room room)
    {
        GameManager game = GameManager.Instance;
        Show(ShouldShowCamp(game.CurrentState, game.CurrentRoom?.Type ?? room.roomType, game.CurrentRoom));
    }

    IEnumerator Co_Preview()
    {
        battlePanelRoot.Object.IsOn = true;
        battlePanelRoot.SetAllSectionsAlpha(1);
        switchButton.Object.IsOn = false;
        yield return Change(campPanelRoot, Battle);
        PopupCanvasManager.Instance.messages.ShowHere("hud.preview", PreviewSeconds);
        yield return Wait.RealSeconds(PreviewSeconds);
        yield return Change(Battle, campPanelRoot);
        switchButton.Object.IsOn = true;
    }

    /// <summary>Fades from one panel to the other. Neither takes presses meanwhile.</summary>
    static IEnumerator Change(Group from, Group to)
    {
        to.Object.IsOn = true;
        to.ShowAt(0);
        Tween fade = from
            .Game.Tweens.Run(from, SwitchSeconds, part => (from.alpha, to.alpha) = (1 - part, part))
            .With(Ease.Linear)
            .InRealTime();
        (from.isLocked, from.letsThrough) = (true, true);
        yield return fade;
        from.Object.IsOn = false;
        to.ShowAt(1);
    }
}
