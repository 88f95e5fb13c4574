/*
 * Crystals and shadows are placed in the base class's empty room and left to the game's own
 * timing. The first test looks at which crystals a second Initialize replaces. The other two check
 * that a shadow leaves the room after its attack, whether that attack ran its course or was
 * cancelled.
 */
using Engine;
using Xunit;

/// <summary>The archbishop, her crystals, and the shadows that step out of them.</summary>
public sealed class ArchbishopTests : BossGround
{
    [Fact]
    public void When_she_begins_anew_only_her_own_crystals_are_replaced()
    {
        EnemyArchbishop boss = Driver.Put<EnemyArchbishop>("archbishop", 4, 6, made =>
            made.zeoliteOffsets = [new(-3, -3), new(3, -3)]
        );
        Driver.Run(0.1f);
        Assert.Equal(2, Driver.FindAll<Zeolite>().Count);
        // The next crystal gets the body of this one, and isn't hers.
        Driver.FindAll<Zeolite>()[0].Despawn();
        var other = Driver.Put<Zeolite>("zeolite", 0, 0);
        Assert.True(boss.Initialize(Driver[4, 6]));
        Driver.Run(0.1f);
        // The foreign crystal and two new ones make three. Were the reused body still taken for
        // hers, it would be missing from (0, 0).
        Assert.Equal((Driver[0, 0], 3), (other.ThisGrid, Driver.FindAll<Zeolite>().Count));
    }

    [Fact]
    public void Shadows_step_out_of_a_crystal_and_are_gone_after_one_blow()
    {
        var crystal = Driver.Put<Zeolite>("zeolite", 2, 4);
        Driver.PutImmortalHero(1, 4);
        Driver.Run(10.5f);
        Assert.Empty(Room.SpawnedEnemies);
        // Without a registered enemy the crystal called nobody for 10.5 s.
        Enemy guard = Put<Enemy>("flower", 7, 7);
        Driver.Run(10.1f);
        Enemy shadow = Assert.Single(Room.SpawnedEnemies, enemy => enemy != guard);
        Assert.Equal((true, false), (shadow is ZeoliteShadow { isSummonedEnemy: true }, shadow.CountTowardsClear));
        Driver.StepUntil(() => !shadow.Object.IsActive, maxSeconds: 7);
        Assert.Equal(BreakType.UnBreakable, crystal.FeatureBreakType);
    }

    [Fact]
    public void A_shadow_whose_blow_was_cut_short_does_not_stay()
    {
        Driver.PutImmortalHero(3, 4);
        Enemy shadow = Put<Enemy>("crystal-shadow", 4, 4);
        Driver.StepUntil(() => shadow.CurrentState == CharacterState.Attacking, maxSeconds: 5);
        shadow.CancelCurrentAction();
        // With the AI off no further attack can end the shadow's stay.
        shadow.aiMachine.OnDisableAI();
        Driver.StepUntil(() => !shadow.Object.IsActive, maxSeconds: 8);
    }
}
