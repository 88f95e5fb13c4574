using Engine;

/// <summary>
/// Shows what the hero wears, the chosen piece and the bag. <see cref="EquipmentManager"/> decides everything. Its
/// events redraw this screen, even in the middle of a press. <see cref="PieceInHand"/> looks after the chosen piece.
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

    /// <summary>
    /// The effect of the piece in a fight. <see cref="gain"/> says how the hero's power would change.
    /// </summary>
    public required Text effect,
        gain;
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
    readonly PieceInHand _hand;
    List<EquipmentInstance> _sortedInventory = [];
    bool _isRefreshing,
        _resetScroll;

    public EquipUI()
    {
        _inventoryGrid = new(_slots);
        _motion = new(this, _slots);
        _hand = new(this, _slots, _new, _motion);
    }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    internal WornPlaces Worn => field ??= new(earringSlot, necklaceSlot, ringSlot, braceletSlot);

    public override Touchable? FirstForKeys => EquipmentSlotUI.FirstInReach(slotContainer);

    /// <summary>Describes the piece in the frame of the keys.</summary>
    public override void LookAt(Touchable element)
    {
        if (element.Object.GetInParents<EquipmentSlotUI>() is { Equipment: { } piece })
            _hand.Choose(piece);
    }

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
        if (_hand.Piece is null)
            return false;
        _hand.Wear();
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
        equipButton.Authored += _hand.Wear;
        equipWorseButton.Authored += _hand.Wear;
        unequipButton.Authored += _hand.TakeOff;
        protectButton.Authored += () => _hand.Protect().Watch("protecting equipment");
        mergeButton.Authored += () => PopupCanvasManager.Instance.OpenMergeUI(_hand.Piece);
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
        previewCharacterImageSet.Apply(GameManager.Instance.ActivePlayer?.playerType ?? Save.GetSavedPlayerType());
        RefreshAll();
    }

    protected override void Disabled()
    {
        Equipment.OnInventoryChanged -= RefreshInventory;
        Equipment.OnEquipmentChanged -= RefreshEquippedSlots;
        Equipment.OnEquipmentSlotLevelsChanged -= RefreshAll;
        Purse.OnGrindstoneChanged -= RefreshLevels;
        _hand.Forget();
        _new.Clear();
        coming.Object.IsOn = going.Object.IsOn = false;
        base.Disabled();
    }

    protected override void Update() => _motion.Update();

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
            _hand.Take,
            isDimmed: filters.Order.IsDimmed(piece),
            isChosen: piece.InstanceID == _hand.Piece?.InstanceID,
            isNew: _new.Has(piece)
        );
        if (_new.See(piece))
            slot.Rock();
    }

    void Filter(bool choosesFirst)
    {
        _hand.LayBack(isAtRest: !choosesFirst);
        _resetScroll = true;
        RefreshInventory();
        if (choosesFirst && _sortedInventory.Count > 0)
            _hand.Choose(_sortedInventory[0]);
    }

    void RefreshEquippedSlots()
    {
        Worn.Show(_hand.Take, type => filters.typeFilter.Choose(type));
        _hand.FindAgain(_sortedInventory);
        totals.Show(Equipment);
    }

    void RefreshLevels(int grindstones) => Worn.ShowLevels();
}
