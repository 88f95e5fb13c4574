using Engine;

/// <summary>
/// Keeps the small board beside the battle up to date with the run. Lines that are complete when it is first drawn are
/// celebrated, too.
/// </summary>
public sealed class InGameBingoController : Component
{
    /// <param name="player">Changes nothing: there is one board, and it is that of the run's hero.</param>
    public void Initialize(Player player)
    {
        EventManager events = EventManager.Instance;
        events.OnBoardUpdated -= Show;
        events.OnBoardUpdated += Show;
        Show(BingoManager.Instance.GetCurrentBoardState());
    }

    protected override void Destroyed()
    {
        EventManager.Instance.OnBoardUpdated -= Show;
    }

    static void Show(BlessInstance?[,] now)
    {
        if (FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        BingoBoardView shown = BingoBoardView.ShowOne(hud.MobileBingoBoardView_3X3_P1, hud.MobileBingoBoardView_4X4_P1);
        shown.SetSlotsInteractable(false);
        shown.UpdateBoard(now, spawnEffects: true);
        shown.ShowCursedSlots(BingoManager.Instance.GetCursedSlots());
    }
}
