using Engine;

/// <summary>
/// Each number key lays out one of the boards and offers its blessings. I opens the inventory, R the rearrangement, and
/// T shows what an altar says about a blessing.
/// </summary>
public sealed class BoardGallery : Tryout
{
    public required BoardPlan[] boards;

    /// <summary>The blessing that the altar tells of.</summary>
    public required Bless told;

    protected override void Created()
    {
        for (int i = 0; i < boards.Length; i++)
        {
            BoardPlan board = boards[i];
            On(board.Name, Key.Digit1 + i, () => Offer(board));
        }
        On("inventory", Key.I, () => Game.Scenes.Find<BattlePanelController>()?.OpenBlessInventory());
        On("rearrange", Key.R, () => PopupCanvasManager.Instance.OpenBlessRearrange());
        On("altar", Key.T, Tell);
    }

    void Tell()
    {
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        if (words.IsVisible)
            words.Hide();
        else
            words.Show(new BlessInstance(told, tagsToActivate: 1), isDrawn: true);
    }

    void Offer(BoardPlan plan)
    {
        const float SecondsToHeal = 1.2f;
        if (GameManager.Instance.ActivePlayer is not { IsDie: false } hero)
            return;
        BingoManager board = BingoManager.Instance;
        board.RegisterPlayer(hero);
        // Only a change of its size clears the board.
        board.SetBoardSize(plan.size == BingoSize.Size3x3 ? BingoSize.Size4x4 : BingoSize.Size3x3);
        board.SetBoardSize(plan.size);
        var now = new BlessInstance?[board.BoardDimension, board.BoardDimension];
        foreach (LaidBlessing one in plan.laid)
        {
            BlessInstance blessing = one.Make();
            hero.currentPlayerBlesses.AddBlessing(blessing);
            now.Put(one.slot, blessing);
        }
        board.UpdateBoardState(now);
        board.Curses.InitializeCursedSlots(plan.curses);
        board.SetLockedSlots(plan.locked, notifyBoardUpdated: true);
        // Some blessings heal the hero when they are laid, which is to be seen before the popup covers it.
        After(SecondsToHeal, () =>
            plan.offers.ForEach(offer => PopupCanvasManager.Instance.blessBingoPopupController.Open(hero, offer.Make()))
        );
    }
}
