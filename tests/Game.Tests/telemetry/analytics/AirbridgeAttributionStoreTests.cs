/*
 * Gives the store two attribution results in turn and checks that each value stays as it was first
 * told.
 */
using OutGame.Analytics;
using Xunit;

public sealed class AirbridgeAttributionStoreTests
{
    [Fact]
    public void Where_a_player_came_from_is_kept_as_it_was_first_told()
    {
        using var driver = GameDriver.Start("ground");
        var others = new ToldAttribution();
        driver.Game.Add<IAttributionService>(others);
        AirbridgeAttributionStore.Initialize();
        // The first spelling is empty, so "friends" comes from the second. The later "news" must
        // not replace it, while "spring" fills the campaign still missing.
        others.Received(
            new Dictionary<string, object?> { ["attributedChannel"] = "", ["attributed_channel"] = "friends" }
        );
        others.Received(
            new Dictionary<string, object?> { ["attributedChannel"] = "news", ["attributedCampaign"] = "spring" }
        );
        Assert.True(AirbridgeAttributionStore.TryGet(out string channel, out string campaign));
        Assert.Equal(("friends", "spring"), (channel, campaign));
    }
}
