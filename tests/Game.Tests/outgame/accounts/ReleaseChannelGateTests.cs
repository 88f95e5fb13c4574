/*
 * Applies release channels to ReleaseChannelContext and checks what ReleaseChannelGate then allows
 * and whether listeners hear of the change, with a fresh game driver for each test because the
 * channel is static state.
 */
using OutGame.Auth;
using Xunit;

public sealed class ReleaseChannelGateTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Only_developers_whose_channel_is_still_valid_may_cheat()
    {
        // Before a channel is applied the gate is shut. After that, " dev " opens it in spite of
        // its blanks, and the same channel marked as expired shuts it again.
        Assert.False(ReleaseChannelGate.AllowCheatMenu());
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = " dev " });
        Assert.True(ReleaseChannelGate.AllowCheatMenu());
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev", isExpired = true });
        Assert.False(ReleaseChannelGate.AllowCheatMenu());
    }

    [Fact]
    public void A_listener_that_fails_keeps_no_other_from_a_new_channel()
    {
        string heard = "";
        // The failing listener is added first on purpose. A plain call of the event would stop at
        // its exception, so the second one hears "qa" only if each listener is called on its own.
        ReleaseChannelContext.OnChannelChanged += static () => throw new InvalidOperationException("It fails.");
        ReleaseChannelContext.OnChannelChanged += () => heard = ReleaseChannelContext.Channel;
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        Assert.Equal("qa", heard);
        _driver.Log.Errors.Clear();
    }

    /// <summary>A list is written by us, so blanks in it are a mistake; a single name may come from anywhere.</summary>
    [Theory]
    [InlineData("qa", true, true)]
    [InlineData(" qa ", true, false)]
    [InlineData("dev", false, false)]
    [InlineData("", false, false)]
    public void A_channel_is_told_by_its_exact_name(string asked, bool isChannel, bool isInList)
    {
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        Assert.Equal(isChannel, ReleaseChannelGate.AllowChannel(asked));
        Assert.Equal(isInList, ReleaseChannelGate.AllowAnyOf("live", asked));
    }
}
