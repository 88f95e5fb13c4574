using Audio.SFX;
using Engine;

/// <summary>
/// The table with the player's stones: three sockets, the selected stone, and a tray with all others. The rules are in
/// <see cref="StoneManager"/>. Its events redraw the table, which may happen in the middle of a press.
/// </summary>
public sealed class StoneUI : PopupUI
{
    const int LeastCells = 100,
        Columns = 5;
    const float FlightSeconds = 0.2f;

    /// <summary>Counts only above <see cref="LeastCells"/>.</summary>
    public int minSlotCount = 12;
    public required Rows slotContainer;
    public required Text titleText,
        unlockHintText;

    /// <summary>From left to right.</summary>
    public required StoneInventorySlotUI[] equipSlots;

    /// <summary>The text on the lid of each closed socket: the stage that opens it.</summary>
    public required Text[] opensWith;

    public required StoneInHand inHand;

    /// <summary>Seen in place of the stone while none is chosen.</summary>
    public required SceneObject hint;
    public required Text hintText;
    public required Button equipButton,
        unequipButton,
        decomposeButton,
        refineButton,
        protectButton,
        decomposeAllButton;
    public required Image protectButtonImage;
    public required Picture protectStarOn,
        protectStarOff;

    public required StoneUpgradeResultUI upgradeResult;
    public required FlyingPiece coming,
        going;

    /// <summary>The splinters that fly when a stone breaks.</summary>
    public required ToolSparks shards;

    readonly List<StoneInventorySlotUI> _cells = [];
    readonly List<StoneInstance?> _sorted = [];
    readonly HashSet<string> _new = [];
    readonly ChosenStone _chosen = new();
    bool _isRefreshing;
    StoneBreaker _breaker = null!; // Made when it is created.

    static StoneManager Stones => StoneManager.Instance;

    public static string GetStatDisplayName(StoneSubOption option) => StoneWords.NameOf(option);

    public static string GetStatDisplayName(StatType statType, ModifierType modifierType) =>
        StoneWords.NameOf(statType, modifierType);

    public static bool RequiresDisassembleConfirmation(ItemRarity rarity) => rarity >= ItemRarity.Unique;

    public void Show()
    {
        if (IsOpen)
            return;
        InitializeIfNeeded();
        Forget();
        slotContainer.GoTo(0);
        Open();
    }

    public void OpenUpgradeResultUI(StoneInstance stone) => upgradeResult.Show(stone);

    public void CloseUpgradeResultUI() => upgradeResult.Hide();

    /// <summary>The result of a promotion lies over the table, so it closes first.</summary>
    public override void GoBack()
    {
        if (upgradeResult.Object.IsOn)
            upgradeResult.Hide();
        else
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        _breaker = new(
            shards,
            stone =>
            {
                if (IsAlive)
                    Select(stone);
            },
            () =>
            {
                if (IsAlive)
                    ShowButtons();
            }
        );
        equipButton.Authored += Set;
        unequipButton.Authored += TakeOut;
        protectButton.Authored += Protect;
        decomposeButton.Authored += () => _breaker.Ask(_chosen.Stone);
        decomposeAllButton.Authored += _breaker.AskForMany;
        refineButton.Authored += () =>
        {
            if (_chosen.Stone is { } stone)
                Popups.Get<StoneRerollPopupUI>().OpenPopup(stone);
        };
        slotContainer.Show<StoneInventorySlotUI, StoneInstance?>(_sorted, Bind);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Stones.OnInventoryChanged += Refresh;
        Stones.OnEquipmentChanged += Refresh;
        Refresh();
        // The best stone is selected at first. If it is new, it stays marked until the player taps it.
        if (_chosen.Stone is null && _sorted.FirstOrDefault() is { } best)
            Select(best);
    }

    protected override void Disabled()
    {
        Stones.OnInventoryChanged -= Refresh;
        Stones.OnEquipmentChanged -= Refresh;
        _new.Clear();
        upgradeResult.Hide();
        coming.Object.IsOn = going.Object.IsOn = false;
        base.Disabled();
    }

    // The tray and the sockets.

    void Refresh()
    {
        // The first reading of the inventory loads the stones, and that is told as a change.
        if (_isRefreshing)
            return;
        _isRefreshing = true;
        try
        {
            TakeNewMarks(Stones.Inventory);
            _sorted.Clear();
            _sorted.AddRange(
                Stones
                    .Inventory.OrderByDescending(static stone => stone.CurrentRarity)
                    .ThenBy(static stone => stone.Data.Name, StringComparer.Ordinal)
            );
            int owned = _sorted.Count,
                least = Math.Max(minSlotCount, LeastCells),
                cells = least + Math.Max(0, (owned - least + Columns - 1) / Columns) * Columns;
            while (_sorted.Count < cells)
                _sorted.Add(null);
            titleText.Show(
                "stone.bag",
                owned + Stones.EquippedSlots.Count(static stone => stone is not null),
                Game.Of<Content>().Get<StoneBag>(StoneBag.ResourceName).room
            );
            if (!_chosen.FindAgain())
                Forget();
            ShowDetail();
            slotContainer.Refresh();
            ShowSockets();
        }
        finally
        {
            _isRefreshing = false;
        }
    }

    void Bind(StoneInventorySlotUI cell, StoneInstance? stone)
    {
        if (!_cells.Contains(cell))
            _cells.Add(cell);
        if (stone is null)
        {
            cell.SetEmpty(() => ChooseNothing(cell));
            return;
        }
        cell.Setup(stone, Choose);
        cell.SetNewItemPinVisible(_new.Contains(stone.InstanceID));
        cell.SetHighlight(_chosen.Is(stone));
    }

