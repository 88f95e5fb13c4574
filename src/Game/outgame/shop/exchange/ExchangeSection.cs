using Engine;

/// <summary>The offers of a page, two in a row.</summary>
public sealed class ExchangeSection : Component
{
    public required Text title;
    public required Box offers;
    public required Template slot;

    readonly List<ExchangeSlot> _slots = [];

    /// <param name="name">The key of a title; null for the chosen page, whose tab bears its name.</param>
    public void Show(ExchangeShopPageData page, string? name, Action<ExchangeSlot> tapped)
    {
        title.Object.IsOn = name is not null;
        if (name is not null)
            title.Show(name);
        int shown = 0;
        foreach ((ExchangeShopItemData cost, ExchangeShopItemData reward) in page.Offers)
        {
            if (shown == _slots.Count)
                _slots.Add(slot.Copy(offers.Object).Need<ExchangeSlot>());
            _slots[shown].Object.IsOn = true;
            _slots[shown++].Show(page, cost, reward, tapped);
        }
        for (int i = shown; i < _slots.Count; i++)
            _slots[i].Object.IsOn = false;
    }
}
