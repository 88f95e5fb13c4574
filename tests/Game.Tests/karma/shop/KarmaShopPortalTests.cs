/*
 * Builds a single karma shop room, places the portal in it before the hero enters, and checks when
 * the portal opens and what the player is told there. A cleared room doesn't open this portal;
 * Unlock does.
 */
using Engine;
using Xunit;

public sealed class KarmaShopPortalTests
{
    [Fact]
    public void The_portal_of_the_karma_shop_heeds_the_camp_and_not_the_room()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        room.Enter();
        gate.SyncWithRoomState(immediate: false);
        // The room counts as cleared and the portal has been synced with it, yet it stays shut.
        // The same sync after Unlock finds it open, so only the unlocking made the difference.
        Assert.Equal((true, false), (room.Room.IsCleared, gate.IsOpen));
        gate.Unlock();
        gate.SyncWithRoomState(immediate: false);
        Assert.True(gate.IsOpen);
    }

    /// <summary>Some heroes walk to the portal before they have met Hazel.</summary>
    [Fact]
    public void At_the_shut_portal_of_the_karma_shop_Hazel_calls_him()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        Npc_Hazel hazel = room.Place<Npc_Hazel>("hazel", 2, 3);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.D);
        SpeechBubbleUI words = room.Driver.Find<SpeechBubbleUI>();
        Assert.Equal(
            (true, hazel.Object, "말 걸어. 난 안 움직여."),
            (gate.IsLocked, words.Speaker, words.messageText.Value)
        );
        // Nobody clicks here: her words go away by themselves within this time.
        room.Driver.Run(2.5f);
        Assert.False(words.IsOpen);
    }

    [Fact]
    public void The_portal_of_the_karma_shop_says_what_he_leaves_behind()
    {
        using var room = new RunRoom(type: RoomType.KarmaShop);
        room.Place<GridEntity>("altar", 2, 6);
        var gate = room.Place<KarmaShopPortal>("karma-portal", 5, 1);
        gate.portalType = PortalType.ToSpecificFloor;
        room.Enter();
        gate.Unlock();
        // The wait is built on the portal's own delay, so it still suffices if that delay is
        // changed.
        room.Driver.Run(gate.portalUnlockDelay + 0.5f);
        room.Driver.Press(Key.D);
        Assert.True(room.Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);
    }
}
