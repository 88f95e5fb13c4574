using Engine;
using Xunit;

public sealed class EventDoorsTests
{
    /// <summary>Otherwise the doors stay away until he comes home from a run.</summary>
    [Fact]
    public void The_camp_asks_for_its_events_until_the_server_answers()
    {
        using var night = new LanternNight(begins: false);
        night.Driver.Server.IsCut = true;
        new SceneObject("camp").Add(new GenericEventCampList());
        night.Driver.Run(60);
        Assert.Empty(Doors());
        night.Driver.Server.IsCut = false;
        night.Driver.Run(60);
        Assert.Equal(["Shells", "Lanterns", "Festival"], Doors());

        static string[] Doors() =>
            [.. Game.Own<CampGuestList>().Present(DailyResetPolicy.NowUtcMs).Select(static guest => guest.Title)];
    }
}
