using Engine;

/// <summary>
/// Makes one better piece of two or three. <see cref="EquipmentMergeManager"/> says which can be merged, and the server
/// merges them.
/// </summary>
public sealed class MergeUI : PopupUI
{
    public required Rows slotContainer;
    public required Text titleText;
    public required BagFilters filters;
    public required MergeAnvil anvil;
    public required MergeResult resultPanel;

    /// <summary>The piece that was tapped in the bag.</summary>
    public required EquipmentPieceView selectionPanel;
    public required Button mergeButton,
        cancelButton;

    /// <summary>The expected result of the merge, beside the base.</summary>
    public required EquipmentPieceView plan;
    public required Button topMergeButton,
        autoFillButton;
    public required Text topMergeText,
        missingText;
    public required SceneObject hint;

    public required Text guideText;
    public required Group guide;
    public required Button alwaysVisibleAutoMergeButton,
        guideButton;
    public float guideFadeDuration = 0.3f;

    readonly List<EquipmentSlotUI> _slots = [];
    readonly EquipmentSlotVirtualGrid _inventoryGrid;
    readonly NewPieces _new = new();
    readonly MergeRow _row = new();
    readonly MergeWork _work;
    List<EquipmentInstance> _sortedInventory = [];
    EquipmentInstance? _selectedItem;
    string? _initialBase;
    bool _resetScroll;

    public MergeUI()
    {
        _inventoryGrid = new(_slots);
        _work = new(this, _row);
    }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static EquipmentMergeManager Merges => EquipmentMergeManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public bool IsMerging => _work.IsRunning;

    /// <param name="initialBaseItem">The piece that lies on the anvil from the beginning.</param>
    public void Show(EquipmentInstance? initialBaseItem)
    {
        if (IsOpen)
            return;
        InitializeIfNeeded();
        _initialBase = initialBaseItem?.InstanceID;
        filters.Reset();
        _resetScroll = true;
        Open();
    }

    /// <summary>Panels that lie over the bag close first. The screen also closes while a merge is under way.</summary>
    public override void GoBack()
    {
        if (!resultPanel.TryClose() && !filters.TryGoBack())
            base.GoBack();
    }

    protected override void Created()
    {
        base.Created();
        filters.Changed += Filter;
        filters.Order.Fits = piece => _row.Base is null || Merges.CanUseMaterial(_row.Base, piece);
        mergeButton.Authored += PlaceSelected;
        cancelButton.Authored += () => Select(null);
        autoFillButton.Authored += () => ChangeRow(_row.Fill);
        topMergeButton.Authored += AskForMerge;
        alwaysVisibleAutoMergeButton.Authored += MergeAll;
        guideButton.Authored += static () => Popups.Open<MergeGuide>();
        anvil.BaseTapped += () => ChangeRow(_row.Clear);
        anvil.MaterialTapped += material => ChangeRow(() => _row.TakeBack(material));
        resultPanel.Closed += EndMerge;
        _inventoryGrid.Initialize(slotContainer);
    }

    protected override void Enabled()
    {
        base.Enabled();
        Equipment.OnInventoryChanged += FollowInventory;
        resultPanel.Hide();
        guide.alpha = 0;
        _row.Clear();
        _row.TryPlace(Equipment.FindOwnedEquipment(_initialBase));
        _initialBase = null;
        _selectedItem = null;
        RefreshAll();
    }

    protected override void Disabled()
    {
        Equipment.OnInventoryChanged -= FollowInventory;
        resultPanel.Hide();
        _work.Leave();
        _row.Clear();
        _selectedItem = null;
        _new.Clear();
        SaveLoadDataManager.Instance.ClearPendingEquipmentMergePins();
        base.Disabled();
    }

    // The bag.

    internal void FollowInventory()
    {
        // The pieces under the hammer stay there until it has fallen.
        if (IsMerging)
            return;
        _row.FindAgain();
        _selectedItem = Equipment.FindOwnedEquipment(_selectedItem?.InstanceID);
        RefreshAll();
    }

    void RefreshAll()
    {
        RefreshInventory();
        ShowRow();
        ShowPanels();
    }

    void RefreshInventory()
    {
        _new.TakeMerged();
        _sortedInventory = filters.Order.Sort([.. Equipment.Inventory.Where(piece => !_row.Has(piece))]);
        _inventoryGrid.ShowBag(_sortedInventory, titleText, BindInventorySlot, _resetScroll);
        _resetScroll = false;
        filters.ShowApplied();
    }

    void BindInventorySlot(EquipmentSlotUI slot, EquipmentInstance piece)
    {
        slot.ShowInBag(
            piece,
            Tap,
            isDimmed: filters.Order.IsDimmed(piece),
            isChosen: piece.InstanceID == _selectedItem?.InstanceID,
            isNew: _new.Has(piece)
        );
        // Behind the result the burst couldn't be seen.
        if (!resultPanel.IsShown && _new.See(piece))
            slot.PlayCombineSuccessFx(piece.CurrentRarity);
    }

    void Filter(bool choosesFirst)
    {
        _resetScroll = true;
        _selectedItem = null;
        RefreshInventory();
        Select(choosesFirst ? _sortedInventory.FirstOrDefault() : null);
    }

    void Tap(EquipmentInstance? piece)
    {
        if (piece is not null)
            Select(piece.InstanceID == _selectedItem?.InstanceID ? null : piece);
    }

