/*
 * Takes a gift on the server screen while the server is slow, is being asked again or refuses, and
 * compares the gems shown with those the server has counted. The constructor signs in and waits
 * for the offers, so the mail row is there when a test begins.
 */
using Xunit;

public sealed class ServerScreenTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");
    readonly ServerScreen _screen;

    public ServerScreenTests()
    {
        _driver.SignIn();
        _screen = _driver.Open<ServerScreen>();
        _driver.StepUntil(() => _screen.offers.Count > 0, maxSeconds: 5);
    }

    /// <summary>What the player sees, what is on its way, and what the server counts.</summary>
    string Gems
    {
        // With nothing under way the middle is empty and two spaces remain, as in "300  300".
        get
        {
            AccountCount line = _screen.Object.GetInChildren<AccountCount>();
            return $"{line.shown.Value} {line.underWay.Value} {line.server.Value}";
        }
    }

    ClaimRow Mail => _screen.Object.GetInChildren<ClaimRow>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Whoever_takes_a_gift_has_it_before_a_slow_server_says_so()
    {
        Assert.Equal("300  300", Gems);
        string gift = Mail.below.Value;
        _screen.moods.Choose(1);
        _driver.Click(Mail.take);
        Assert.Equal("400 +100 300", Gems);
        _driver.Run(1);
        // The server has counted the gift, but its answer is still on the way, so the 100 must not
        // be added twice.
        Assert.Equal(("400 +100 400", false), (Gems, Mail.take.isPressable));
        _driver.Run(3);
        Assert.Equal(("400  400", false, gift), (Gems, Mail.take.isPressable, Mail.below.Value));
    }

    [Fact]
    public void What_the_server_counts_stays_in_view_while_it_is_asked_again()
    {
        (_driver.Server.Troubled, _driver.Server.DelaySeconds) = (null, 1);
        // Shorter than the delay of one second: whatever was asked in this time is still open when
        // the gift is taken.
        _driver.Run(0.6f);
        _driver.Click(Mail.take);
        Assert.Equal("400 +100 300", Gems);
    }

    [Fact]
    public void A_server_that_refuses_pays_nothing_and_the_gift_lies_there_again()
    {
        _screen.moods.Choose(2);
        _driver.Click(Mail.take);
        _driver.Run(2);
        // The 100 that were shown ahead of the answer must be gone again.
        Assert.Equal(("300  300", true, "거절됨 · 변동 없음"), (Gems, Mail.take.isPressable, Mail.below.Value));
        _driver.Log.Errors.Clear();
    }
}
