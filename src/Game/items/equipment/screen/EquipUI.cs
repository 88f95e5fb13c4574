using Audio.SFX;
using Engine;

/// <summary>
/// Shows what the hero wears, the chosen piece and the bag. <see cref="EquipmentManager"/> decides everything. Its
/// events redraw this screen, even in the middle of a press, and may come with newly created pieces. So the chosen
/// piece is found again by its id.
/// </summary>
public sealed class EquipUI : PopupUI
{
    public required Rows slotContainer;
    public required Text titleText;
    public required EquipmentSlotUI earringSlot,
        necklaceSlot,
        ringSlot,
        braceletSlot;
    public required EquipmentTotals totals;
    public required EquipmentPieceView selectionPanel;

    /// <summary>The effect of the piece in a fight. <see cref="verdict"/> compares it with the worn one.</summary>
    public required Text effect,
        verdict;
    public required Color worse;

    /// <summary>Seen in place of the piece while none is chosen.</summary>
    public required Box hint;
    public required Text hintText;

    /// <summary>Replaces <see cref="equipButton"/> for a piece that is worse than the worn one.</summary>
    public required Button equipWorseButton;
    public required Button equipButton,
        unequipButton,
        protectButton,
        mergeButton,
        slotEnforceButton;
    public required Image protectButtonImage;
    public required Picture protectStarOn,
        protectStarOff;
    public required BagFilters filters;
    public required WorldMapCharacterImageSet previewCharacterImageSet;
    public required FlyingPiece coming,
        going;

    readonly List<EquipmentSlotUI> _slots = [];
    readonly NewPieces _new = new();
    readonly EquipmentSlotVirtualGrid _inventoryGrid;
    readonly WearMotion _motion;
    List<EquipmentInstance> _sortedInventory = [];
    EquipmentInstance? _selectedItem;
    bool _isRefreshing,
        _resetScroll;

    /// <summary>
    /// Whether the screen leaves the choice empty, since the player has just put something on or sorted the bag.
    /// </summary>
    bool _isAtRest;

    public EquipUI()
    {
        _inventoryGrid = new(_slots);
        _motion = new(this, _slots);
    }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    WornPlaces Worn => field ??= new(earringSlot, necklaceSlot, ringSlot, braceletSlot);

    public override Touchable? FirstForKeys => EquipmentSlotUI.FirstInReach(slotContainer);

    /// <summary>Describes the piece in the frame of the keys.</summary>
    public override void LookAt(Touchable element) => Choose(element.Object.GetInParents<EquipmentSlotUI>()?.Equipment);

    public void Show()
    {
        if (IsOpen)
            return;
        filters.Reset();
        _resetScroll = true;
        Open();
    }

    /// <summary>False when nothing is chosen.</summary>
    public bool TryEquipSelectedItemForTutorial()
    {
        if (_selectedItem is null)
            return false;
        Wear();
        return true;
    }

    /// <summary>Panels that lie over the bag close first.</summary>
    public override void GoBack()
    {
        if (!filters.TryGoBack())
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        equipButton.Authored += Wear;
        equipWorseButton.Authored += Wear;
        unequipButton.Authored += TakeOff;
        protectButton.Authored += () => Protect().Watch("protecting equipment");
        mergeButton.Authored += () => PopupCanvasManager.Instance.OpenMergeUI(_selectedItem);
        slotEnforceButton.Authored += () => PopupCanvasManager.Instance.OpenSlotEnforceUI();
        filters.Changed += Filter;
        _inventoryGrid.Initialize(slotContainer);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Equipment.OnInventoryChanged += RefreshInventory;
        Equipment.OnEquipmentChanged += RefreshEquippedSlots;
        Equipment.OnEquipmentSlotLevelsChanged += RefreshAll;
        Purse.OnGrindstoneChanged += RefreshLevels;
        _selectedItem = null;
        _isAtRest = false;
        previewCharacterImageSet.Apply(GameManager.Instance.ActivePlayer?.playerType ?? Save.GetSavedPlayerType());
        RefreshAll();
    }

