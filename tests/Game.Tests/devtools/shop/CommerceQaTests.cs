using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;
using Server;
using Xunit;

/// <summary>A developer in the camp of the real game, with the real server.</summary>
public sealed class CommerceQaTests
{
    [Fact]
    public void Any_offer_and_the_first_pass_open_for_a_developer_and_for_nobody_else()
    {
        var server = new OwnServer(store: StoreMode.Trial);
        using GameDriver driver = GameDriver.Start("1.Game", server: server);
        driver.SignIn();
        driver.Ask(_ => driver.Find<IAPManager>().TryOpenStoreAsync());
        driver.StepUntil(
            () =>
                driver.Find<CampArrivalFlowManager>().IsIdle
                && driver.Find<GameManager>().CurrentState == GameManager.GameState.Camp,
            30
        );
        (string uid, int account) = (AuthRuntimeContext.Uid, AccountScopedCacheCoordinator.CurrentGeneration);
        Assert.Equal(
            "PERMISSION_DENIED",
            driver.Ask(async _ =>
            {
                try
                {
                    return (await CommerceQaService.PrepareAsync("limited_package_epicequip")).productId;
                }
                catch (BackendApiException refusal)
                {
                    return refusal.Code;
                }
            })
        );
        driver.Ask(async ct =>
        {
            await server.MarkDeveloper(uid);
            ReleaseChannelContext.ApplyFromDto(
                new() { releaseChannel = (await BackendClients.Auth.SetMyReleaseChannelAsync(ct)).releaseChannel }
            );
        });
        string[] all = [.. CommerceQaService.ProductIds.Where(CommerceQaService.CanPrepare)];
        Assert.Equal(CommerceQaService.ProductIds.Count - 2, all.Length);
        foreach (string product in all)
            Assert.True(driver.Ask(_ => CommerceQaService.PrepareAsync(product)).ok, product);
        Assert.Null(driver.Ask(_ => CommerceQaService.RefreshAsync(uid, account)));
        Assert.Equal(
            ["astra_pass_2: cheat.qa.no_second_pass"],
            all.Select(static product => (product, reason: CommerceQaService.GetOpenBlockReason(product)))
                .Where(static one => one.reason is not null)
                .Select(static one => $"{one.product}: {one.reason}")
        );
        // One of them opens by itself.
        driver.StepUntil(static () => UIManager.Instance is { CurrentOpenPopup: not null, IsTransitioning: false }, 10);
        UIManager.Instance.CurrentOpenPopup.Close();
        driver.Run(1);
        // Whoever closes the panel, or turns its page, doesn't want it any more.
        driver.Server.DelaySeconds = 0.2;
        foreach (Key leaves in (Key[])[Key.Escape, Key.F1, Key.None])
        {
            driver.PressInPanel(Key.F11, "cheat.qa.limited_package_refill_shine");
            driver.PressInPanel(Key.F11, "cheat.qa.open");
            if (leaves != Key.None)
                driver.Press(leaves);
            driver.Run(4);
            Assert.Equal(
                (leaves, leaves == Key.None),
                (leaves, UIManager.Instance.CurrentOpenPopup is LimitedPackagePopupUI)
            );
            driver.Find<CheatManager>().SetActivePanel(CheatPanelKind.None);
        }
        driver.Run(0.5f);
        Assert.True(Popups.Get<LimitedPackagePopupUI>().IsShowingPackage("limited_package_refill_shine"));
        Assert.Equal("cheat.qa.other_popup", CommerceQaService.GetOpenBlockReason("astra_pass_1"));
    }
}
