using Engine;

/// <summary>A place in the bag: the cell of the equipment, with a thing and how many of it.</summary>
public sealed class CollectionSlotUI : Component
{
    const int ShortFrom = 100_000,
        Million = 1_000_000;

    public required EquipmentSlotUI cell;

    CollectionEntry? _shown;

    /// <summary>Null for an empty place.</summary>
    Action? _tap;

    public Item? ItemData => _shown?.Item;
    public string? TimedBatchId => _shown?.TimedBatchId;

    /// <summary>Rounded from a hundred thousand on: 123,456 is 123.5K.</summary>
    public static string FormatQuantity(int quantity) =>
        quantity < 0 ? "0"
        : quantity < ShortFrom ? quantity.ToString("N0", Texts.Writing)
        : quantity < Million ? In(quantity, 1000) + "K"
        : In(quantity, Million) + "M";

    /// <param name="entry">Null for an empty place.</param>
    public void Show(CollectionEntry? entry, bool isChosen, Action<CollectionEntry> tapped)
    {
        _shown = entry;
        _tap = entry is null ? null : () => tapped(entry);
        // Demos find the cell by this name, in a window of any size.
        Object.Name = entry?.Item.Name ?? "empty";
        if (entry is null)
        {
            cell.SetEmpty();
            return;
        }
        cell.Setup(entry.Item, entry.Item.displayRarity, entry.Count);
        // Players look into the bag to see exact numbers, so these are shortened later than elsewhere.
        cell.countText.Value = FormatQuantity(entry.Count);
        cell.SetButtonInteractableState(true);
        SetHighlight(isChosen);
    }

    public void SetHighlight(bool isChosen) => cell.SetHighlight(isChosen);

    /// <summary>Chooses the thing in this cell, as a tap does.</summary>
    public void Choose() => _tap?.Invoke();

    protected override void Created() => cell.button.Authored += Choose;

    static string In(int quantity, int unit) =>
        Math.Round((decimal)quantity / unit, 1, MidpointRounding.AwayFromZero).ToString("0.#", Texts.Writing);
}