    protected override void Disabled()
    {
        Equipment.OnInventoryChanged -= RefreshInventory;
        Equipment.OnEquipmentChanged -= RefreshEquippedSlots;
        Equipment.OnEquipmentSlotLevelsChanged -= RefreshAll;
        Purse.OnGrindstoneChanged -= RefreshLevels;
        _selectedItem = null;
        _new.Clear();
        coming.Object.IsOn = going.Object.IsOn = false;
        base.Disabled();
    }

    protected override void Update() => _motion.Update();

    // The bag.

    void RefreshAll()
    {
        RefreshInventory();
        RefreshEquippedSlots();
    }

    void RefreshInventory()
    {
        // Reading the pieces for the first time raises the event that leads here.
        if (_isRefreshing)
            return;
        _isRefreshing = true;
        try
        {
            _new.Take(Equipment.Inventory);
            _sortedInventory = filters.Order.Sort(Equipment.Inventory);
            _inventoryGrid.ShowBag(_sortedInventory, titleText, BindInventorySlot, _resetScroll);
            _resetScroll = false;
            filters.ShowApplied();
        }
        finally
        {
            _isRefreshing = false;
        }
    }

    void BindInventorySlot(EquipmentSlotUI slot, EquipmentInstance piece)
    {
        slot.ShowInBag(
            piece,
            Take,
            isDimmed: filters.Order.IsDimmed(piece),
            isChosen: piece.InstanceID == _selectedItem?.InstanceID,
            isNew: _new.Has(piece)
        );
        if (_new.See(piece))
            slot.Rock();
    }

    void Filter(bool choosesFirst)
    {
        ClearSelection();
        _resetScroll = true;
        RefreshInventory();
        _isAtRest = !choosesFirst;
        if (choosesFirst && _sortedInventory.Count > 0)
            Choose(_sortedInventory[0]);
    }

    void ConsumeNewMark(EquipmentInstance piece)
    {
        if (_new.Forget(piece))
            ForCellsOf(piece, static slot => slot.SetNewItemPinVisible(false));
    }

    // The worn pieces.

    void RefreshEquippedSlots()
    {
        Worn.Show(Take, type => filters.typeFilter.Choose(type));
        FindSelectionAgain();
        totals.Show(Equipment);
    }

    void RefreshLevels(int grindstones) => Worn.ShowLevels();

    // The piece in hand.

    void Choose(EquipmentInstance? piece)
    {
        if (piece is null)
            return;
        ConsumeNewMark(piece);
        if (piece == _selectedItem)
            return;
        Mark(_selectedItem, false);
        _selectedItem = piece;
        _isAtRest = false;
        Mark(piece, true);
        ShowSelection();
    }

    /// <summary>Chooses a piece. With keys, the next press puts it on or takes it off.</summary>
    void Take(EquipmentInstance? piece)
    {
        Choose(piece);
        if (piece is not null)
            KeyCursor.Instance.OfferNext(
                unequipButton.Object.IsOn ? unequipButton
                : equipButton.Object.IsOn ? equipButton
                : equipWorseButton
            );
    }

    void ClearSelection()
    {
        Mark(_selectedItem, false);
        _selectedItem = null;
        ShowSelection();
    }

    /// <summary>
    /// Finds the chosen piece again, since all pieces may have been created anew. If none is chosen, the screen chooses
    /// one, unless <see cref="_isAtRest"/>.
    /// </summary>
    void FindSelectionAgain()
    {
        EquipmentInstance? found = Equipment.FindOwnedEquipment(_selectedItem?.InstanceID);
        if (found is null && !_isAtRest)
            found = FindWorthwhile();
        _selectedItem = found;
        if (found is not null)
        {
            ConsumeNewMark(found);
            Mark(found, true);
        }
        ShowSelection();
    }

