using System.Numerics;
using Xunit;
using static BlessTag;

/// <summary>Swords with a will of their own.</summary>
public sealed class EgoSwordBlessingTests : CompanionFight
{
    [Fact]
    public void Swords_fly_out_lie_near_and_fly_again_together_after_the_last_pickup()
    {
        Foe(7, 4).HealthSystem.SetCheatImmortal(true);
        BlessInstance blessing = Own("ego-sword", grade: 1);
        Driver.Step();
        Assert.Equal((3, 0), (Sent.Count, blessing.customStateValue));
        Driver.StepUntil(() => All<ItemEntity>().Count == 3, 4);
        Driver.Run(0.7f);
        ItemEntity[] lying = [.. All<ItemEntity>()];
        Assert.All(lying, sword => Assert.InRange(Vector2.Distance(sword.Object.Position, new(7, 4)), 1, 3));
        lying[0].BeCollected(Hero);
        Driver.Run(0.2f);
        lying[1].BeCollected(Hero);
        Driver.Run(0.25f);
        Assert.Equal((3, 2), (Sent.Count, blessing.customStateValue));
        Driver.Run(0.1f);
        Assert.Equal(5, Sent.Count);
        // In the next room all are there again, and the one left behind is just a sword.
        Board.EnterRoom();
        Driver.Step();
        lying[2].BeCollected(Hero);
        Driver.Run(0.4f);
        Assert.Equal(8, Sent.Count);
        Board.Owned.RemoveBlessing(blessing.InstanceID);
        Driver.Run(3);
        Assert.Empty(All<ItemEntity>());
    }

    [Fact]
    public void Only_the_newest_flight_of_this_room_moves_a_sword()
    {
        var swords = new EgoSwordAmmoState();
        swords.BeginRoom(3);
        EgoSwordFlightToken[] flights =
        [
            .. Enumerable.Range(0, 3).Select(_ => swords.TryLaunch(out EgoSwordFlightToken flight) ? flight : default),
        ];
        Assert.False(swords.TryLaunch(out _));
        Assert.True(swords.TryLand(flights[0]) && swords.TryRecover(flights[0]) && swords.TryLaunch(out _));
        Assert.False(swords.TryLand(flights[0]));
        Assert.True(swords.TryLand(flights[1]));
        swords.SetLimit(1);
        Assert.Equal((false, false), (swords.IsGrounded(flights[1]), swords.TryRecover(flights[1])));
        Assert.Equal((true, false), (swords.TryLand(flights[2]), swords.IsGrounded(flights[2])));
        swords.SetLimit(3);
        Assert.Equal(0, swords.UsableAmmoCount);
        swords.BeginRoom(2);
        Assert.Equal((false, 2), (swords.TryLand(new(1, 0, 2)), swords.UsableAmmoCount));
    }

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
}
