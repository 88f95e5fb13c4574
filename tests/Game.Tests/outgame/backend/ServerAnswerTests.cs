using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class ServerAnswerTests : IDisposable
{
    const string Pays = "gameWalletMutateCurrency";
    const int AtFirst = 300,
        Price = 20;

    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");

    public ServerAnswerTests() => _driver.SignIn();

    long Gems =>
        _driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries.Single(entry => entry.currency == "StarGem").amount;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whatever_happens_there_is_an_answer_and_it_is_one_of_three()
    {
        ServerAnswer<WalletMutateCurrencyResponse> granted = Pay(Price);
        Assert.Equal(
            (true, null, false, false),
            (granted.Granted is { ok: true }, granted.Refused, granted.IsUnanswered, granted.IsForAnother)
        );

        // A refusal may still say how things stand.
        ServerAnswer<WalletMutateCurrencyResponse> tooDear = Pay(AtFirst);
        Assert.Equal(
            (true, true, false, true),
            (
                tooDear.Granted is null,
                tooDear.Refused is not null,
                tooDear.IsUnanswered,
                tooDear.Said?.entries is not null
            )
        );

        _driver.Server.IsRefusing = true;
        ServerAnswer<WalletMutateCurrencyResponse> refused = Pay(1);
        Assert.Equal((true, true, false), (refused.Granted is null, refused.Refused is not null, refused.IsUnanswered));
        _driver.Server.IsRefusing = false;

        _driver.Server.IsCut = true;
        ServerAnswer<WalletMutateCurrencyResponse> lost = Pay(2);
        Assert.Equal(
            (null, null, true, true, Refusals.Unanswered),
            (lost.Granted, lost.Refused, lost.IsUnanswered, lost.IsOffline, lost.Sentence)
        );
    }

    [Fact]
    public void An_answer_for_the_account_before_is_none()
    {
        _driver.Server.DelaySeconds = 1;
        Task<ServerAnswer<WalletBalancesResponse>> asked = BackendClient.Ask(
            BackendClients.Wallet.GetBalancesAsync(CancellationToken.None)
        );
        _driver.Run(0.5f);
        AccountScopedCacheCoordinator.ClearAll();
        ServerAnswer<WalletBalancesResponse> answer = _driver.Ask(_ => asked);
        Assert.Equal((null, null, true, true), (answer.Said, answer.Refused, answer.IsUnanswered, answer.IsForAnother));
    }

    [Fact]
    public void A_refusal_says_nothing_of_an_earlier_payment_that_nobody_has_answered()
    {
        (_driver.Server.Troubled, _driver.Server.LostAnswers) = ([Pays], 1);
        Assert.True(Pay(Price).IsUnanswered);
        _driver.Server.IsRefusing = true;
        Assert.NotNull(Pay(Price).Refused);
        _driver.Server.IsRefusing = false;
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - Price, Gems);
        Assert.NotNull(Pay(Price).Granted);
        Assert.Equal(AtFirst - 2 * Price, Gems);
    }

    ServerAnswer<WalletMutateCurrencyResponse> Pay(int price) =>
        _driver.Ask(_ =>
            BackendClient.Pay(
                new WalletMutateCurrencyRequest
                {
                    currency = "StarGem",
                    delta = -price,
                    reason = "Revive",
                },
                BackendClients.Wallet.MutateCurrencyAsync
            )
        );
}
