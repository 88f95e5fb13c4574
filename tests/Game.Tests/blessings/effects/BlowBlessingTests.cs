using Engine;
using Xunit;

/// <summary>Blessings that answer a blow where it lands.</summary>
public sealed class BlowBlessingTests : IDisposable
{
    static readonly AttackData _normal = new() { damageRate = 0, isNormalAttack = true }, _wide = new() { damageRate = 0, synergyTags = AttackSynergyTag.Area };

    readonly BoardGame _game = new();
    readonly List<ModuleExecutor> _sent = [];
    readonly List<DamageInfo> _hits = [];

    public BlowBlessingTests()
    {
        // Whatever may happen does, critical hits too.
        Driver.Game.Add<IChance>(new FixedChance(0));
        Attacks.OnModuleSpawned += (_, flight) => _sent.Add(flight);
        Attacks.onAttackHit += (_, hit) => _hits.Add(hit);
    }

    GameDriver Driver => _game.Driver;
    Player Hero => _game.Hero;
    AttackSystem Attacks => Hero.AttackSystem!; // Every hero has it.

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Fire_and_lightning_stay_on_whom_a_normal_hit_meets()
    {
        Enemy foe = Foe(6, 4), other = Foe(7, 4);
        Give("ignition");
        Give("lightning-ring");
        Strike(other, _wide);
        Assert.Equal((false, false), (Has(other, StatusType.Burn), Has(other, StatusType.Shock)));
        Strike(foe);
        Assert.Equal((true, true), (Has(foe, StatusType.Burn), Has(foe, StatusType.Shock)));
    }

    [Theory]
    [InlineData(0.3f, 1, 3)]
    [InlineData(0.31f, 1, 0)]
    [InlineData(0.3f, 0.15f, 0)]
    public void The_weak_suffer_a_moment_longer(float life, float rate, int more)
    {
        Driver.Game.Add<IChance>(new FixedChance(0.99));
        Enemy foe = Foe(6, 4);
        HealthSystem health = foe.HealthSystem!; // Every enemy has it.
        float left = MathF.Round(health.MaxHp * life);
        Give("deep-wound");
        Wound();
        Driver.Run(0.05f);
        Assert.Equal(left, health.CurrentHp);
        Driver.Run(0.1f);
        Assert.Equal(left - more, health.CurrentHp);

        // The next one in the same body was never hurt.
        Wound();
        Pool.Return(foe.Object);
        Assert.Same(foe, Foe(6, 4));
        Driver.Run(0.2f);
        Assert.Equal(health.MaxHp, health.CurrentHp);

        void Wound()
        {
            health.SetCurrentHealth(left + MathF.Round(20 * rate), 0);
            Strike(foe, new() { damageRate = rate, isNormalAttack = true });
        }
    }

    [Theory]
    [InlineData("hand-axe", 2)]
    [InlineData("phantom-sword", 1)]
    public void An_axe_and_a_sword_follow_as_often_as_they_can(string name, float cooldown)
    {
        Foe(3, 4);
        Enemy ahead = Foe(5, 4);
        Hero.Direction = Direction.Right;
        Give(name);
        AttackData attack = Attack(name);
        Driver.Run(cooldown);
        foreach (int times in (ReadOnlySpan<int>)[1, 2])
        {
            Strike(ahead);
            Strike(ahead);
            Driver.Run(cooldown);
            Assert.Equal(times, Count(attack));
        }
        Assert.All(_hits, hit => Assert.Same(ahead, hit.Target));
    }

    [Fact]
    public void Two_pieces_fly_on_to_both_sides_of_the_blow()
    {
        Give("fission-core");
        Strike(Foe(6, 4));
        Assert.Equal([(0.71f, 0.71f), (0.71f, -0.71f)], _sent.Select(piece => (MathF.Round(piece.direction.X, 2), MathF.Round(piece.direction.Y, 2))));
    }

