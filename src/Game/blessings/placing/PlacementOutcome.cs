/// <summary>
/// The result of a confirmed placement: curses break and destroy the blessings that lie on them, and potions are used
/// up. It is worked out at once and shown for a moment, but takes effect only with <see cref="Commit"/>. Jokers and
/// hidden blessings are the exception: they change at once, so that the player sees what they are.
/// </summary>
public sealed class PlacementOutcome
{
    readonly BlessingPlacement _placement;
    readonly List<BlessInstance> _lost = [];
    readonly List<BrokenCurse> _broken = [];

    public PlacementOutcome(BlessingPlacement placement, Func<int, bool> isCursed)
    {
        _placement = placement;
        Board = (BlessInstance?[,])placement.Board.Clone();
        BlessInstance laid = placement.New;
        bool wasHidden = laid.HiddenUntilPlacement && !placement.IsRefused;
        if (wasHidden)
            laid.HiddenUntilPlacement = false;
        for (int slot = 0; slot < Board.Length; slot++)
            if (Board.At(slot) is { } blessing)
                Settle(slot, blessing, isCursed(slot));
        // A potion is explained even though it is gone. Any other blessing that a curse has destroyed isn't worth it.
        if (wasHidden && (IsPotion(laid) || !_lost.Contains(laid)))
            Revealed = laid;
    }

    public BlessInstance?[,] Board { get; }

    /// <summary>The new blessing, if it was hidden and the player should now read what it does.</summary>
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
            foreach ((int slot, BlessInstance blessing, bool isBlessingLost) in _broken)
            {
                BingoManager.Instance.Curses.CleanseSlot(
                    slot,
                    updateBoardImmediately: false,
                    broadcastCleansedEvent: false
                );
                save.Blessings.KeepCurseCleanse(blessing.BaseData.itemID, slot);
                if (isBlessingLost && blessing.IsOfResonanceStone)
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

    static bool IsPotion(BlessInstance blessing) => blessing.BaseData.buffEffect is PurificationPotionBuff;

    /// <summary>Decides what becomes of a blessing on the board, and of the curse below it.</summary>
    void Settle(int slot, BlessInstance blessing, bool isCursed)
    {
        bool isLost = isCursed ? !blessing.TryTransformJokerBlessingAfterCurseBreak() : IsPotion(blessing);
        if (isCursed)
            _broken.Add(new(slot, blessing, isLost));
        if (!isLost)
            return;
        _lost.Add(blessing);
        Board.Put(slot, null);
    }

    readonly record struct BrokenCurse(int Slot, BlessInstance Blessing, bool IsBlessingLost);
}
