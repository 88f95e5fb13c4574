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
        await comesAgain.Task.WaitAsync(TimeSpan.FromSeconds(30), TestContext.Current.CancellationToken);
        Assert.Equal("[server] tidying up", Assert.Single(told));
    }

    /// <summary>Otherwise the server would stay half open behind the failed work.</summary>
    [Fact]
    public async Task Work_that_fails_while_all_ends_holds_nobody_up()
    {
        var begun = new TaskCompletionSource();
        List<string> told = [];
        var chore = new Chore(
            "tidying up",
            TimeSpan.Zero,
            TimeSpan.Zero,
            async ends =>
            {
                begun.TrySetResult();
                while (!ends.IsCancellationRequested)
                    await Task.Delay(1, CancellationToken.None);
                throw new IOException("The database is away.");
            },
            new() { Warn = (text, _) => told.Add(text) }
        );
        await begun.Task.WaitAsync(TimeSpan.FromSeconds(30), TestContext.Current.CancellationToken);
        await chore.DisposeAsync();
        Assert.Equal("[server] tidying up", Assert.Single(told));
    }
}
