using Engine;
using OutGame.Backend;
using Xunit;

public sealed class PaymentsTests : IDisposable
{
    readonly ForgetfulFiles _disk = new();
    readonly GameDriver _driver;

    public PaymentsTests()
    {
        _driver = GameDriver.Start("ground", files: _disk);
        _driver.SignIn();
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>Without the field, the server would take a lost request and its second try for two.</summary>
    [Fact]
    public void Each_request_that_pays_has_a_field_for_its_key()
    {
        HashSet<Type> requests = new TypeArguments(typeof(Payments).Assembly).Of(
            typeof(Payments).GetMethod(nameof(Payments.Open))
        );
        Assert.Contains(typeof(WalletBuyShopItemRequest), requests);
        Assert.DoesNotContain(requests, static request => request.GetField("idempotencyKey") is null);
    }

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
        LetPass(minutesLater);
        Assert.Equal(isSame, first == Buy(isLost: false));
        Assert.NotEqual(first, Buy(isLost: false));
    }

    /// <summary>The second try may have been the one that was paid.</summary>
    [Fact]
    public void A_key_serves_for_ten_minutes_from_the_last_try_on()
    {
        string first = Buy(isLost: true);
        for (int tries = 0; tries < 2; tries++)
        {
            LetPass(9);
            Assert.Equal(first, Buy(isLost: true));
        }
    }

    /// <summary>He closes his laptop while he pays, and reads half an hour later that he can try again.</summary>
    [Fact]
    public void A_key_serves_for_ten_minutes_after_a_try_during_which_the_machine_has_slept()
    {
        string first = Buy(isLost: true, minutesAsleep: 30);
        Assert.Equal(first, Buy(isLost: false));
    }

    /// <summary>
    /// He needs no more gems to hear what he has bought. Anything else he can only buy with what he has left, even for
    /// a smaller price. After ten minutes, the same would be paid anew.
    /// </summary>
    [Fact]
    public void Without_an_answer_only_the_same_payment_needs_no_more_gems()
    {
        Buy(isLost: true);
        _driver.Server.LostAnswers = 0;
        ReadPurse();
        _driver.SpendElsewhere(UserCurrencyManager.Instance.StarGem);
        ReadPurse();
        Assert.Equal(0, UserCurrencyManager.Instance.StarGem);
        Assert.Equal((true, false, false), (CanPay(5, "test"), CanPay(1, "test"), CanPay(5, "another")));
        LetPass(11);
        Assert.False(CanPay(5, "test"));
    }

    [Fact]
    public void A_payment_that_the_disk_cannot_note_is_not_sent()
    {
        _driver.FinishSaving();
        _disk.CallsLeft = 0;
        Buy(isLost: false);
        _disk.CallsLeft = int.MaxValue;
        _driver.Log.Errors.Clear();
        Assert.Equal(0, Asked());
        Buy(isLost: false);
        Assert.Equal(1, Asked());

        int Asked() => _driver.Server.Calls.Count(static call => call.Function == "gameWalletMutateCurrency");
    }

    void ReadPurse() => _driver.Ask(static _ => UserCurrencyManager.Instance.Currencies.Read());

    bool CanPay(int gems, string reason)
    {
        var price = new Price(ItemIDType.StarGem, gems);
        return _driver.Ask(_ => price.CanBePaid(isUnheard: CurrencyPurse.IsUnheard(price, reason)));
    }

    string Buy(bool isLost, int minutesAsleep = 0)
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
        Task paid = Game.Own<Payments>()
            .Pay(
                payment,
                () => BackendClients.Wallet.MutateCurrencyAsync(wish, CancellationToken.None),
                showLoading: false
            );
        if (minutesAsleep > 0)
            LetPass(minutesAsleep);
        _driver.Ask(_ => paid);
        return payment.Key;
    }

    /// <summary>The game learns the time from the server.</summary>
    static void LetPass(int minutes) =>
        DailyResetPolicy.ApplyServerHeaders(
            "1:0",
            $"{DailyResetPolicy.NowUtcMs + minutes * 60_000}",
            BackendEndpoints.Url("any")
        );
}
