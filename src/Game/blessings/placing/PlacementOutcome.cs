/// <summary>
/// What comes of a confirmed placement: curses break under blessings and take them along, potions are used up. It is
/// known at once, shown for a while, and becomes true in one piece. Only jokers and hidden blessings change at once,
/// since the light shows what they are.
/// </summary>
public sealed class PlacementOutcome
{
    readonly BlessingPlacement _placement;
    readonly List<BlessInstance> _lost = [];
    readonly List<(int Slot, BlessInstance Blessing, bool IsLost)> _broken = [];

    public PlacementOutcome(BlessingPlacement placement, Func<int, bool> isCursed)
    {
        _placement = placement;
        Board = (BlessInstance?[,])placement.Board.Clone();
        bool wasHidden = placement.New.HiddenUntilPlacement && !placement.IsRefused;
        if (wasHidden)
            placement.New.HiddenUntilPlacement = false;
        for (int slot = 0; slot < Board.Length; slot++)
        {
            if (Board.At(slot) is not { } blessing)
                continue;
            bool isCurse = isCursed(slot),
                isLost = isCurse
                    ? !blessing.TryTransformJokerBlessingAfterCurseBreak()
                    : blessing.BaseData.buffEffect is PurificationPotionBuff;
            if (isCurse)
                _broken.Add((slot, blessing, isLost));
            if (!isLost)
                continue;
            _lost.Add(blessing);
            Board.Put(slot, null);
        }
        // A potion has worked, or says why it hasn't. Of anything else that a curse has taken there is nothing to tell.
        if (
            wasHidden && (!_lost.Contains(placement.New) || placement.New.BaseData.buffEffect is PurificationPotionBuff)
        )
            Revealed = placement.New;
    }

    public BlessInstance?[,] Board { get; }

    /// <summary>A hidden blessing of which the player may now know what it is.</summary>
    public BlessInstance? Revealed { get; }

    /// <summary>In the order of the slots.</summary>
    public IEnumerable<int> BrokenCurses => _broken.Select(curse => curse.Slot);

    public void Commit(Player player)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        BlessManager blessings = BlessManager.Instance;
        save.Blessings.ChangeAsOne(() =>
        {
            foreach (BlessInstance lost in _lost)
                player.currentPlayerBlesses.RemoveBlessing(lost.InstanceID);
            foreach ((int slot, BlessInstance blessing, bool isLost) in _broken)
            {
                BingoManager.Instance.Curses.CleanseSlot(
                    slot,
                    updateBoardImmediately: false,
                    broadcastCleansedEvent: false
                );
                save.Blessings.KeepCurseCleanse(blessing.BaseData.itemID, slot);
                if (isLost && blessing.IsOfResonanceStone)
                    KarmaManager.RecordLegitimateCurseRemoval(slot);
            }
            if (_placement.IsRefused)
                blessings.Offers.MarkBlessingAsRunExcludedIfApplicable(_placement.New);
            blessings.ConfirmBlessingPlacement(
                player,
                _placement.IsRefused ? null : _placement.New,
                _placement.Removed,
                Board
            );
        });
        foreach (int slot in BrokenCurses)
            EventManager.Instance.BroadcastCursedSlotCleansed(player, slot);
    }
}
