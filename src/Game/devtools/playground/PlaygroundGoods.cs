/*
 * Fills a shop tile from an item and hands a drop on to the PlaygroundShop above it, which does
 * the swap.
 */
using Engine;

/// <summary>One thing in the shop. Dropped on another one, it changes places with it.</summary>
public sealed class PlaygroundGoods : Component
{
    public required Image frame,
        icon;
    public required Text price;
    public required Picture common,
        rare,
        legend;

    public void Show(Item item)
    {
        icon.picture = item.itemIcon;
        frame.picture = item.displayRarity switch
        {
            < ItemRarity.Rare => common,
            < ItemRarity.Legend => rare,
            _ => legend,
        };
        // The price is made up from the id and stays the same for each item: id 215 gives 35 * 10
        // + 50 = 400.
        price.Value = $"<sprite=icons/coin>{item.itemID % 90 * 10 + 50}";
    }

    protected override void Created() =>
        Object.Need<Draggable>().Dropped += under => Object.NeedInParents<PlaygroundShop>().Swap(Object, under);
}
