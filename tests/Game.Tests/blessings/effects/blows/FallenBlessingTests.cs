/*
 * Follows what a foe's death sets off: bursts, lingering clouds and bodies that fly into others.
 * Foes are placed in a pattern, one or more are felled, and the recorded hits are then filtered by
 * the blessing's attack data. ForceKill ends a foe outright, while Fell lets a normal attack of
 * the hero do it.
 */
using Xunit;

/// <summary>Blessings that come from those who fall.</summary>
public sealed class FallenBlessingTests() : BlowFight(isLucky: true)
{
    [Fact]
    public void Whoever_falls_bursts_and_a_crowd_doesnt_burst_for_ever()
    {
        // A block of three by three; number 4 is the middle one, with the other eight all round
        // it.
        Enemy[] crowd = [.. Enumerable.Range(0, 9).Select(i => Foe(5 + i % 3, 3 + i / 3))];
        Own("big-bang");
        AttackData bang = Attack("big-bang");
        crowd[4].HealthSystem.ForceKill();
        Driver.Run(0.09f);
        // So early only the first burst has landed, once on each neighbour.
        Assert.Equal(8, Count(bang));
        Driver.Run(3);
        int after = Count(bang);
        // More than eight hits show that the burst was passed on; the upper bound and the quiet
        // second after it show that it ended.
        Assert.InRange(after, 9, 100);
        Driver.Run(1);
        Assert.Equal(after, Count(bang));
    }

    [Fact]
    public void All_burst_who_fall_in_one_moment()
    {
        Enemy[] crowd = [.. Enumerable.Range(0, 20).Select(i => Foe(4 + i % 5, i / 5))];
        Own("big-bang");
        int bursts = 0;
        Driver.Manager<EventManager>().OnBlessingEffectActivated += _ => bursts++;
        // All fall before any time passes, so no burst may be swallowed by another in the same
        // moment.
        foreach (Enemy foe in crowd)
            foe.HealthSystem.ForceKill();
        Driver.Run(1);
        Assert.Equal(crowd.Length, bursts);
    }

    [Theory]
    [InlineData(0, 3, 1)]
    [InlineData(1, 4, 1)]
    [InlineData(2, 5, 2)]
    [InlineData(3, 7, 2)]
    public void Death_lingers_where_somebody_fell(int grade, float seconds, int reach)
    {
        Enemy fallen = Foe(5, 6),
            near = Foe(5 + reach, 6);
        // Stands one cell beyond the reach; any hit on it would break the expected list.
        Foe(6 + reach, 6);
        Own("black-death", grade);
        fallen.HealthSystem.ForceKill();
        // One second longer than the cloud lasts, so that hits coming too late would show.
        Driver.Run(seconds + 1);
        AttackData[] clouds = [Attack("black-death"), Attack("great-black-death")];
        Assert.Equal(
            Enumerable.Repeat<GridEntity?>(near, (int)(seconds / 0.5f)),
            Hits.Where(hit => clouds.Contains(hit.AttackData)).Select(hit => hit.Target)
        );
    }

    [Fact]
    public void A_felled_foe_flies_and_hits_all_on_its_way_once()
    {
        Enemy fallen = Foe(5, 4),
            near = Foe(6, 4),
            far = Foe(8, 4),
            boss = Foe(2, 5, "king-slime");
        Own("hecto-kick");
        AttackData kick = Attack("hecto-kick");
        boss.HealthSystem.ForceKill();
        // With 1 life left the kick is sure to fell this foe, which puts the rule below to the
        // test.
        near.HealthSystem.SetCurrentHealth(1, 0);
        Fell(fallen);
        Driver.Run(2);
        // A foe that a kick has felled isn't kicked on.
        Assert.Equal([near, far], Hits.Where(hit => hit.AttackData == kick).Select(hit => hit.Target));
    }

    [Fact]
    public void Nobody_is_kicked_without_power()
    {
        Enemy fallen = Foe(5, 4);
        Foe(6, 4);
        // The blessing stays owned but loses its tag values, and must then do nothing.
        Own("hecto-kick").ActiveTags.Clear();
        Fell(fallen);
        Driver.Run(2);
        Assert.Equal(0, Count(Attack("hecto-kick")));
    }

    void Fell(Enemy foe)
    {
        // With 1 life left, a plain blow at full damage rate is enough to kill.
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Strike(foe, new() { damageRate = 1, isNormalAttack = true });
    }
}
