using Engine;
using OutGame.Backend;

/// <summary>
/// In the camp of the real game: gives star seeds and opens the screens that spend them. The server wouldn't accept
/// such seeds, so it is cut off first.
/// </summary>
public sealed class SeedsTryout : Tryout
{
    const int Seeds = 20_000,
        Levels = 44;

    protected override void Created()
    {
        On("seeds", Key.S, GiveSeeds);
        On("levels", Key.L, static () => SetLevels(Levels));
        On("none", Key.N, static () => SetLevels(0));
        On("astra", Key.O, static () => PopupCanvasManager.Instance.OpenAstraPopup());
        On("heroes", Key.H, static () => RaiseHeroes().Watch("raising heroes"));
        On("codex", Key.C, static () => PopupCanvasManager.Instance.OpenBlessDictionaryPopup());
    }

    /// <summary>
    /// Works only before seeds have cut the server off, and only with a server for developers. It also marks half of
    /// all blessings as discovered.
    /// </summary>
    static async Task RaiseHeroes()
    {
        const int Pieces = 100;
        foreach (Bless blessing in Game.Of<Content>().All<Bless>().Where(static one => one.itemID % 2 == 0))
            SaveLoadDataManager.Instance.MarkBlessingDiscovered(blessing.itemID);
        // These two are there from the beginning, so they can be raised.
        foreach (
            (PlayerType hero, ItemIDType piece) in ((PlayerType, ItemIDType)[])
                [(PlayerType.Warrior, ItemIDType.FragmentBronik), (PlayerType.Mage, ItemIDType.FragmentBelfa)]
        )
            if (await CheatGifts.Grant(piece, Pieces) == GiftOutcome.Given)
                await BackendClient.Ask(
                    HeroPurchases.Raise(HeroPurchases.Raising(hero, level: 0), CancellationToken.None)
                );
    }

    static void GiveSeeds()
    {
        Game.Of<ServerConnection>().Line.IsCut = true;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ApplyWalletServerCache(
            starGem: null,
            crystalStones: null,
            starSeed: save.Server.starSeed + Seeds,
            grindstone: null,
            phantasmStone: null,
            save: true
        );
        UserCurrencyManager.Instance.RefreshCurrencyUI();
    }

    static void SetLevels(int levels)
    {
        ServerAuthorityData server = SaveLoadDataManager.Instance.Server;
        server.astraAttackLevel = levels;
        server.astraHpLevel = levels;
        if (GameManager.Instance.ActivePlayer?.AttributeSystem is { } stats)
            AstraManager.Instance.ApplyPermanentUpgradesTo(stats);
    }
}
