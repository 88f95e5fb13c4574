/*
 * Fills a developer's bag with the V key until it holds 290 stones, then presses C and waits for
 * shards in the server's save data.
 */
using Engine;
using OutGame.Auth;
using Xunit;

public sealed class StoneGalleryTests
{
    [Fact]
    public void A_bag_that_is_nearly_full_still_gives_shards()
    {
        const int NearlyFull = 290;
        var server = new OwnServer();
        using var driver = GameDriver.Start("stones", isDeveloper: true, server: server);
        driver.SignIn();
        // Needs the Uid that signing in provides, and comes before the keys that ask the server.
        driver.Ask(_ => server.MarkDeveloper(AuthRuntimeContext.Uid));
        driver.Press(Key.V);
        driver.StepUntil(static () => StoneManager.Instance.Inventory.Count == NearlyFull, maxSeconds: 60);
        driver.Press(Key.C);
        driver.StepUntil(static () => SaveLoadDataManager.Instance.Server.stoneShard > 0, maxSeconds: 10);
    }
}
