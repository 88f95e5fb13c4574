/*
 * Presses the pay button of a list under slow, lost and refused answers, and checks that gems
 * leave the account once for each intended payment. The constructor signs in and opens the list;
 * each test then sets how the server behaves before it clicks. Gems asks the server itself, while
 * Message shows what the player is told, so the two can be compared. As each Ask goes to the
 * server, it is read only after the clicks have been given time to finish.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class PayButtonTests : IDisposable
{
    /// <summary>
    /// Tests count in whole payments from here: 300, then 280, 260 and 240.
    /// </summary>
    const int AtFirst = 300,
        Price = 20;

    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly PlaygroundList _list;

    public PayButtonTests()
    {
        _driver.SignIn();
        _list = Popups.Open<PlaygroundList>();
        _driver.Run(0.5f);
    }

    Component Pay => _list.pay;

    /// <summary>The gems of the account, as the server counts them.</summary>
    long Gems =>
        _driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries.Single(entry => entry.currency == "StarGem").amount;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void However_often_it_is_pressed_he_pays_once()
    {
        _driver.Server.DelaySeconds = 2;
        // The answer takes 2 seconds, so these five and the one a second later all fall into a
        // single payment: 300 - 20 = 280.
        for (int i = 0; i < 5; i++)
            _driver.Click(Pay);
        _driver.Run(1);
        Assert.True(_list.pay.IsWaiting);
        _driver.Click(Pay);
        _driver.Run(2);
        Assert.Equal(
            (false, "You have paid 20 star gems.", AtFirst - Price),
            (_list.pay.IsWaiting, _driver.Message, _driver.Find<UserCurrencyManager>().StarGem)
        );

        // The second tap of a quick finger, while the first was answered at once.
        _driver.Server.DelaySeconds = 0;
        // With no delay the button may be free again before the second click, yet the pair must
        // cost 20 and not 40: 280 becomes 260. A click a second later is meant as a new payment
        // and leads to 240.
        _driver.Click(Pay);
        _driver.Click(Pay);
        _driver.Run(1);
        Assert.Equal(AtFirst - 2 * Price, Gems);
        _driver.Click(Pay);
        _driver.Run(1);
        Assert.Equal(AtFirst - 3 * Price, Gems);
    }

    [Fact]
    public void A_lost_answer_is_no_second_payment()
    {
        const float LongestCallSeconds = 16;
        _driver.Server.Troubled = ["gameWalletMutateCurrency"];
        // The server takes the 20 gems but its answer is lost, so the account stands at 280 while
        // the player reads of a failure. The next press must settle that same payment and leave
        // 280; only the one after it pays anew, down to 260.
        _driver.Server.LostAnswers = 1;
        _driver.Click(Pay);
        _driver.Run(LongestCallSeconds);
        Assert.Equal(
            (AtFirst - Price, "The server isn't answering. Press again: you'll only pay once."),
            (Gems, _driver.Message)
        );
        _driver.Click(Pay);
        _driver.Run(1);
        Assert.Equal((AtFirst - Price, "You have paid 20 star gems."), (Gems, _driver.Message));
        _driver.Click(Pay);
        _driver.Run(1);
        Assert.Equal(AtFirst - 2 * Price, Gems);
    }

    [Fact]
    public void Each_refusal_is_one_plain_sentence()
    {
        // The first offer costs fragments, and a new account has none.
        _driver.Click(_driver.RowOf<PlaygroundOffer>(_list.offers, 0).exchange);
        _driver.Run(0.5f);
        Assert.Equal("You need more universal fragments!", _driver.Message);
        // The old message has to be gone, so that the next one read comes from the next press.
        _driver.StepUntil(() => _driver.Message.Length == 0, maxSeconds: 5);
        _driver.Server.IsRefusing = true;
        _driver.Click(Pay);
        _driver.Run(0.5f);
        Assert.Equal("That didn't work. You paid nothing.", _driver.Message);
    }

    /// <summary>A shop could open over what he does by then.</summary>
    [Fact]
    public void Whoever_has_left_is_not_led_to_what_he_lacks()
    {
        _driver.Server.DelaySeconds = 1;
        _driver.Click(_driver.RowOf<PlaygroundOffer>(_list.offers, 0).exchange);
        _driver.Run(0.5f);
        // Closed half a second in, before the answer that takes one second, so the refusal finds
        // nobody to tell.
        _list.Close();
        _driver.Run(1);
        Assert.Empty(_driver.Message);
    }

    [Fact]
    public void What_was_paid_is_taken_over_whatever_the_button_shows_by_then()
    {
        string granted = "";
        Offer("a");
        _driver.Server.DelaySeconds = 1;
        _driver.Click(Pay);
        _driver.Run(0.5f);
        Offer("b");
        _driver.Run(0.1f);
        // The first payment is still unanswered when the button already offers the second. Both
        // are answered after the list has closed, and each must grant its own: "a" for 1 gem and
        // "b" for 2, so 300 - 3 = 297.
        _driver.Click(Pay);
        _driver.Run(0.1f);
        _list.Close();
        _driver.Run(2);
        Assert.Equal(("ab", AtFirst - 3), (granted, Gems));

        void Offer(string name) =>
            _list.pay.WhenPressed(
                () =>
                    new WalletMutateCurrencyRequest
                    {
                        currency = "StarGem",
                        delta = name == "a" ? -1 : -2,
                        reason = name,
                    },
                BackendClients.Wallet.MutateCurrencyAsync,
                (_, _) => granted += name
            );
    }
}
