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
    const float FlightSeconds = 0.2f,
        MessageSeconds = 2.5f,
        SlowSeconds = 0.2f;
    const string BreakingFailed = "stone_disassemble_failed",
        NothingTicked = "stone_batch_no_rarity";

    public int minSlotCount = 12;
    public required Rows slotContainer;
    public required Text titleText,
        unlockHintText;

    /// <summary>From left to right.</summary>
    public required StoneInventorySlotUI[] equipSlots;

    /// <summary>On the lids of the closed ones: the stage that opens each.</summary>
    public required Text[] opensWith;

    public required SceneObject detail,
        hint;
    public required Text hintText,
        nameText;
    public required LargeStone chosen;
    public required StoneMainStats stats;

    /// <summary>The stone that would have to go, and by how much the hero's power would change.</summary>
    public required Image replaced;
    public required Text gain;
    public Color worse = Color.Parse("#ff9a8a");
    public required StoneSubOptionRowUI[] rows;
    public required Button equipButton,
        unequipButton,
        decomposeButton,
        refineButton,
        protectButton,
        decomposeAllButton;

    /// <summary>With its price.</summary>
    public required Text refineText;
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
    bool _isRefreshing,
        _isBreaking;

    static StoneManager Stones => StoneManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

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
        equipButton.Authored += Set;
        unequipButton.Authored += TakeOut;
        protectButton.Authored += Protect;
        decomposeButton.Authored += AskToBreak;
        decomposeAllButton.Authored += () =>
            Popups
                .Get<StoneAllDecompositionConfirmPopupUI>()
                .OpenSelection(() => BreakAll().Watch("breaking stones up"));
        refineButton.Authored += () =>
        {
            if (!_isBreaking && _selected is { } stone)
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
        (_selected, _selectedId, _selectedSlot) = (stone, stone?.InstanceID, slot);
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
        (_selected, _selectedId, _selectedSlot) = (null, null, None);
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
        detail.IsOn = _selected is not null;
        hint.IsOn = _selected is null;
        hintText.Show(
            Stones.Inventory.Count == 0 && Stones.EquippedSlots.All(static stone => stone is null)
                ? "stone.none"
                : "stone.hint"
        );
        if (_selected is { } stone)
        {
            nameText.WriteBy(() => StoneWords.Of(stone.Data));
            chosen.Show(stone.CurrentRarity);
            stats.Show(stone.Data);
            ShowGain(stone);
            int cost = StoneRerollCostTable.GetCost(
                stone.CurrentRarity,
                Enumerable.Range(0, stone.SubOptions.Count).Count(stone.GetOptionLock)
            );
            refineText.Show("stone.refine_for", cost < 1 ? "-" : cost);
            int next = StonePromoteProgress.GetPromoteSliderSlotIndex(stone),
                threshold = StonePromoteProgress.GetRerollThreshold(stone.CurrentRarity);
            for (int row = 0; row < rows.Length; row++)
                if (row < stone.SubOptions.Count)
                    rows[row].BindFilled(stone.SubOptions[row], enableOptionLock: false);
                else if (row == next && threshold > 0)
                    rows[row].BindPromoteProgress(stone.RerollCount, threshold);
                else
                    rows[row].BindLocked();
        }
        ShowButtons();
    }

    void ShowGain(StoneInstance stone)
    {
        int slot = Stones.GetEquipSlotIndex(stone) < 0 ? TargetSlot() : None;
        StoneInstance? instead = Stones.GetEquipped(slot);
        replaced.Object.IsOn = instead is not null;
        replaced.picture = instead?.Data?.itemIcon;
        AttributeSystem? hero = slot >= 0 ? GameManager.Instance.ActivePlayer?.AttributeSystem : null;
        gain.Object.IsOn = hero is not null;
        if (hero is null)
            return;
        int more = Stones.GainOf(hero, stone, instead);
        gain.Value =
            $"<sprite=icons/swords> {(more > 0 ? "+" : more < 0 ? "-" : "±")}"
            + $"{CombatPowerDisplayFormat.Format(Math.Abs(more))}";
        gain.color = more < 0 ? worse : null;
    }

    void ShowButtons()
    {
        bool isSet = Stones.GetEquipSlotIndex(_selected) >= 0;
        (equipButton.Object.IsOn, unequipButton.Object.IsOn) = (!isSet, isSet);
        equipButton.isPressable = !_isBreaking && TargetSlot() >= 0;
        unequipButton.isPressable = refineButton.isPressable = protectButton.isPressable = !_isBreaking;
        decomposeButton.isPressable = !_isBreaking && !isSet && _selected is { IsProtected: false };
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
        for (int slot = equipSlots.Length - 1; slot >= 0; slot--)
            if (
                Stones.IsEquipSlotUnlocked(slot)
                && (first < 0 || Stones.GetEquipped(slot) is null || Stones.GetEquipped(first) is not null)
            )
                first = slot;
        return first;
    }

    void Set()
    {
        if (_selected is not { } stone || TargetSlot() is not (>= 0 and var slot))
            return;
        StoneInstance? before = Stones.GetEquipped(slot);
        Area from = AreaOf(chosen),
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
        if (!_isBreaking && Stones.ToggleProtected(_selected))
            Sfx.Play(SfxId.UI_Toggle);
    }

    // Breaking stones up.

    void AskToBreak()
    {
        if (
            _isBreaking
            || _selected is not { Data: not null, IsProtected: false } stone
            || Stones.GetEquipSlotIndex(stone) >= 0
        )
            return;
        string id = stone.InstanceID;
        if (!RequiresDisassembleConfirmation(stone.CurrentRarity))
        {
            Break(id).Watch("breaking a stone up");
            return;
        }
        var question = Popups.Get<StoneDisassembleConfirmPopup>();
        int shardCount = Game.Of<Content>().Get<StoneBag>(StoneBag.ResourceName).ShardsOf(stone.CurrentRarity);
        question.descriptionText?.WriteBy(() =>
            Game.Of<Texts>()
                .Format(
                    "stone.break_question",
                    StoneWords.Of(stone.Data),
                    AnimatedCurrencyDisplay.FormatNumber(shardCount)
                )
        );
        question.Open(() => Break(id).Watch("breaking a stone up"), null);
    }

    async Task Break(string id)
    {
        if (_isBreaking)
            return;
        _isBreaking = true;
        ShowButtons();
        try
        {
            if (!Stones.TryBeginOptimisticDisassemble(id, out OptimisticDisassembleSnapshot? snapshot))
            {
                Tell(BreakingFailed);
                return;
            }
            Sfx.Play(SfxId.World_Pot_Break);
            shards.Fly();
            int granted = await Stones.DisassembleAsync(id);
            if (granted >= 0)
                GiveShards(granted);
            else if (Stones.RestoreOptimisticDisassemble(snapshot))
            {
                if (Stones.TryGetByInstanceId(id, out StoneInstance? back))
                    Select(back, None);
                Tell(BreakingFailed);
            }
        }
        finally
        {
            EndBreaking();
        }
    }

    async Task BreakAll()
    {
        if (_isBreaking)
            return;
        if (StoneAllDecompositionConfirmPopupUI.GetSelectedRaritiesFromPrefs() is not { Count: > 0 } rarities)
        {
            Tell(NothingTicked);
            return;
        }
        _isBreaking = true;
        ShowButtons();
        using var wait = new SlowWait(SlowSeconds);
        try
        {
            int granted = await Stones.DisassembleBatchAsync(rarities);
            if (granted < 0)
                Tell(BreakingFailed);
            else
            {
                Select(null, None);
                GiveShards(granted);
            }
        }
        finally
        {
            EndBreaking();
        }
    }

    void EndBreaking()
    {
        _isBreaking = false;
        if (IsAlive)
            ShowButtons();
    }

    static void GiveShards(int count)
    {
        if (count > 0)
            Hub.OpenRewardPopup([new(ItemIDType.StoneShard, count)]);
    }

    static void Tell(string key) => Hub.ShowSystemMessageType2(key, MessageSeconds);

    static Area AreaOf(Component part)
    {
        if (part.Object.Get<Box>() is not { } box)
            return default;
        box.LayoutNow();
        return box.AreaOnCanvas;
    }

    /// <summary>Its new cell, or the top of the tray when that isn't in sight.</summary>
    Area AreaOfReturned(StoneInstance stone)
    {
        Area tray = AreaOf(slotContainer);
        foreach (StoneInventorySlotUI cell in _cells)
            if (
                cell.IsActive
                && cell.Stone?.InstanceID == stone.InstanceID
                && AreaOf(cell) is var place
                && tray.Contains(place.Middle)
            )
                return place;
        return new(new(tray.Middle.X, tray.Most.Y), default);
    }
}
