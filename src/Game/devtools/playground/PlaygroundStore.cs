/*
 * Lists the products of the store, one PlaygroundWare each, above a line with the star gems and
 * the number of open orders. Co_Open prepares account, currencies, shop and store in that order,
 * then shows the list. While enabled, it listens for changes and draws itself again.
 */
using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>
/// All that the store sells, to buy it and see what comes of it. With "--developer" it can be tried out.
/// </summary>
public sealed class PlaygroundStore : Component
{
    public required Rows wares;
    public required Text state;

    /// <summary>
    /// Made on first use and then kept, so Enabled and Disabled work on the same listener.
    /// </summary>
    StoreChanges Changes => field ??= new(Show);

    static IEnumerable<string> Products =>
        IAPManager.FixedCurrencyProductIds.Concat(IAPManager.Instance.Catalog.All.Select(static package => package.Id));

    protected override void Enabled()
    {
        Changes.Listen();
        ShopManager.Instance.Members.Changed += Show;
        UserCurrencyManager.Instance.OnStarGemChanged += Count;
    }

    protected override void Started() => Run(Co_Open());

    /// <summary>
    /// Must undo each subscription of Enabled, or the managers would go on calling a disabled
    /// screen, and twice after it returns.
    /// </summary>
    protected override void Disabled()
    {
        Changes.Leave();
        ShopManager.Instance.Members.Changed -= Show;
        UserCurrencyManager.Instance.OnStarGemChanged -= Count;
    }

    IEnumerator Co_Open()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return ShopManager.Instance.Initialize();
        yield return IAPManager.Instance.TryOpenStoreAsync();
        Show();
    }

    void Show()
    {
        wares.Show(Products.ToList(), (PlaygroundWare row, string product) => row.Show(product));
        Count(0);
    }

    /// <summary>
    /// The argument is only there to fit the event; the gems are read from the manager, so Show can
    /// pass 0.
    /// </summary>
    void Count(int _) =>
        state.Show(
            "store.state",
            UserCurrencyManager.Instance.StarGem,
            Products.Count(IAPManager.HasPendingFetchedOrder)
        );
}
