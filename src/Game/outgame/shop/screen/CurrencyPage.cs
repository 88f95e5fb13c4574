using Engine;
using OutGame.IAP;

/// <summary>Stones for star gems, and star gems themselves. Without a store only the stones are there.</summary>
public sealed class CurrencyPage : Component
{
    static readonly TimeSpan _freshFor = TimeSpan.FromHours(6);

    /// <summary>
    /// The shelf with all goods, and the one with the stones alone on larger cards. Both hold the same stones.
    /// </summary>
    public required Box shelf,
        few;

    readonly List<StorePack> _packs = [];
    Task? _asking;

    /// <summary>What is sold for money.</summary>
    public IReadOnlyList<StorePack> Packs => _packs;

    StoreChanges Changes => field ??= new(Show);

    protected override void Created() => Object.GetAllInChildren(_packs, alsoInactive: true);

    protected override void Enabled()
    {
        Changes.Listen();
        Show();
        if (!IAPManager.SellsStarGems || _asking is { IsCompleted: false })
            return;
        _asking = AskForFirstPurchases();
        _asking.Watch("asking which packs were bought before");
    }

    protected override void Disabled() => Changes.Leave();

    void Show()
    {
        foreach (StorePack pack in _packs)
            pack.Show();
        bool isAnySold = _packs.Exists(static pack => pack.Object.IsOn);
        shelf.Object.IsOn = isAnySold;
        few.Object.IsOn = !isAnySold;
    }

    async Task AskForFirstPurchases()
    {
        GemPacks bought = SaveLoadDataManager.Instance.GemPacks;
        if (!bought.ShouldAskServer(_freshFor))
            return;
        await bought.Read();
        if (IsActive)
            Show();
    }
}
