/*
 * Checks that a chore survives a run that was cancelled: the first run throws, the second
 * completes the task the test waits for.
 */
using Server;
using Xunit;

public sealed class ChoreTests
{
    [Fact]
    public async Task Work_that_ran_out_of_time_is_told_and_comes_again()
    {
        var comesAgain = new TaskCompletionSource();
        List<string> told = [];
        int times = 0;
        await using var chore = new Chore(
            "tidying up",
            TimeSpan.Zero,
            TimeSpan.FromMilliseconds(1),
            _ => ++times == 1 ? throw new TaskCanceledException() : Task.Run(comesAgain.TrySetResult),
            new() { Warn = (text, _) => told.Add(text) }
        );
        // The limit makes a chore that never comes again fail the test instead of hanging it.
        await comesAgain.Task.WaitAsync(TimeSpan.FromSeconds(30), TestContext.Current.CancellationToken);
        Assert.Equal("[server] tidying up", Assert.Single(told));
    }
}