    [Fact]
    public void Critical_hits_are_answered_now_and_then_and_never_by_themselves()
    {
        Enemy struck = Foe(5, 4), behind = Foe(6, 4), beside = Foe(5, 6);
        Hero.Direction = Direction.Right;
        (AttackData call, AttackData nail) = (Attack("megaphone"), Attack("large-nail"));
        Give("megaphone");
        Strike(struck);
        Strike(struck);
        Driver.Run(0.2f);
        Assert.Equal([behind], _hits.Where(hit => hit.AttackData == call).Select(hit => hit.Target));
        _game.Owned.ClearAllArtifacts(clearDictionary: true);

        Give("large-nail");
        Strike(struck);
        Strike(struck);
        Driver.Run(0.6f);
        Assert.Equal([struck, behind], _hits.Where(hit => hit.AttackData == nail).Select(hit => hit.Target));
        Assert.Single(_sent);
        Assert.DoesNotContain(_hits, hit => hit.Target == beside);
    }

    [Fact]
    public void Whoever_falls_bursts_and_a_crowd_doesnt_burst_for_ever()
    {
        Enemy[] crowd = [.. Enumerable.Range(0, 9).Select(i => Foe(5 + i % 3, 3 + i / 3))];
        Give("big-bang");
        AttackData bang = Attack("big-bang");
        crowd[4].HealthSystem?.ForceKill();
        Driver.Run(0.09f);
        Assert.Equal(8, Count(bang));
        Driver.Run(3);
        int after = Count(bang);
        Assert.InRange(after, 9, 100);
        Driver.Run(1);
        Assert.Equal(after, Count(bang));
    }

    [Fact]
    public void A_cold_wave_freezes_all_but_bosses_and_hurts_nobody()
    {
        Enemy foe = Foe(5, 5), boss = Foe(2, 5, "king-slime");
        Give("blue-nova");
        Hero.MoveSystem?.MoveTo(Driver[4, 5]);
        Driver.Run(0.5f);
        Assert.Equal((true, false), (Has(foe, StatusType.Freeze), Has(boss, StatusType.Freeze)));
        Assert.Equal((foe.HealthSystem!.MaxHp, boss.HealthSystem!.MaxHp), (foe.CurrentHp, boss.CurrentHp)); // Every enemy has it.
        Assert.Contains(_hits, hit => hit.Target == boss);
    }

    [Fact]
    public void What_burned_out_flares_up_unless_it_was_taken_away()
    {
        Enemy foe = Foe(6, 4);
        Give("ember");
        AttackData ember = Attack("ember");
        foe.ConditionHandler!.AddEffect(StatusType.Burn, 0, Hero, this); // As above.
        foe.ConditionHandler.ReleaseAllConditions();
        Driver.Run(0.2f);
        Assert.Equal(0, Count(ember));
        foe.ConditionHandler.AddEffect(StatusType.Burn, 0, Hero, this);
        Driver.Run(3.3f);
        Assert.Equal(1, Count(ember));
    }

    [Fact]
    public void A_spear_falls_once_for_each_cell_of_a_wide_blow()
    {
        Enemy one = Foe(6, 4), other = Foe(7, 4);
        AttackData spear = Attack("longinus");
        Give("longinus");
        Strike(one, _wide);
        Strike(one, _wide);
        Strike(other, _wide);
        Driver.Run(0.2f);
        Assert.Equal(2, Count(spear));
        Strike(other, _wide);
        Driver.Run(0.2f);
        Assert.Equal(3, Count(spear));
    }

    BlessInstance Give(string name, int grade = 0)
    {
        var blessing = new BlessInstance(Driver.Content.Get<Bless>(name), -1);
        blessing.SetBaseGrade(grade);
        _game.Owned.AddBlessing(blessing);
        _game.Owned.ReapplyAllBuffs();
        return blessing;
    }

    static bool Has(Enemy foe, StatusType status) => foe.ConditionHandler?.HasStatus(status) == true;

    int Count(AttackData attack) => _hits.Count(hit => hit.AttackData == attack);

    AttackData Attack(string name) => Driver.Content.Get<AttackData>(name);

    Enemy Foe(int x, int y, string kind = "sparring-foe") => Driver.Put<Enemy>(kind, x, y);

    void Strike(Enemy foe, AttackData? attack = null) => Attacks.OnTargetHit(foe.HealthSystem, attack ?? _normal, default, default);
}
