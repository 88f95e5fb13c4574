/*
 * Starts a game on prepared files and checks that FrameSetter applies the stored mode, and that a
 * later choice is both applied and stored.
 */
using Engine;
using Xunit;

public sealed class FrameSetterTests
{
    [Theory]
    [InlineData(null, 60)]
    [InlineData(0, 30)]
    [InlineData(2, 120)]
    [InlineData(7, 60)]
    public void The_kept_choice_counts_from_the_start(int? kept, int pictures)
    {
        var files = new ForgetfulFiles();
        var store = new KeyValueStore(files);
        if (kept is { } mode)
            store.SetInt("FrameRateMode", mode);
        store.Flush();
        using var driver = GameDriver.Start(files: files);
        Assert.Equal(pictures, driver.Game.Application.PicturesPerSecond);
        // An unknown 7 runs at 60 like the default 1, but is still reported as 7.
        Assert.Equal(kept ?? 1, (int)FrameSetter.GetCurrentFrameRateMode());
        // The default is only assumed, not written.
        Assert.Equal(kept is not null, new KeyValueStore(files).Has("FrameRateMode"));

        new SceneObject("another").Add<FrameSetter>();
        FrameSetter.SetHighPerformanceMode();
        Assert.Equal(120, driver.Game.Application.PicturesPerSecond);
        Assert.Equal(2, new KeyValueStore(files).GetInt("FrameRateMode"));
    }
}