    void ShowSockets()
    {
        for (int slot = 0; slot < equipSlots.Length; slot++)
        {
            bool isOpen = Stones.IsEquipSlotUnlocked(slot);
            StoneInstance? stone = Stones.GetEquipped(slot);
            equipSlots[slot].SetupEquipSlot(slot, stone, isOpen, ChooseSocket);
            equipSlots[slot].SetHighlight(_chosen.Is(stone));
            opensWith[slot].Object.IsOn = !isOpen;
            opensWith[slot].Show("stone.opens", StoneSlots.StageOf(slot));
        }
    }

    /// <summary>New stones stay marked during this visit. The save forgets them now.</summary>
    void TakeNewMarks(IReadOnlyList<StoneInstance> inventory)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.HasPendingStoneInventoryPin())
            return;
        List<string> ids = save.GetPendingStoneInventoryInstanceIds();
        // Older saves only say that something is new, so all stones are marked.
        _new.UnionWith(ids.Count > 0 ? ids : inventory.Select(static stone => stone.InstanceID));
        save.ClearPendingStoneInventoryPin();
    }

    // The stone in hand.

    void Choose(StoneInstance stone)
    {
        _new.Remove(stone.InstanceID);
        Select(stone);
    }

    void ChooseNothing(StoneInventorySlotUI cell)
    {
        Select(null);
        cell.SetHighlight(true);
    }

    void ChooseSocket(int slot)
    {
        Select(Stones.GetEquipped(slot));
        if (Stones.GetEquipSlotUnlockLocKey(slot) is not { } key)
            return;
        unlockHintText.WriteBy(() => Game.Of<Texts>().Get(key));
        unlockHintText.Object.IsOn = true;
    }

    void Select(StoneInstance? stone)
    {
        _chosen.Stone = stone;
        unlockHintText.Object.IsOn = false;
        foreach (StoneInventorySlotUI cell in _cells)
        {
            cell.SetHighlight(_chosen.Is(cell.Stone));
            cell.SetNewItemPinVisible(cell.Stone is { } shown && _new.Contains(shown.InstanceID));
        }
        ShowSockets();
        ShowDetail();
    }

    void Forget()
    {
        _chosen.Stone = null;
        unlockHintText.Object.IsOn = false;
    }

    void ShowDetail()
    {
        inHand.Object.IsOn = _chosen.Stone is not null;
        hint.IsOn = _chosen.Stone is null;
        hintText.Show(
            Stones.Inventory.Count == 0 && Stones.EquippedSlots.All(static stone => stone is null)
                ? "stone.none"
                : "stone.hint"
        );
        if (_chosen.Stone is { } stone)
            inHand.Show(stone, _chosen.IsInSocket ? null : ChosenStone.FindTarget());
        ShowButtons();
    }

    void ShowButtons()
    {
        (equipButton.Object.IsOn, unequipButton.Object.IsOn) = (!_chosen.IsInSocket, _chosen.IsInSocket);
        equipButton.isPressable = unequipButton.isPressable = !_breaker.IsBusy;
        refineButton.isPressable = protectButton.isPressable = decomposeAllButton.isPressable = !_breaker.IsBusy;
        decomposeButton.isPressable =
            !_breaker.IsBusy && !_chosen.IsInSocket && _chosen.Stone is { IsProtected: false };
        protectButtonImage.picture = _chosen.Stone is { IsProtected: true } ? protectStarOn : protectStarOff;
    }

    void Set()
    {
        if (_chosen.Stone is not { } stone)
            return;
        int slot = ChosenStone.FindTarget();
        StoneInstance? before = Stones.GetEquipped(slot);
        Area from = AreaOf(inHand.chosen),
            to = AreaOf(equipSlots[slot]);
        if (!Stones.Equip(stone, slot))
            return;
        Sfx.Play(SfxId.UI_Equipment_Equip);
        coming.Fly(stone.Data.itemIcon, from, to, FlightSeconds);
        equipSlots[slot].Land(FlightSeconds);
        if (before is not null)
            going.Fly(before.Data.itemIcon, to, AreaOfReturned(before), FlightSeconds);
    }

    void TakeOut()
    {
        if (_chosen.Stone is not { } stone || Stones.GetEquipSlotIndex(stone) is not (>= 0 and var slot))
            return;
        Area from = AreaOf(equipSlots[slot]);
        if (!Stones.Unequip(slot))
            return;
        going.Fly(stone.Data.itemIcon, from, AreaOfReturned(stone), FlightSeconds);
    }

    void Protect()
    {
        if (Stones.ToggleProtected(_chosen.Stone))
            Sfx.Play(SfxId.UI_Toggle);
    }

    static Area AreaOf(Component part)
    {
        Box box = part.Object.Need<Box>();
        box.LayoutNow();
        return box.AreaOnCanvas;
    }

    /// <summary>The stone's new cell, or the top of the tray when that cell isn't in sight.</summary>
    Area AreaOfReturned(StoneInstance stone)
    {
        Area tray = AreaOf(slotContainer);
        StoneInventorySlotUI? cell = _cells.Find(cell => cell.IsActive && cell.Stone?.InstanceID == stone.InstanceID);
        Area top = new(new(tray.Middle.X, tray.Most.Y), default);
        if (cell is null)
            return top;
        Area place = AreaOf(cell);
        return tray.Contains(place.Middle) ? place : top;
    }
}
