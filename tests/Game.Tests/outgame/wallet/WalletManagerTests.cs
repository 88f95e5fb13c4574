/*
 * Checks WalletManager against a server double that answers at once and keeps what it was asked.
 * The constructor puts that double in place before signing in, so the wallet's requests reach it
 * and the tests can compare the calls and their bodies. Two tests use no prepared answer: one
 * raises a balance change directly, the other pauses the game.
 */
using OutGame.Backend;
using Xunit;

public sealed class WalletManagerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly InstantServer _server = new();
    readonly WalletManager _wallet;

    public WalletManagerTests()
    {
        _driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        FirebaseHttpClient.SetInstanceForTests(_server);
        _driver.SignIn("a");
        _wallet = _driver.Find<WalletManager>();
    }

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(WalletRefreshReason.BootPreload, true, "walletGetBalances walletGetSatiety walletGetKeys")]
    [InlineData(WalletRefreshReason.DebugTool, true, "walletGetBalances")]
    [InlineData(WalletRefreshReason.SatietyRegenExpired, true, "walletGetSatiety")]
    [InlineData((WalletRefreshReason)9, false, "")]
    public void Each_reason_reads_what_it_concerns(WalletRefreshReason reason, bool isKnown, string asked)
    {
        Assert.Equal(isKnown, _driver.Ask(_ => _wallet.RefreshAsync(reason)));
        Assert.Equal(asked, _server.Asked);
    }

    [Theory]
    [InlineData("StarGem", -5, true)]
    [InlineData("Grindstone", 0, true)]
    [InlineData("stargem", 5, false)]
    public void A_currency_is_changed_by_its_own_name(string currency, int delta, bool isChanged)
    {
        // The answer names both balances, so one change updates both, whatever the delta was. The
        // name must match in case too: "stargem" is refused and both stay 0. A reason of null is
        // sent as "WalletManager".
        _server.Answer(
            """{"ok":true,"entries":[{"currency":"StarGem","amount":7},{"currency":"Grindstone","amount":3}]}"""
        );
        Assert.Equal(isChanged, _driver.Ask(_ => _wallet.RequestModifyAsync(currency, delta, null, null)));
        if (isChanged)
            Assert.Contains(
                $"\"currency\":\"{currency}\",\"delta\":{delta},\"reason\":\"WalletManager\"",
                _server.Requests[0].Body
            );
        Assert.Equal(isChanged ? (7, 3) : (0, 0), (_wallet.StarGem, _wallet.Grindstone));
    }

    [Fact]
    public void One_listener_that_fails_keeps_nobody_else_from_hearing()
    {
        long heard = 0;
        // Subscribed first on purpose: a plain call of the event would stop at this exception and
        // never reach the second listener.
        _wallet.OnBalanceChanged += static (_, _) => throw new InvalidOperationException();
        _wallet.OnBalanceChanged += (_, now) => heard = now;
        _wallet.NotifyBalanceChanged("StarGem", 4);
        Assert.Equal(4, heard);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Minimising_the_game_stamps_the_account()
    {
        ServerAuthorityData save = _driver.Find<SaveLoadDataManager>().Server;
        // Starting from 0 proves that the pause wrote the stamp. No step of the game runs before
        // the comparison, which is exact to the tick.
        save.lastSaveTimeTicks = 0;
        _driver.Game.Application.SetPaused(true);
        Assert.Equal(ServerTimeManager.Instance.CurrentUtcTime.Ticks, save.lastSaveTimeTicks);
    }
}
