using Engine;
using Xunit;

public sealed class RoomVeilTests
{
    [Fact]
    public void One_that_has_just_begun_to_come_never_turns_darker_when_it_leaves()
    {
        using GameDriver driver = GameDriver.Start();
        RoomVeil veil = driver.Content.Get<Template>("dark-room").Copy(null, default).Get<RoomVeil>();
        driver.Run(0.05f);
        uint before = Darkness(veil);
        veil.Leave();
        Assert.InRange(Darkness(veil), before - 1, before + 1);
        driver.Run(0.05f);
        Assert.InRange(Darkness(veil), 1u, before - 1);
    }

    static uint Darkness(RoomVeil veil)
    {
        var list = new SpriteList();
        veil.Draw(list, View.Screen);
        return list.Sprites[0].Tint >> 24;
    }
}
