using Audio.SFX;
using Engine;

/// <summary>
/// Three sockets, the stone in hand, and the tray. It decides nothing: <see cref="StoneManager"/> does, and its events
/// redraw the table, also in the middle of a press. So the chosen stone is found again by its name.
/// </summary>
public sealed class StoneUI : PopupUI
{
    const int LeastCells = 100,
        Columns = 5,
        None = -1;
    const float FlightSeconds = 0.2f;

    /// <summary>For a longer tray: there are never fewer cells than <see cref="LeastCells"/>.</summary>
    public int minSlotCount = 12;
    public required Rows slotContainer;
    public required Text titleText,
        unlockHintText;

    /// <summary>From left to right.</summary>
    public required StoneInventorySlotUI[] equipSlots;

    /// <summary>On the lids of the closed ones: the stage that opens each.</summary>
    public required Text[] opensWith;

    public required StoneInHand inHand;

    /// <summary>In its place while none is chosen.</summary>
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

    /// <summary>Of a stone that breaks.</summary>
    public required ToolSparks shards;

    readonly List<StoneInventorySlotUI> _cells = [];
    readonly List<StoneInstance?> _sorted = [];
    readonly HashSet<string> _new = [];
    StoneInstance? _selected;
    string? _selectedId;
    int _selectedSlot = None;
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
        ClearSelection();
        slotContainer.GoTo(0);
        Open();
    }

    public void OpenUpgradeResultUI(StoneInstance stone) => upgradeResult.Show(stone);

    public void CloseUpgradeResultUI() => upgradeResult.Hide();

    /// <summary>Out of what lies over the table first.</summary>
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
            stone => Select(stone, None),
            () =>
            {
                if (IsAlive)
                    ShowButtons();
            }
        );
        equipButton.Authored += Set;
        unequipButton.Authored += TakeOut;
        protectButton.Authored += Protect;
        decomposeButton.Authored += () => _breaker.Ask(_selected);
        decomposeAllButton.Authored += _breaker.AskForMany;
        refineButton.Authored += () =>
        {
            if (!_breaker.IsBusy && _selected is { } stone)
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
        // The best one is in hand; its dot stays until it is touched.
        if (_selected is null && _sorted.FirstOrDefault() is { } best)
            Select(best, None);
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
                    .ThenBy(static stone => stone.Data?.Name ?? "", StringComparer.Ordinal)
            );
            int owned = _sorted.Count,
                least = Math.Max(minSlotCount, LeastCells),
                cells = least + Math.Max(0, (owned - least + Columns - 1) / Columns) * Columns;
            while (_sorted.Count < cells)
                _sorted.Add(null);
            titleText.Show("stone.bag", owned, cells);
            FindSelectionAgain();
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
        cell.SetHighlight(stone.InstanceID == _selectedId);
    }

    void ShowSockets()
    {
        for (int slot = 0; slot < equipSlots.Length; slot++)
        {
            bool isOpen = Stones.IsEquipSlotUnlocked(slot);
            StoneInstance? stone = isOpen ? Stones.GetEquipped(slot) : null;
            equipSlots[slot].SetupEquipSlot(slot, stone, isOpen, ChooseSocket);
            equipSlots[slot]
                .SetHighlight(stone is not null && (slot == _selectedSlot || stone.InstanceID == _selectedId));
            opensWith[slot].Object.IsOn = !isOpen;
            opensWith[slot].Show("stone.opens", StoneSlots.StageOf(slot));
        }
    }

    /// <summary>For this visit; the save forgets them.</summary>
    void TakeNewMarks(IReadOnlyList<StoneInstance> inventory)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.HasPendingStoneInventoryPin())
            return;
        List<string> ids = save.GetPendingStoneInventoryInstanceIds();
        // Something is new, and nobody knows what.
        _new.UnionWith(ids.Count > 0 ? ids : inventory.Select(static stone => stone.InstanceID));
        save.ClearPendingStoneInventoryPin();
    }

    // The stone in hand.

    void Choose(StoneInstance stone)
    {
        _new.Remove(stone.InstanceID);
        Select(stone, None);
    }

    void ChooseNothing(StoneInventorySlotUI cell)
    {
        Select(null, None);
        cell.SetHighlight(true);
    }

    void ChooseSocket(int slot)
    {
        Select(Stones.GetEquipped(slot), slot);
        if (Stones.GetEquipSlotUnlockLocKey(slot) is not { } key)
            return;
        unlockHintText.WriteBy(() => Game.Of<Texts>().Get(key));
        unlockHintText.Object.IsOn = true;
    }

    /// <param name="slot">The socket that was touched.</param>
    void Select(StoneInstance? stone, int slot)
    {
        _selected = stone;
        _selectedId = stone?.InstanceID;
        _selectedSlot = slot;
        unlockHintText.Object.IsOn = false;
        foreach (StoneInventorySlotUI cell in _cells)
        {
            cell.SetHighlight(cell.Stone is { } shown && shown.InstanceID == _selectedId);
            cell.SetNewItemPinVisible(cell.Stone is { } other && _new.Contains(other.InstanceID));
        }
        ShowSockets();
        ShowDetail();
    }

    void ClearSelection()
    {
        _selected = null;
        _selectedId = null;
        _selectedSlot = None;
        unlockHintText.Object.IsOn = false;
    }

    /// <summary>All stones may have been made anew.</summary>
    void FindSelectionAgain()
    {
        if (_selectedId is not null)
        {
            if (Stones.TryGetByInstanceId(_selectedId, out _selected))
                _selectedSlot = Stones.GetEquipSlotIndex(_selected);
            else
                ClearSelection();
        }
        ShowDetail();
    }

    void ShowDetail()
    {
        inHand.Object.IsOn = _selected is not null;
        hint.IsOn = _selected is null;
        hintText.Show(
            Stones.Inventory.Count == 0 && Stones.EquippedSlots.All(static stone => stone is null)
                ? "stone.none"
                : "stone.hint"
        );
        if (_selected is { } stone)
            inHand.Show(stone, Stones.GetEquipSlotIndex(stone) < 0 ? TargetSlot() : None);
        ShowButtons();
    }

    void ShowButtons()
    {
        bool isSet = Stones.GetEquipSlotIndex(_selected) >= 0;
        (equipButton.Object.IsOn, unequipButton.Object.IsOn) = (!isSet, isSet);
        equipButton.isPressable = !_breaker.IsBusy && TargetSlot() >= 0;
        unequipButton.isPressable = refineButton.isPressable = protectButton.isPressable = !_breaker.IsBusy;
        decomposeButton.isPressable = !_breaker.IsBusy && !isSet && _selected is { IsProtected: false };
        protectButtonImage.picture = _selected is { IsProtected: true } ? protectStarOn : protectStarOff;
    }

    /// <summary>The one that was touched, an empty one, or the first.</summary>
    int TargetSlot()
    {
        if (_selected is null)
            return None;
        if (_selectedSlot >= 0 && Stones.IsEquipSlotUnlocked(_selectedSlot))
            return _selectedSlot;
        int first = None;
        for (int slot = 0; slot < equipSlots.Length; slot++)
        {
            if (!Stones.IsEquipSlotUnlocked(slot))
                continue;
            if (Stones.GetEquipped(slot) is null)
                return slot;
            if (first == None)
                first = slot;
        }
        return first;
    }

    void Set()
    {
        if (_selected is not { } stone || TargetSlot() is not (>= 0 and var slot))
            return;
        StoneInstance? before = Stones.GetEquipped(slot);
        Area from = AreaOf(inHand.chosen),
            to = AreaOf(equipSlots[slot]);
        (_selectedId, _selectedSlot) = (stone.InstanceID, slot);
        if (!Stones.Equip(stone, slot))
            return;
        Sfx.Play(SfxId.UI_Equipment_Equip);
        coming.Fly(stone.Data?.itemIcon, from, to, FlightSeconds);
        equipSlots[slot].Land(FlightSeconds);
        if (before is not null && before != stone)
            going.Fly(before.Data?.itemIcon, to, AreaOfReturned(before), FlightSeconds);
    }

    void TakeOut()
    {
        if (_selected is not { } stone || Stones.GetEquipSlotIndex(stone) is not (>= 0 and var slot))
            return;
        Area from = AreaOf(equipSlots[slot]);
        if (!Stones.Unequip(slot))
            return;
        going.Fly(stone.Data?.itemIcon, from, AreaOfReturned(stone), FlightSeconds);
    }

    void Protect()
    {
        if (!_breaker.IsBusy && Stones.ToggleProtected(_selected))
            Sfx.Play(SfxId.UI_Toggle);
    }

    static Area AreaOf(Component part)
    {
        Box box = part.Object.Need<Box>();
        box.LayoutNow();
        return box.AreaOnCanvas;
    }

    /// <summary>Its new cell, or the top of the tray when that isn't in sight.</summary>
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
