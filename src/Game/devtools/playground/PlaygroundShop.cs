/*
 * Fills a popup with a fixed stock of items and shows the part that passes the tab, the search
 * text and the rarity toggle. Each of these calls Fill, which rebuilds the shown list from the
 * stock. Swap changes only the shown list, so a new order lasts until the next Fill.
 */
using Engine;

/// <summary>Pages of goods that can be searched, and change places when one is dropped on another.</summary>
public sealed class PlaygroundShop : PopupUI
{
    const int Stock = 200;

    public required Tabs tabs;
    public required Rows goods;
    public required TextField search;
    public required Toggle rare;
    public required Box instead;
    public required Faces faces;

    /// <summary>
    /// The index is the number of the tab, so the order must match the tabs; null lets each
    /// category through.
    /// </summary>
    static readonly IReadOnlyList<ItemCategory?> _pages =
    [
        null,
        ItemCategory.Currency,
        ItemCategory.Material,
        ItemCategory.CharacterFragment,
    ];

    readonly List<Item> _stock = [],
        _shown = [];
    ItemCategory? _page;

    public void Swap(SceneObject one, SceneObject other)
    {
        // Objects that aren't rows of this list have no record, and the swap is then ignored.
        if (goods.RecordOf(one) is not { } from || goods.RecordOf(other) is not { } to)
            return;
        (_shown[from], _shown[to]) = (_shown[to], _shown[from]);
        goods.Refresh();
    }

    protected override void Created()
    {
        base.Created();
        Item[] items = [.. Game.Of<Content>().All<Item>().Where(item => item is not EquipmentItem)];
        // Steps of 7 mix the kinds and wrap around: 10 items come as 0, 7, 4, 1 and so on, and
        // repeat until 200 are reached.
        for (int i = 0; i < Stock; i++)
            _stock.Add(items[i * 7 % items.Length]);
        tabs.Chosen += page =>
        {
            _page = _pages[page];
            Fill();
            goods.GoTo(0);
        };
        search.Changed += _ => Fill();
        rare.Changed += _ => Fill();
        faces.Show(ListFace.Empty);
        // Comes after the handlers are attached, so that the first choice can reach them.
        tabs.Choose(0);
    }

    void Fill()
    {
        _shown.Clear();
        _shown.AddRange(
            _stock.Where(item =>
                (_page is null || item.itemCategory == _page)
                && (!rare.isSet || item.displayRarity >= ItemRarity.Rare)
                && NameOf(item).Contains(search.Written, StringComparison.CurrentCultureIgnoreCase)
            )
        );
        goods.Show(_shown, (PlaygroundGoods cell, Item item) => cell.Show(item));
        instead.Object.IsOn = _shown.Count == 0;
    }

    static string NameOf(Item item) => Game.Of<Texts>().Of(item.localizedName);
}
