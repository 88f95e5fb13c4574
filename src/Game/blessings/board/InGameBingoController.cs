using Engine;

/// <summary>
/// Keeps the small board of the battle panel in step with the run. Whatever line is complete when it is first drawn
/// bursts into light.
/// </summary>
public sealed class InGameBingoController : Component
{
    public void Initialize(Player player)
    {
        if (
            player.currentPlayerBlesses is null
            || EventManager.Instance is not { } events
            || BingoManager.Instance is not { } board
        )
            return;
        events.OnBoardUpdated -= Show;
        events.OnBoardUpdated += Show;
        Show(board.GetCurrentBoardState());
    }

    protected override void Destroyed()
    {
        if (EventManager.TryGetInstance(out EventManager? events))
            events.OnBoardUpdated -= Show;
    }

    static void Show(BlessInstance?[,] now)
    {
        if (FixedCanvasManager.InstanceOrNone is not { } hud || BingoManager.InstanceOrNone is not { } board)
            return;
        BingoBoardView shown = BingoBoardView.Choose(hud.MobileBingoBoardView_3X3_P1, hud.MobileBingoBoardView_4X4_P1);
        shown.SetSlotsInteractable(false);
        shown.UpdateBoard(now, spawnEffects: true);
        shown.ShowCursedSlots(board.GetCursedSlots());
    }
}