    /// <summary>
    /// The best piece that would make the hero stronger. If there is none, the worn piece of the same kind as the first
    /// in the bag.
    /// </summary>
    EquipmentInstance? FindWorthwhile()
    {
        if (_sortedInventory.Count == 0)
            return null;
        return _sortedInventory.Find(piece =>
            ShownStat.IsBetter(piece, Equipment.EquippedItems.GetValueOrDefault(piece.Data.equipmentType)) == true
        )
            ?? Equipment.EquippedItems.GetValueOrDefault(_sortedInventory[0].Data.equipmentType)
            ?? _sortedInventory[0];
    }

    void Mark(EquipmentInstance? piece, bool isChosen)
    {
        if (piece is not null)
            ForCellsOf(
                piece,
                isChosen ? static slot => slot.SetHighlight(true) : static slot => slot.SetHighlight(false)
            );
    }

    void ForCellsOf(EquipmentInstance piece, Action<EquipmentSlotUI> change)
    {
        foreach (EquipmentSlotUI slot in _slots.Concat(Worn.All))
            if (slot.Equipment?.InstanceID == piece.InstanceID)
                change(slot);
    }

    void ShowSelection()
    {
        selectionPanel.Object.IsOn = _selectedItem is not null;
        hint.Object.IsOn = _selectedItem is null;
        hintText.Show(
            Equipment.Inventory.Count == 0 && Equipment.EquippedItems.Count == 0 ? "equipment.none" : "equipment.hint"
        );
        ShowProtection();
        if (_selectedItem is not { } piece)
            return;
        EquipmentInstance? worn = Equipment.EquippedItems.GetValueOrDefault(piece.Data.equipmentType);
        selectionPanel.Show(piece, worn);
        effect.WriteBy(() => EquipmentSubOptionLocalizationUtil.GetEffectText(piece));
        bool isBetter = selectionPanel.IsBetter == true,
            isWorse = selectionPanel.IsBetter == false;
        verdict.Object.IsOn = isBetter || isWorse;
        verdict.Show(isBetter ? "equipment.better" : "equipment.worse");
        verdict.color = isBetter ? null : worse;
        equipButton.Object.IsOn = worn != piece && !isWorse;
        equipWorseButton.Object.IsOn = worn != piece && isWorse;
        unequipButton.Object.IsOn = worn == piece;
        mergeButton.isPressable = !EquipmentMergeManager.IsManualMergeSelectionBlocked(piece);
    }

    void ShowProtection()
    {
        protectButton.isPressable = _selectedItem is not null && !Equipment.IsProtectionChangePending;
        protectButtonImage.picture = _selectedItem is { IsProtected: true } ? protectStarOn : protectStarOff;
    }

    void Wear()
    {
        if (_selectedItem is not { } piece)
            return;
        EquipmentType type = piece.Data.equipmentType;
        EquipmentInstance? before = Equipment.EquippedItems.GetValueOrDefault(type);
        EquipmentSlotUI place = Worn[type];
        Area from = WearMotion.AreaOf(selectionPanel.chosen),
            to = WearMotion.AreaOf(place);
        Equipment.Equip(piece);
        // Nothing has changed if the disk has refused.
        if (Equipment.EquippedItems.GetValueOrDefault(type)?.InstanceID != piece.InstanceID || before == piece)
            return;
        _isAtRest = true;
        ClearSelection();
        _motion.PutOn(piece, from, to, place);
        if (before is not null)
            _motion.TakeOff(before, to);
    }

    void TakeOff()
    {
        if (_selectedItem is not { } piece)
            return;
        Area from = WearMotion.AreaOf(Worn[piece.Data.equipmentType]);
        Equipment.Unequip(piece.Data.equipmentType);
        if (!Equipment.EquippedItems.ContainsKey(piece.Data.equipmentType))
            _motion.TakeOff(piece, from);
    }

    async Task Protect()
    {
        if (_selectedItem is not { } piece || Equipment.IsProtectionChangePending)
            return;
        Sfx.Play(SfxId.UI_Toggle);
        Task<bool> saved = Equipment.SetProtectedAsync(piece, !piece.IsProtected);
        ShowProtection();
        await saved;
        if (IsActive)
            ShowProtection();
    }
}
