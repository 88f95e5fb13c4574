using Engine;

/// <summary>
/// The tray of the table. It has a cell for each stone that isn't set, the best one first, and then empty cells.
/// </summary>
sealed class StoneTray
{
    const int LeastCells = 100,
        Columns = 5;

    readonly Rows _rows;
    readonly ChosenStone _chosen;
    readonly Action<StoneInstance?> _select;

    /// <summary>What each cell shows, in order; null for an empty one.</summary>
    readonly List<StoneInstance?> _stones = [];

    /// <summary>The cells that were ever seen. They are used again for other stones.</summary>
    readonly List<StoneInventorySlotUI> _cells = [];

    /// <summary>The stones that are marked as new until the player taps them or leaves.</summary>
    readonly HashSet<string> _new = [];

    /// <param name="select">Called when a cell is tapped, with null for an empty one.</param>
    public StoneTray(Rows rows, ChosenStone chosen, Action<StoneInstance?> select)
    {
        (_rows, _chosen, _select) = (rows, chosen, select);
        rows.Show<StoneInventorySlotUI, StoneInstance?>(_stones, Bind);
    }

    static StoneManager Stones => StoneManager.Instance;

    public StoneInstance? Best => _stones.FirstOrDefault();

    /// <summary>
    /// Sorts the stones anew. They are seen after <see cref="Refresh"/>, since the selected one has to be found again
    /// before.
    /// </summary>
    /// <param name="leastCells">Counts only above <see cref="LeastCells"/>.</param>
    public void Sort(int leastCells)
    {
        TakeNewMarks();
        _stones.Clear();
        _stones.AddRange(
            Stones
                .Inventory.OrderByDescending(static stone => stone.CurrentRarity)
                .ThenBy(static stone => stone.Data.Name, StringComparer.Ordinal)
        );
        int least = Math.Max(leastCells, LeastCells),
            cells = least + Math.Max(0, (_stones.Count - least + Columns - 1) / Columns) * Columns;
        while (_stones.Count < cells)
            _stones.Add(null);
    }

    public void Refresh() => _rows.Refresh();

    /// <summary>Called when another stone was selected, or none.</summary>
    public void ShowMarks()
    {
        foreach (StoneInventorySlotUI cell in _cells)
            ShowMarks(cell);
    }

    public void ForgetNew() => _new.Clear();

    /// <summary>Null when the stone isn't in sight.</summary>
    public StoneInventorySlotUI? CellOf(StoneInstance stone) =>
        _cells.Find(cell => cell.IsActive && cell.Stone?.InstanceID == stone.InstanceID);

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
        ShowMarks(cell);
    }

    void ShowMarks(StoneInventorySlotUI cell)
    {
        cell.SetHighlight(_chosen.Is(cell.Stone));
        cell.SetNewItemPinVisible(cell.Stone is { } shown && _new.Contains(shown.InstanceID));
    }

    void Choose(StoneInstance stone)
    {
        _new.Remove(stone.InstanceID);
        _select(stone);
    }

    void ChooseNothing(StoneInventorySlotUI cell)
    {
        _select(null);
        cell.SetHighlight(true);
    }

    /// <summary>New stones stay marked during this visit. The save forgets them now.</summary>
    void TakeNewMarks()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.HasPendingStoneInventoryPin())
            return;
        List<string> ids = save.GetPendingStoneInventoryInstanceIds();
        // Older saves only say that something is new, so all stones are marked.
        _new.UnionWith(ids.Count > 0 ? ids : Stones.Inventory.Select(static stone => stone.InstanceID));
        save.ClearPendingStoneInventoryPin();
    }
}
