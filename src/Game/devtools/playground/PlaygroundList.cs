/*
 * Tries out how a list and a pay button cope with a server in different moods. A chosen tab goes
 * to Ask, which first sets the disturbance on the shared ServerLine through Trouble and then lets
 * Faces load and show the offers. Disabled lifts the disturbance again, as the line outlives this
 * popup.
 */
using Engine;
using OutGame.Backend;

/// <summary>
/// A list that asks the server, with buttons that pay. Its tabs make the server quick, slow, empty, unwilling or
/// absent.
/// </summary>
public sealed class PlaygroundList : PopupUI
{
    const int Gems = 20;
    const float SlowSeconds = 3,
        MessageSeconds = 1.5f;

    public required Tabs tabs;
    public required Rows offers;
    public required Faces faces;
    public required PayButton pay;

    /// <summary>
    /// The calls behind the list, its exchanges and the pay button. A call added to this popup must
    /// be named here too, or the tabs won't disturb it.
    /// </summary>
    static readonly IReadOnlyList<string> _asked =
    [
        "gameShopGetExchangeShopConfig",
        "gameShopExecuteExchange",
        "gameWalletMutateCurrency",
    ];

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        base.Created();
        // The tab's index is cast straight to ListFace, so the tabs must stand in the order of
        // that enum.
        tabs.Chosen += tab => Ask((ListFace)tab);
        pay.WhenPressed(
            static () =>
                new WalletMutateCurrencyRequest
                {
                    currency = "StarGem",
                    delta = -Gems,
                    reason = "playground",
                },
            BackendClients.Wallet.MutateCurrencyAsync,
            static (_, _) => PopupCanvasManager.Instance.ShowSystemMessageType2("playground.paid", MessageSeconds)
        );
    }

    protected override void OnOpen()
    {
        tabs.Choose(0);
        Ask(ListFace.None);
    }

    protected override void Disabled()
    {
        base.Disabled();
        Trouble(ListFace.None);
    }

    void Ask(ListFace face)
    {
        Trouble(face);
        // The empty tab still asks the server and only then drops the answer. An answer without
        // pages gives null, which differs from an empty list. Each row gets AskAgain, so that it
        // can have the list loaded anew.
        faces.Ask(
            offers,
            static ct => BackendClients.Shop.GetExchangeShopConfigAsync(forceRefresh: true, ct),
            answer =>
                face == ListFace.Empty
                    ? []
                    : answer
                        .pages?.Where(static page => page.shopType == ExchangePage.UniversalFragments)
                        .SelectMany(PlaygroundOffer.Of)
                        .ToList(),
            (PlaygroundOffer row, (ShopExchangeShopItemFb Cost, ShopExchangeShopItemFb Gain) offer) =>
                row.Show(offer.Cost, offer.Gain, faces.AskAgain)
        );
    }

    /// <summary>Disturbs only the calls of this list. What else waits for the server must not be refused.</summary>
    static void Trouble(ListFace face)
    {
        // Every setting is written on each call, so nothing of the previous tab stays on, and None
        // clears them all.
        Line.Troubled = _asked;
        Line.DelaySeconds = face == ListFace.Waiting ? SlowSeconds : 0;
        Line.IsRefusing = face == ListFace.Failed;
        Line.IsCut = face == ListFace.Offline;
    }
}
