/*
 * Checks a switch whose stored value doesn't decide what is read, and the condition for sending
 * run reports.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class BackendFeatureFlagsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("dim");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_switch_that_is_set_is_stored_and_keeps_its_value_in_this_release()
    {
        BackendFeatureFlags.UseFirebaseSave = false;
        Assert.True(BackendFeatureFlags.UseFirebaseSave);
        // The false is stored as 0, though the switch still reads as true. The fallback 7 would
        // show that nothing was written.
        Assert.Equal(0, Game.Of<KeyValueStore>().GetInt("backend.useFirebaseSave", 7));
    }

    [Fact]
    public void Run_reports_wait_until_the_server_has_told_the_release_channel()
    {
        Assert.False(BackendFeatureFlags.IsRunSessionReportReady);
        // A default that was chosen after a failure isn't the server's word, so reports go on
        // waiting.
        ReleaseChannelContext.ResolveWithDefaultAfterLoadFailure();
        Assert.False(BackendFeatureFlags.IsRunSessionReportReady);
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev" });
        Assert.True(BackendFeatureFlags.IsRunSessionReportReady);
        // An expired release is still a known channel, so reports stay ready.
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "dev", isExpired = true });
        Assert.True(BackendFeatureFlags.IsRunSessionReportReady);
    }
}