    void Select(EquipmentInstance? piece)
    {
        _selectedItem = piece;
        if (piece is not null)
            _new.Forget(piece);
        foreach (EquipmentSlotUI slot in _slots)
        {
            bool isChosen = piece is not null && slot.Equipment?.InstanceID == piece.InstanceID;
            slot.SetHighlight(isChosen);
            if (isChosen)
                slot.SetNewItemPinVisible(false);
        }
        ShowPanels();
    }

    // The row.

    void PlaceSelected()
    {
        // When the row is complete, nothing is placed: the press only leads back to the row.
        if (_selectedItem is { } piece && (_row.IsComplete || _row.CanPlace(piece)))
            ChangeRow(() => _row.TryPlace(piece));
    }

    void ChangeRow(Action change)
    {
        if (IsMerging)
            return;
        bool hadBase = _row.Base is not null;
        change();
        // With another base, other pieces fit, and they come first in the bag.
        if (hadBase != (_row.Base is not null))
            filters.typeFilter.Reset();
        _selectedItem = null;
        _resetScroll = true;
        RefreshAll();
    }

    void ShowRow()
    {
        anvil.Show(_row);
        EquipmentMergeManager.MergeMaterialRequirement wanted = Merges.GetMaterialRequirement(_row.Base);
        bool isWanting = wanted != default && !_row.IsComplete;
        if (isWanting && _row.Base is { } main)
        {
            string task =
                wanted == EquipmentMergeManager.MergeMaterialRequirement.SameEquipment ? "merge.same" : "merge.slot";
            guideText.Show(
                _row.LacksHeldBack ? "merge.held" : task,
                _row.Missing,
                EquipmentNames.OfRarity(main.CurrentRarity)
            );
        }
        Game.Tweens.Kill(guide);
        Game.Tweens.ValueTo(
            guide,
            () => guide.alpha,
            alpha => guide.alpha = alpha,
            isWanting ? 1 : 0,
            guideFadeDuration
        );
    }

    void ShowPanels()
    {
        bool hasPlan = _selectedItem is null && _row.Base is not null;
        selectionPanel.Object.IsOn = _selectedItem is not null;
        plan.Object.IsOn = hasPlan;
        hint.IsOn = _selectedItem is null && !hasPlan;
        alwaysVisibleAutoMergeButton.Object.IsOn = _selectedItem is null;
        if (_selectedItem is { } piece)
        {
            selectionPanel.Show(piece, piece);
            mergeButton.isPressable = _row.IsComplete || _row.CanPlace(piece);
        }
        if (!hasPlan || !_row.TryPredict(out EquipmentInstance? result))
            return;
        plan.Show(result, _row.Base);
        bool isComplete = _row.IsComplete,
            canFill = !isComplete && _row.Candidates().Count > 0;
        topMergeButton.Object.IsOn = isComplete;
        topMergeButton.isPressable = autoFillButton.isPressable = !IsMerging;
        autoFillButton.Object.IsOn = canFill;
        missingText.Object.IsOn = !isComplete && !canFill;
        missingText.Show("merge.missing", _row.Missing);
        int price = _row.Price;
        if (price > 0)
            topMergeText.Show("merge.merge_for", price);
        else
            topMergeText.Show("equipment.merge");
    }

    // Merging.

    void AskForMerge()
    {
        if (IsMerging || resultPanel.IsShown || !_row.IsComplete)
            return;
        if (_row.Price > 0)
            Popups.Get<MergeQuestion>().Ask("merge.advance", _row.Price, _work.Begin);
        else if (_row.UsesOwnLine)
            Popups.Get<MergeQuestion>().Ask("merge.caution", 0, _work.Begin);
        else
            _work.Begin();
    }

    internal void ShowBegun()
    {
        ShowPanels();
        // The player has seen the older new pieces by now.
        _new.Clear();
    }

    internal void ShowDone(bool hasMerged)
    {
        if (hasMerged)
        {
            _row.Clear();
            resultPanel.Confirm();
        }
        else
        {
            resultPanel.Hide();
            anvil.Rest();
            _row.FindAgain();
        }
        RefreshAll();
    }

    void EndMerge()
    {
        anvil.Rest();
        _row.Clear();
        RefreshAll();
        _work.TellPower();
    }

    void MergeAll()
    {
        if (IsMerging)
            return;
        HashSet<string> before = [.. Equipment.Inventory.Select(static piece => piece.InstanceID)];
        Hub.RunLoadingTask(
            Merges.BatchSynthesizeRoutine(
                anyChanged =>
                {
                    if (anyChanged)
                        ShowMade(before);
                    else
                        Hub.ShowSystemMessageType2("UI_NoEquipToMerge_Text", SystemMessages.UsualSeconds);
                },
                () => ChangeRow(_row.Clear)
            )
        );
    }

    /// <param name="before">The ids of the pieces that were there before the merges.</param>
    void ShowMade(HashSet<string> before)
    {
        ChangeRow(_row.Clear);
        Hub.rewards.Show([
            .. Equipment
                .Inventory.Where(piece => !before.Contains(piece.InstanceID))
                .CountBy(static piece => piece.Data.itemID)
                .Select(static made => new RewardPopup.RewardItemData((ItemIDType)made.Key, made.Value)),
        ]);
    }
}
