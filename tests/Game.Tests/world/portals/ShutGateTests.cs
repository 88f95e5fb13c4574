/*
 * Walks a hero against a locked portal in two kinds of room and checks that the lock holds and
 * that the message view gives the reason. Both tests place the portal before Enter and let the
 * room run before the key press.
 */
using Engine;
using Xunit;

/// <summary>What a player reads whose hero walks against a gate that is shut.</summary>
public sealed class ShutGateTests
{
    [Fact]
    public void During_a_fight_the_golden_elevator_says_why_it_is_shut()
    {
        using var room = new RunRoom(type: RoomType.CombatWithSecret);
        room.Room.RegisterSpawnedEnemy(room.Driver.Put<Enemy>("panic", 1, 6), countTowardsClear: true);
        Portal gate = room.Place<Portal>("golden-elevator", 5, 1);
        room.Enter();
        room.Driver.Run(0.5f);
        room.Driver.Press(Key.D);
        Assert.Equal(
            (true, "적부터 물리치세요!", "UI_Error"),
            (gate.IsLocked, room.Driver.Find<InGameMessageView>().Value, room.Driver.NewestSound)
        );
    }

    [Fact]
    public void Before_the_next_wave_comes_the_shut_door_still_says_why()
    {
        using var room = new RunRoom(type: RoomType.TrialOfBlasphemer);
        // No enemy lives at this moment, so the lock and its message have to hold without one.
        Portal door = room.Place<Portal>("exit", 5, 1);
        room.Enter();
        room.Driver.Run(1);
        room.Driver.Press(Key.D);
        Assert.Equal(
            (true, false, "적부터 물리치세요!"),
            (door.IsLocked, room.Room.HasLivingEnemies, room.Driver.Game.Scenes.Find<InGameMessageView>()?.Value)
        );
    }
}
