/*
 * Checks two delays that a request has to survive. One sent through a ServerConnection waits until
 * the Opens task is completed, and one under way when the machine falls asleep is still answered
 * afterwards.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class ServerConnectionTests
{
    [Fact]
    public void Nothing_is_sent_before_the_game_is_on_the_screen()
    {
        ScriptedServer server = new ScriptedServer().Answer("first").Answer("second");
        using GameDriver driver = GameDriver.Start("dim");
        var seen = new TaskCompletionSource();
        Task<ServerReply> early = Ask("early", seen.Task);
        // This one is asked later, by a game that is on the screen already.
        Assert.Equal("first", driver.Ask(_ => Ask("late", Task.CompletedTask)).Text);
        // The early request was asked first but has not reached the server, so the late one took
        // the first answer.
        Assert.Equal("/late", Assert.Single(server.Requests).RequestUri?.AbsolutePath);
        seen.SetResult();
        Assert.Equal("second", driver.Ask(_ => early).Text);

        // Each request gets a connection of its own, so Opens holds back just that one, while
        // server and clock are shared.
        Task<ServerReply> Ask(string page, Task opens) =>
            new ServerConnection(new HttpClient(server), driver.Game.Clock) { Opens = opens }.Send(
                () => new(HttpMethod.Get, $"http://here/{page}"),
                TimeSpan.FromSeconds(1),
                TestContext.Current.CancellationToken
            );
    }

    /// <summary>He has closed his laptop right after a press that costs something.</summary>
    [Fact]
    public void What_was_asked_before_the_machine_slept_is_answered_when_it_is_awake()
    {
        var time = new WallClock();
        using GameDriver driver = GameDriver.Start("dim", wallClock: time);
        // The clock needs the game, which exists only once the driver has started with that clock.
        time.Game = driver.Game;
        driver.SignIn();
        driver.Server.DelaySeconds = 2;
        Task<WalletBalancesResponse> asked = BackendClients.Wallet.GetBalancesAsync(
            TestContext.Current.CancellationToken
        );
        // Half of the two seconds of delay, so the answer is still on its way.
        driver.Run(1);
        // The wall clock leaps eight hours without a step of the game, and the call must not take
        // that for its time limit.
        time.Begin += TimeSpan.FromHours(8);
        Assert.NotEmpty(driver.Ask(_ => asked).entries);
    }
}
