/*
 * Checks the chains that follow the gatekeeper's trigger attack: their number and rhythm, their
 * end at his death, their sound and their varied looks. The tests switch his AI off, let 11
 * seconds pass and start the attack themselves, so no other attack of his mixes in.
 */
using Engine;
using Xunit;

public sealed class GateKeeperTests : BossGround
{
    [Fact]
    public void His_chains_come_five_times_but_not_after_his_death()
    {
        var keeper = Put<EnemyGateKeeper>("gate-keeper", 4, 6);
        Player hero = Driver.PutImmortalHero(4, 1);
        // Each time many cells turn red at once, first those of the blow that begins it.
        List<double> fired = [];
        Driver.Game.Pool.Preparing += thing =>
        {
            double now = Driver.Game.Clock.Time;
            // Warnings within 0.1 seconds of the last noted time count as the same burst. The test
            // for an empty list must come first, because fired[^1] would throw on it.
            if (thing.Get<DangerArea>() is not null && (fired.Count == 0 || now > fired[^1] + 0.1))
                fired.Add(now);
        };
        keeper.aiMachine.OnDisableAI();
        Driver.Run(11);
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        Driver.Run(6);
        Assert.Equal(6, fired.Count);
        // Starts at 2 because the gap between the opening blow and the first chains is not held to
        // one second.
        for (int i = 2; i < fired.Count; i++)
            Assert.Equal(1, fired[i] - fired[i - 1], 2);
        Driver.Run(6);
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        Driver.Run(2);
        int before = fired.Count;
        keeper.HealthSystem.ForceKill();
        Driver.Run(1.5f);
        Assert.Equal((before, false), (fired.Count, hero.IsDie));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Chains_are_heard_only_where_they_come(bool hasFoe)
    {
        var keeper = Put<EnemyGateKeeper>("gate-keeper", 4, 6);
        if (hasFoe)
            Driver.PutImmortalHero(4, 1);
        keeper.aiMachine.OnDisableAI();
        Driver.Run(11);
        List<string?> heard = Driver.Listen();
        Assert.True(keeper.PerformAttackAction(keeper.triggerAttack));
        Driver.Run(6);
        Assert.Equal(hasFoe, heard.Contains("bosses/chains"));
    }

    [Fact]
    public void Chains_do_not_all_look_alike()
    {
        var seen = new HashSet<string>();
        // Nothing goes back to the pool here, and sixty draws make it very unlikely that one of
        // three looks is missed.
        for (int i = 0; i < 60; i++)
            seen.Add(
                Pool.Get(Driver.Content.Get<Template>("chain-burst"), default).GetInChildren<Animator>().State.name
            );
        Assert.Equal(3, seen.Count);
    }
}
