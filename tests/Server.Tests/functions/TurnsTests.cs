using Microsoft.Extensions.Time.Testing;
using Server;
using Xunit;

public sealed class TurnsTests
{
    readonly FakeTimeProvider _time = new();
    readonly Turns _turns;

    public TurnsTests()
    {
        _turns = new(_time);
        // In its first minute the server still compiles what it needs, and nobody has to pause.
        _time.Advance(TimeSpan.FromMinutes(1));
    }

    [Fact]
    public async Task Who_keeps_the_server_busy_pauses_for_others_and_for_nobody_else()
    {
        // A server inside a game works for one alone.
        for (int i = 0; i < 100; i++)
            Assert.True(Ask("busy", 100).IsCompletedSuccessfully);
        Assert.True(Ask("other", 1).IsCompletedSuccessfully);
        Task<int>[] asked = [Ask("busy", 100), Ask("busy", 100)];
        Assert.All(asked, static task => Assert.False(task.IsCompleted));
        for (int i = 0; i < 100; i++)
            Assert.True(Ask("other", 1).IsCompletedSuccessfully);
        _time.Advance(TimeSpan.FromSeconds(2));
        await Task.WhenAll(asked);
        // After a minute he may keep the server busy again.
        _time.Advance(TimeSpan.FromMinutes(1));
        await Ask("other", 1);
        Assert.True(Ask("busy", 100).IsCompletedSuccessfully);
    }

    Task<int> Ask(string who, int milliseconds)
    {
        return _turns.Take(who, line => Task.FromResult(line.Count(Work)));

        int Work()
        {
            _time.Advance(TimeSpan.FromMilliseconds(milliseconds));
            return milliseconds;
        }
    }
}
