/*
 * Follows the ego swords through their cycle of flying at a foe, lying on the floor, being
 * collected and flying again. LetSwordsLand plays that cycle in a real fight, where
 * customStateValue shows the swords at hand. Launch drives EgoSwordAmmoState directly, without a
 * room's timing, to check its bookkeeping. There a flight token stands for one flight of one
 * sword, and must be handed back to land or recover it.
 */
using System.Numerics;
using Xunit;
using static BlessTag;

/// <summary>Swords with a will of their own.</summary>
public sealed class EgoSwordBlessingTests : CompanionFight
{
    [Fact]
    public void Swords_lie_near_the_foe_that_they_have_met()
    {
        BlessInstance blessing = LetSwordsLand(out ItemEntity[] lying);
        Assert.All(lying, sword => Assert.InRange(Vector2.Distance(sword.Object.Position, new(7, 4)), 1, 3));
        Board.Owned.RemoveBlessing(blessing.InstanceID);
        Driver.Run(3);
        Assert.Empty(All<ItemEntity>());
    }

    [Fact]
    public void Collected_swords_fly_out_together_a_moment_after_the_last_one()
    {
        BlessInstance blessing = LetSwordsLand(out ItemEntity[] lying);
        lying[0].BeCollected(Hero);
        Driver.Run(0.2f);
        lying[1].BeCollected(Hero);
        Driver.Run(0.25f);
        // The wait starts anew with each sword collected: 0.45 seconds after the first and 0.25
        // after the second both are still held. A tenth of a second later they fly together.
        Assert.Equal((3, 2), (Sent.Count, blessing.customStateValue));
        Driver.Run(0.1f);
        Assert.Equal(3 + 2, Sent.Count);
    }

    [Fact]
    public void In_the_next_room_all_swords_are_there_again_and_one_left_behind_adds_none()
    {
        LetSwordsLand(out ItemEntity[] lying);
        Board.EnterRoom();
        Driver.Step();
        lying[2].BeCollected(Hero);
        // This is longer than the wait before collected swords fly, so a sword from the old room
        // would have shown up as a seventh launch.
        Driver.Run(0.4f);
        Assert.Equal(3 + 3, Sent.Count);
    }

    [Fact]
    public void A_collected_sword_flies_again_and_is_moved_by_its_newest_flight_alone()
    {
        EgoSwordAmmoState swords = Launch(3, out EgoSwordFlightToken[] flights);
        // All three swords are in the air, so there is none to launch. Landing and recovering one
        // makes it usable, and its next launch makes the old token worthless.
        Assert.False(swords.TryLaunch(out _));
        Assert.True(swords.TryLand(flights[0]));
        Assert.True(swords.TryRecover(flights[0]));
        Assert.True(swords.TryLaunch(out _));
        Assert.False(swords.TryLand(flights[0]));
    }

    [Fact]
    public void Swords_beyond_a_lower_limit_are_gone_for_the_rest_of_the_room()
    {
        EgoSwordAmmoState swords = Launch(3, out EgoSwordFlightToken[] flights);
        Assert.True(swords.TryLand(flights[1]));
        swords.SetLimit(1);
        Assert.False(swords.IsGrounded(flights[1]));
        Assert.False(swords.TryRecover(flights[1]));
        // One that is in the air then disappears when it lands.
        Assert.True(swords.TryLand(flights[2]));
        Assert.False(swords.IsGrounded(flights[2]));
        swords.SetLimit(3);
        // Raising the limit does not bring the two lost swords back, and the one within the lower
        // limit is still flying, so none is usable.
        Assert.Equal(0, swords.UsableAmmoCount);
    }

    [Fact]
    public void A_flight_of_the_last_room_moves_no_sword()
    {
        EgoSwordAmmoState swords = Launch(3, out EgoSwordFlightToken[] flights);
        swords.BeginRoom(2);
        Assert.Equal(2, swords.UsableAmmoCount);
        // A sword of the new room is in the air now, so the old token is refused for its age and
        // not for lack of a flying sword.
        Assert.True(swords.TryLaunch(out _));
        Assert.False(swords.TryLand(flights[0]));
    }

    /// <summary>
    /// The power replaces the sword's own rate of 0.32: 0.8 / 0.32 = 2.5, carried as a modifier of
    /// 1.5 on top of 1. Without a power the modifier is 0.
    /// </summary>
    [Theory]
    [InlineData(0.8f, 2.5f)]
    [InlineData(null, 1)]
    public void A_sword_deals_what_its_power_says_and_without_power_its_own(float? power, float factor)
    {
        var record = (EgoSwordBuff)Driver.Content.Get<Bless>("ego-sword").buffEffect;
        AttackData sword = new()
        {
            damageRate = 0.32f,
            behaviorModule = record.swordAttackData.behaviorModule,
            behaviorDuration = 3,
            behaviorSpeed = 10,
        };
        Foe(6, 4);
        Board.Give(
            new EgoSwordBuff { swordAttackData = sword, swordDropItem = record.swordDropItem },
            power is { } rate ? [(Power, rate), (Scale, 1)] : [(Scale, 1)]
        );
        Driver.Step();
        Assert.Equal(factor, 1 + Assert.Single(Sent).Context.OneTimeModifiers.Single().Value, 0.001f);
    }

    /// <summary>Three swords fly at a foe that nothing can kill, and fall to the floor.</summary>
    BlessInstance LetSwordsLand(out ItemEntity[] lying)
    {
        // The foe must outlive the swords, since they come to lie around it. At this grade three
        // fly at once, which leaves 0 at hand.
        Foe(7, 4).HealthSystem.SetCheatImmortal(true);
        BlessInstance blessing = Own("ego-sword", grade: 1);
        Driver.Step();
        Assert.Equal((3, 0), (Sent.Count, blessing.customStateValue));
        Driver.StepUntil(() => All<ItemEntity>().Count == 3, 4);
        Driver.Run(0.7f);
        lying = [.. All<ItemEntity>()];
        return blessing;
    }

    static EgoSwordAmmoState Launch(int count, out EgoSwordFlightToken[] flights)
    {
        var swords = new EgoSwordAmmoState();
        swords.BeginRoom(count);
        flights = new EgoSwordFlightToken[count];
        for (int i = 0; i < count; i++)
            Assert.True(swords.TryLaunch(out flights[i]));
        return swords;
    }
}
