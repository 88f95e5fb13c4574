/*
 * Prepares offers on the server and opens them from the developer panel in the camp. The
 * constructor signs in, opens the store and waits for the camp. PrepareAll then makes the player a
 * developer and prepares the offers, and CloseFirstOffer clears away the one that opens by itself,
 * so that a test begins with no popup in the way.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>The page where a developer opens any offer, in the camp of the real game, with the real server.</summary>
public sealed class CommerceQaTests : IDisposable
{
    readonly OwnServer _server = new(store: StoreMode.Trial);
    readonly GameDriver _driver;

    public CommerceQaTests()
    {
        _driver = GameDriver.Start("1.Game", server: _server);
        _driver.SignIn();
        _driver.Ask(_ => _driver.Find<IAPManager>().TryOpenStoreAsync());
        // The hero is still on his way into the camp. What is prepared until he arrives can open there by itself.
        _driver.StepUntil(() => _driver.Find<GameManager>().CurrentState == GameManager.GameState.Camp, 30);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void An_ordinary_player_is_refused()
    {
        // PrepareAll has not run here, so the server still takes the player for an ordinary one.
        BackendApiException refusal = Assert.Throws<BackendApiException>(() =>
            _driver.Ask(static _ => CommerceQaService.PrepareAsync("limited_package_epicequip"))
        );
        Assert.Equal("PERMISSION_DENIED", refusal.Code);
    }

    [Fact]
    public void For_a_developer_all_but_the_second_pass_open()
    {
        string[] all = PrepareAll();
        // Two of the products cannot be prepared. The second pass is not one of them: it is
        // prepared, and refused later, when it is to be opened.
        Assert.Equal(CommerceQaService.ProductIds.Count - 2, all.Length);
        Assert.Equal(
            ["astra_pass_2: cheat.qa.no_second_pass"],
            all.Select(static product => (product, reason: CommerceQaService.GetOpenBlockReason(product)))
                .Where(static one => one.reason is not null)
                .Select(static one => $"{one.product}: {one.reason}")
        );
    }

    [Theory]
    [InlineData(Key.Escape, false)]
    [InlineData(Key.F1, false)]
    [InlineData(Key.None, true)]
    public void Whoever_leaves_the_page_does_not_want_the_offer_any_more(Key leaves, bool opens)
    {
        const string Offer = "limited_package_refill_shine";
        PrepareAll();
        CloseFirstOffer();
        // Set after the preparation, to leave a gap between the wish to open and the answer in
        // which the player can leave.
        _driver.Server.DelaySeconds = 0.2;
        _driver.PressInPanel(Key.F11, $"cheat.qa.{Offer}");
        _driver.PressInPanel(Key.F11, "cheat.qa.open");
        if (leaves != Key.None)
            _driver.Press(leaves);
        // Long enough for the late answer to arrive, so a popup that comes after leaving would be
        // seen.
        _driver.Run(4);
        Assert.Equal(opens, UIManager.Instance.CurrentOpenPopup is LimitedPackagePopupUI);
        if (!opens)
            return;
        _driver.Find<CheatManager>().SetActivePanel(CheatPanelKind.None);
        _driver.Run(0.5f);
        Assert.True(Popups.Get<LimitedPackagePopupUI>().IsShowingPackage(Offer));
        // One popup blocks the next, even for an offer that is prepared.
        Assert.Equal("cheat.qa.other_popup", CommerceQaService.GetOpenBlockReason("astra_pass_1"));
    }

    [Fact]
    public void What_the_server_does_not_prepare_stays_closed()
    {
        PrepareAll();
        CloseFirstOffer();
        // Names the one call that is to fail, and the line below makes it a refusal. It comes
        // after PrepareAll, which needs the same service to work.
        _driver.Server.Troubled = ["devPrepareCommerceQa"];
        _driver.Server.IsRefusing = true;
        _driver.PressInPanel(Key.F11, "cheat.qa.agree");
        _driver.PressInPanel(Key.F11, "cheat.qa.prepare");
        _driver.Run(4);
        _driver.FindInPanel("cheat.qa.refused");
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    /// <summary>The player becomes a developer, and the server offers him all that can be offered.</summary>
    string[] PrepareAll()
    {
        (string uid, int account) = (AuthRuntimeContext.Uid, AccountScopedCacheCoordinator.CurrentGeneration);
        _driver.Ask(async ct =>
        {
            // The server has to know the developer first. The channel asked for next carries the
            // new right to the client, and CanPrepare is asked after that.
            await _server.MarkDeveloper(uid);
            ReleaseChannelContext.ApplyFromDto(
                new() { releaseChannel = (await BackendClients.Auth.SetMyReleaseChannelAsync(ct)).releaseChannel }
            );
        });
        string[] all = [.. CommerceQaService.ProductIds.Where(CommerceQaService.CanPrepare)];
        foreach (string product in all)
            Assert.True(_driver.Ask(_ => CommerceQaService.PrepareAsync(product)).ok, product);
        // Null is the good answer here. The account noted at the start must still be the current
        // one.
        Assert.Null(_driver.Ask(_ => CommerceQaService.RefreshAsync(uid, account)));
        return all;
    }

    /// <summary>One of the prepared offers opens by itself.</summary>
    void CloseFirstOffer()
    {
        // Waits for the end of the transition as well, so that Close meets a popup that is fully
        // open.
        _driver.StepUntil(
            static () => UIManager.Instance is { CurrentOpenPopup: not null, IsTransitioning: false },
            10
        );
        UIManager.Instance.CurrentOpenPopup.Close();
        _driver.Run(1);
    }
}
