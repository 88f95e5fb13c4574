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

    /// <summary>The colour of a price that is too high.</summary>
    public required Color missing;

    public required Text guideText;
    public required Group guide;
    public required Button alwaysVisibleAutoMergeButton,
        guideButton;
    public float guideFadeDuration = 0.3f;

    readonly MergeRow _row = new();
    readonly MergeBag _bag;
    readonly MergeWork _work;
    readonly BagMerge _bagMerge;
    string? _initialBase;

    public MergeUI()
    {
        _bag = new(this, _row);
        _work = new(this, _row);
        _bagMerge = new(this);
    }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static EquipmentMergeManager Merges => EquipmentMergeManager.Instance;

    public bool IsMerging => _work.IsRunning;

    /// <summary>Not the way out: one press too many after a merge must not leave the anvil.</summary>
    public override Touchable? FirstForKeys => EquipmentSlotUI.FirstInReach(slotContainer);

    /// <param name="initialBaseItem">The piece that lies on the anvil from the beginning.</param>
    public void Show(EquipmentInstance? initialBaseItem)
    {
        if (IsOpen)
            return;
        _initialBase = initialBaseItem?.InstanceID;
        filters.Reset();
        Open();
    }

    /// <summary>Panels that lie over the bag close first. The screen also closes while a merge is under way.</summary>
    public override void GoBack()
    {
        if (!resultPanel.TryClose() && !filters.TryGoBack())
            base.GoBack();
    }

    internal void FollowInventory()
    {
        // The pieces under the hammer stay there until it has fallen.
        if (IsMerging)
            return;
        _row.FindAgain();
        _bag.FindAgain();
        RefreshAll();
    }

    /// <summary>Puts all pieces on the anvil back into the bag.</summary>
    internal void ClearRow() => ChangeRow(_row.Clear);

    internal void ShowPanels()
    {
        bool hasPlan = _bag.Selected is null && _row.Base is not null;
        selectionPanel.Object.IsOn = _bag.Selected is not null;
        plan.Object.IsOn = hasPlan;
        hint.IsOn = _bag.Selected is null && !hasPlan;
        alwaysVisibleAutoMergeButton.Object.IsOn = _bag.Selected is null;
        if (_bag.Selected is { } piece)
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
        int price = _row.Price;
        topMergeButton.isPressable = autoFillButton.isPressable = !IsMerging;
        // Still to be pressed: the question says how many stones are missing, and where they come from.
        topMergeText.color = price > UserCurrencyManager.Instance.PhantasmStone ? missing : null;
        autoFillButton.Object.IsOn = canFill;
        missingText.Object.IsOn = !isComplete && !canFill;
        missingText.Show("merge.missing", _row.Missing);
        if (price > 0)
            topMergeText.Show("merge.merge_for", price);
        else
            topMergeText.Show("equipment.merge");
    }

    internal void ShowBegun()
    {
        ShowPanels();
        // The player has seen the older new pieces by now.
        _bag.ForgetNew();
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

    protected override void Created()
    {
        base.Created();
        _bag.Initialize();
        filters.Order.Fits = piece => _row.Base is null || Merges.CanUseMaterial(_row.Base, piece);
        mergeButton.Authored += PlaceSelected;
        cancelButton.Authored += () => _bag.Select(null);
        autoFillButton.Authored += () => ChangeRow(_row.Fill);
        topMergeButton.Authored += AskForMerge;
        alwaysVisibleAutoMergeButton.Authored += _bagMerge.Begin;
        guideButton.Authored += static () => Popups.Open<MergeGuide>();
        anvil.BaseTapped += ClearRow;
        anvil.MaterialTapped += material => ChangeRow(() => _row.TakeBack(material));
        resultPanel.Closed += EndMerge;
    }

    protected override void Enabled()
    {
        base.Enabled();
        Equipment.OnInventoryChanged += FollowInventory;
        UserCurrencyManager.Instance.OnPhantasmStoneChanged += FollowStones;
        guide.alpha = 0;
        _bag.BeginAnew();
        _row.Place(Equipment.FindOwnedEquipment(_initialBase));
        _initialBase = null;
        RefreshAll();
    }

    protected override void Disabled()
    {
        Equipment.OnInventoryChanged -= FollowInventory;
        UserCurrencyManager.Instance.OnPhantasmStoneChanged -= FollowStones;
        resultPanel.Hide();
        _work.Leave();
        _row.Clear();
        _bag.ForgetNew();
        SaveLoadDataManager.Instance.ClearPendingEquipmentMergePins();
        base.Disabled();
    }

    void FollowStones(int count) => ShowPanels();

    void RefreshAll()
    {
        _bag.Refresh();
        ShowRow();
        ShowPanels();
    }

    void PlaceSelected()
    {
        // When the row is complete, nothing is placed: the press only leads back to the row.
        if (_bag.Selected is { } piece)
            ChangeRow(() => _row.Place(piece));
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
        _bag.BeginAnew();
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

    void AskForMerge()
    {
        if (_row.Price > 0)
            Popups.Get<MergeQuestion>().Ask("merge.advance", _row.Price, _work.Begin);
        else if (_row.UsesEqual)
            Popups.Get<MergeQuestion>().Ask("merge.caution", 0, _work.Begin);
        else
            _work.Begin();
    }

    void EndMerge()
    {
        anvil.Rest();
        RefreshAll();
        _work.TellPower();
    }
}
