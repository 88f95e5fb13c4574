/*
 * Checks which base address calls go to. A stored https address or the local one is used without
 * its last slash, and the other rows fall back to the built-in one, with a warning unless the text
 * is empty.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class BackendEndpointsTests
{
    [Theory]
    [InlineData("https://other.example/x/", "https://other.example/x")]
    [InlineData("http://127.0.0.1:5000", "http://127.0.0.1:5000")]
    [InlineData("", BackendEndpoints.BuiltIn)]
    [InlineData("http://other.example", BackendEndpoints.BuiltIn, true)]
    [InlineData("other.example", BackendEndpoints.BuiltIn, true)]
    [InlineData("https://a:b@other.example", BackendEndpoints.BuiltIn, true)]
    public void Only_a_safe_address_is_used(string address, string used, bool warns = false)
    {
        using GameDriver driver = GameDriver.Start("dim");
        Game.Of<KeyValueStore>().SetText(BackendEndpoints.PrefBaseUrl, address);
        Assert.Equal(used, BackendEndpoints.FunctionsBaseUrl);
        Assert.Equal($"{used}/f", BackendEndpoints.Url("f"));
        // An empty name adds no slash.
        Assert.Equal(used, BackendEndpoints.Url(""));
        Assert.Equal(warns ? 1 : 0, driver.Log.Warnings.Count);
        // Each call looks at both addresses, and the log hears of each only once.
        BackendEndpoints.SetRuntimeOverride("http://third.example");
        Assert.Equal(used, BackendEndpoints.FunctionsBaseUrl);
        Assert.Equal(used, BackendEndpoints.FunctionsBaseUrl);
        // The override is plain http and is passed over too, which adds one warning: 0 + 1 or 1 +
        // 1. Reading the address twice adds no more.
        Assert.Equal(warns ? 2 : 1, driver.Log.Warnings.Count);
    }
}
