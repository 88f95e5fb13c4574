/*
 * Checks that a room veil told to leave while still coming in fades out from the darkness it has
 * reached.
 */
using Engine;
using Xunit;

public sealed class RoomVeilTests
{
    [Fact]
    public void A_veil_that_leaves_while_it_still_comes_never_turns_darker()
    {
        using GameDriver driver = GameDriver.Start();
        RoomVeil veil = driver.Content.Get<Template>("dark-room").Copy(null, default).Get<RoomVeil>();
        driver.Run(0.05f);
        uint before = Darkness(veil);
        veil.Leave();
        // The call itself may shift the value by one step at most; the fading needs time to run.
        Assert.InRange(Darkness(veil), before - 1, before + 1);
        driver.Run(0.05f);
        Assert.InRange(Darkness(veil), 1u, before - 1);
    }

    static uint Darkness(RoomVeil veil)
    {
        var list = new SpriteList();
        veil.Draw(list, View.Screen);
        // The top eight bits of the packed tint serve as the darkness, 0 to 255.
        return list.Sprites[0].Tint >> 24;
    }
}
