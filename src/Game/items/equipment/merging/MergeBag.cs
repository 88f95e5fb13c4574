/// <summary>
/// The bag below the anvil. It holds all pieces but those on the anvil, and knows which of them the player has tapped.
/// </summary>
sealed class MergeBag
{
    readonly MergeUI _screen;
    readonly MergeRow _row;
    readonly List<EquipmentSlotUI> _cells = [];
    readonly EquipmentSlotVirtualGrid _grid;
    readonly NewPieces _new = new();
    List<EquipmentInstance> _sorted = [];
    bool _scrollsUp;

    public MergeBag(MergeUI screen, MergeRow row)
    {
        _screen = screen;
        _row = row;
        _grid = new(_cells);
    }

    /// <summary>The piece that was tapped; null when there is none.</summary>
    public EquipmentInstance? Selected { get; private set; }

    /// <summary>Called once, when the screen has its parts.</summary>
    public void Initialize()
    {
        _screen.filters.Changed += Filter;
        _grid.Initialize(_screen.slotContainer);
    }

    public void Refresh()
    {
        _new.TakeMerged();
        _sorted = _screen.filters.Order.Sort([.. EquipmentManager.Instance.Inventory.Where(piece => !_row.Has(piece))]);
        _grid.ShowBag(_sorted, _screen.titleText, ShowCell, _scrollsUp);
        _scrollsUp = false;
        _screen.filters.ShowApplied();
    }

    /// <summary>Marks the piece, and lets the screen describe it. Null lays the last one back.</summary>
    public void Select(EquipmentInstance? piece)
    {
        Selected = piece;
        if (piece is not null)
            _new.Forget(piece);
        foreach (EquipmentSlotUI cell in _cells)
        {
            bool isChosen = piece is not null && cell.Equipment?.InstanceID == piece.InstanceID;
            cell.SetHighlight(isChosen);
            if (isChosen)
                cell.SetNewItemPinVisible(false);
        }
        _screen.ShowPanels();
    }

    /// <summary>Finds the tapped piece again by its id, since all pieces may have been created anew.</summary>
    public void FindAgain() => Selected = EquipmentManager.Instance.FindOwnedEquipment(Selected?.InstanceID);

    /// <summary>The next refresh begins at the top, and with no piece tapped.</summary>
    public void BeginAnew()
    {
        Selected = null;
        _scrollsUp = true;
    }

    public void ForgetNew() => _new.Clear();

    void ShowCell(EquipmentSlotUI cell, EquipmentInstance piece)
    {
        cell.ShowInBag(
            piece,
            tapped => Select(tapped.InstanceID == Selected?.InstanceID ? null : tapped),
            isDimmed: _screen.filters.Order.IsDimmed(piece),
            isChosen: piece.InstanceID == Selected?.InstanceID,
            isNew: _new.Has(piece)
        );
        // Behind the result the burst couldn't be seen.
        if (!_screen.resultPanel.IsShown && _new.See(piece))
            cell.PlayCombineSuccessFx(piece.CurrentRarity);
    }

    void Filter(bool choosesFirst)
    {
        BeginAnew();
        Refresh();
        Select(choosesFirst ? _sorted.FirstOrDefault() : null);
    }
}
