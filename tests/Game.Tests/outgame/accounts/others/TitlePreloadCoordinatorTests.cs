/*
 * Runs the title's preload over small scripted items and checks its progress, duration and
 * outcome. Each word of the row becomes an Item registered under its own phase. RunAsync then
 * plays them all, and RetryAsync shows whether a later try can still succeed.
 */
using OutGame.Boot;
using Xunit;

public sealed class TitlePreloadCoordinatorTests
{
    /// <summary>
    /// Each item as its name, its phase, "!" for one that is required, and how often it fails; "~" for one that never
    /// ends.
    /// </summary>
    /// <param name="again">Whether another try ends well.</param>
    [Theory]
    [InlineData("", true, true, "1 UI_Loading_Complete_Info", 0)]
    [InlineData("a0~ b1", true, true, "1 UI_Loading_Complete_Info", 0)]
    [InlineData("a0! b0!", true, true, "0 a|0 b|0.5 a|1 b|1 UI_Loading_Complete_Info", 0)]
    [InlineData("a0!1", true, true, "0 a|1 a|1 UI_Loading_Complete_Info", 0)]
    [InlineData("a0!2 b1", false, true, "0 a|1 a|1 실패", 0)]
    [InlineData("a0!~", false, false, "0 a|1 a|1 실패", 30)]
    public void Only_what_is_required_can_fail(string items, bool isReady, bool again, string progress, float seconds)
    {
        using GameDriver driver = GameDriver.Start("dim");
        // A try may take 15 seconds and is repeated once, so "a0!~" hangs twice and fails after 2
        // * 15 = 30 seconds.
        var preload = new TitlePreloadCoordinator(timeoutSeconds: 15, retryCount: 1);
        var told = new List<string>();
        var all = new List<Item>();
        string? failure = null;
        // The invariant culture keeps "0.5" from becoming "0,5" on some machines.
        preload.OnPreloadProgress += (part, name) =>
            told.Add($"{part.ToString(System.Globalization.CultureInfo.InvariantCulture)} {name}");
        preload.OnPreloadFailed += reason => failure = reason;
        foreach (string item in items.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            all.Add(new(item));
            preload.RegisterItem(all[^1], all[^1].Phase);
        }
        double begun = driver.Game.Clock.RealTime;
        Assert.Equal(isReady, driver.Ask(_ => preload.RunAsync()));
        // The share counts required items only: "a0! b0!" goes from 0 over 0.5 to 1, while "a0~
        // b1" reports nothing but the end. A repeated try isn't reported again.
        Assert.Equal(progress, string.Join('|', told));
        Assert.Equal(isReady ? TitleFlowState.ReadyToEnter : TitleFlowState.PreloadFailed, preload.CurrentState);
        Assert.InRange(driver.Game.Clock.RealTime - begun, seconds, seconds + 1);
        Assert.Equal(isReady, failure is null);
        // What comes in a later phase is not even begun.
        Assert.Equal(isReady || all.Count < 2, all.Count == 0 || all[^1].Runs > 0);
        // "a0!2" has used up both failures in the first run and its repeat, so it succeeds now.
        // "a0!~" hangs again.
        Assert.Equal(again, driver.Ask(_ => preload.RetryAsync()));
    }

    sealed class Item(string how) : IPreloadItem
    {
        /// <summary>
        /// A last digit counts failures only beyond the second character: "a0!2" fails twice, but
        /// in "b1" the digit is the phase.
        /// </summary>
        int _failures = how.Length > 2 && char.IsDigit(how[^1]) ? how[^1] - '0' : 0;

        public string Name => how[..1];
        public int Phase => how[1] - '0';
        public bool IsRequired => how.Contains('!');
        public int Runs { get; private set; }

        public Task RunAsync()
        {
            Runs++;
            // A task that nobody completes plays the item that never ends. The others fail until
            // the count is used up, then succeed.
            return how.EndsWith('~') ? new TaskCompletionSource().Task
                : _failures-- > 0 ? Task.FromException(new InvalidOperationException("No."))
                : Task.CompletedTask;
        }
    }
}
