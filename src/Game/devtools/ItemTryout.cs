using Engine;

/// <summary>Shows a piece of equipment or a stone that can be tapped.</summary>
public sealed class ItemTryout : Component
{
    public required Image frame,
        icon;
    public required Text steps;
    public required Box keep;

    /// <summary>One for each rarity, in their order.</summary>
    public required Picture[] frames;

    public event Action<object?>? Tapped;

    object? _shown;

    /// <param name="piece">Null for an empty place.</param>
    /// <param name="more">A text below it.</param>
    public void Show(EquipmentInstance? piece, string more = "") =>
        Show(
            piece,
            piece?.Data,
            piece?.CurrentRarity ?? default,
            piece is { IsProtected: true },
            new string('★', piece?.Data.tier ?? 0) + more
        );

    /// <inheritdoc cref="Show(EquipmentInstance?, string)"/>
    public void Show(StoneInstance? stone, string more = "") =>
        Show(stone, stone?.Data, stone?.CurrentRarity ?? default, stone is { IsProtected: true }, more);

    protected override void Created() => Object.Need<Button>().Clicked += () => Tapped?.Invoke(_shown);

    void Show(object? shown, Item? item, ItemRarity rarity, bool isProtected, string below)
    {
        _shown = shown;
        frame.Object.IsOn = icon.Object.IsOn = item is not null;
        keep.Object.IsOn = isProtected;
        steps.Value = below;
        if (item is null)
            return;
        frame.picture = frames[(int)rarity];
        icon.picture = item.itemIcon;
    }
}
