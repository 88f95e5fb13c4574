using Engine;

/// <summary>
/// Shows the bag as a grid: the pieces first, then empty cells. Only the cells in sight exist, and they are reused as
/// the bag scrolls.
/// </summary>
/// <param name="slots">Gets each cell that is made, so that the screen can mark it.</param>
public sealed class EquipmentSlotVirtualGrid(List<EquipmentSlotUI> slots)
{
    const int LeastCells = 100;

    readonly List<EquipmentInstance?> _items = [];
    Rows? _rows;
    int _columns = 1;

    // SetData sets both, and there are no cells before that.
    Action<EquipmentSlotUI, EquipmentInstance> _bindItem = null!;
    Action<EquipmentSlotUI> _bindEmpty = null!;

    public int PooledSlotCount => slots.Count;

    /// <summary>Sets the place of the grid. A second call for the same place does nothing.</summary>
    public void Initialize(Rows slotContainer)
    {
        if (_rows == slotContainer)
            return;
        _rows = slotContainer;
        _columns = slotContainer.columns;
        slots.Clear();
        slotContainer.Show<EquipmentSlotUI, EquipmentInstance?>(_items, Bind);
    }

    /// <summary>Shows a whole bag, with empty cells up to the end of its last row.</summary>
    /// <param name="title">Shows how many pieces there are. The bag has room for any number.</param>
    public void ShowBag(
        List<EquipmentInstance> pieces,
        Text title,
        Action<EquipmentSlotUI, EquipmentInstance> bindItem,
        bool resetScrollPosition
    )
    {
        int cells = Math.Max(LeastCells, (pieces.Count + _columns - 1) / _columns * _columns);
        SetData(pieces, cells, bindItem, static slot => slot.SetEmpty(), resetScrollPosition);
        title.WriteBy(() => Game.Of<Texts>().Format("UI_EquipmentCount_Name", pieces.Count));
    }

    /// <param name="requiredSlots">The number of cells, also empty ones.</param>
    public void SetData(
        IReadOnlyList<EquipmentInstance>? items,
        int requiredSlots,
        Action<EquipmentSlotUI, EquipmentInstance> bindItem,
        Action<EquipmentSlotUI> bindEmpty,
        bool resetScrollPosition
    )
    {
        _bindItem = bindItem;
        _bindEmpty = bindEmpty;
        _items.Clear();
        if (items is not null)
            _items.AddRange(items.Take(requiredSlots));
        while (_items.Count < requiredSlots)
            _items.Add(null);
        if (resetScrollPosition)
            _rows?.GoTo(0);
        _rows?.Refresh();
    }

    public void RefreshVisibleSlots() => _rows?.Refresh();

    void Bind(EquipmentSlotUI slot, EquipmentInstance? piece)
    {
        if (!slots.Contains(slot))
            slots.Add(slot);
        if (piece is not null)
            _bindItem(slot, piece);
        else
            _bindEmpty(slot);
    }
}
