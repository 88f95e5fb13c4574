using Engine;
using OutGame.Backend;
using Xunit;

public sealed class PaymentsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public PaymentsTests() => _driver.SignIn();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// If a key served longer, the next purchase of the same thing would only get the answer to this one.
    /// </summary>
    [Theory]
    [InlineData(true, 0, true)]
    [InlineData(true, 9, true)]
    [InlineData(true, 11, false)]
    [InlineData(false, 0, false)]
    public void A_key_serves_for_ten_minutes_or_until_it_has_bought_something(
        bool isLost,
        int minutesLater,
        bool isSame
    )
    {
        string first = Buy(isLost);
        DailyResetPolicy.ApplyServerHeaders(
            "1:0",
            $"{DailyResetPolicy.NowUtcMs + minutesLater * 60_000}",
            BackendEndpoints.Url("any")
        );
        Assert.Equal(isSame, first == Buy(isLost: false));
        Assert.NotEqual(first, Buy(isLost: false));
    }

    string Buy(bool isLost)
    {
        var wish = new WalletMutateCurrencyRequest
        {
            currency = "StarGem",
            delta = -5,
            reason = "test",
        };
        Payment payment = Game.Own<Payments>().Open(wish);
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        _driver.Server.LostAnswers = isLost ? 9 : 0;
        _driver.Ask(_ =>
            Game.Own<Payments>()
                .Pay(
                    payment,
                    () => BackendClients.Wallet.MutateCurrencyAsync(wish, CancellationToken.None),
                    showLoading: false
                )
        );
        return payment.Key;
    }
}
