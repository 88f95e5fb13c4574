using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that stay with the hero for a while, and fight for it.</summary>
public sealed class CompanionBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly RoomController _room;
    readonly List<ModuleExecutor> _sent = [];

    public CompanionBlessingTests()
    {
        Driver.Manager<GameManager>().CurrentRoom = _room = new SceneObject("Room").Add(new RoomController());
        Attacks.OnModuleSpawned += (_, sent) => _sent.Add(sent);
        Hero.AttributeSystem!.SetBaseStat(StatType.CriticalRate, 0); // Every hero has it.
        Hero.AttributeSystem.ForceRecalculate();
    }

    GameDriver Driver => _game.Driver;
    Player Hero => _game.Hero;
    AttackSystem Attacks => Hero.AttackSystem!; // Every hero has it.

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_sun_cloak_grows_and_stays_the_same_cloak()
    {
        BlessInstance blessing = Own("sun-cloak");
        Enemy near = Foe(5, 4), far = Foe(6, 4);
        Driver.Run(1.2f);
        Assert.Equal((true, false), (IsHurt(near), IsHurt(far)));
        blessing.SetBaseGrade(3);
        _game.Owned.ReapplyAllBuffs();
        Driver.Run(0.7f);
        Assert.True(IsHurt(far));
        ModuleExecutor cloak = Assert.Single(_sent);
        _game.Owned.RemoveBlessing(blessing.InstanceID);
        Assert.False(cloak.IsActive);
    }

    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 1)]
    [InlineData(false, false, 0)]
    public void A_wind_cloak_answers_shots_and_stops_the_next_ones(bool isShot, bool isFromTrap, int cloaks)
    {
        Own("wind-cloak");
        Enemy shooter = Foe(8, 4);
        AttackData shot = new() { damageRate = 1, behaviorModule = isShot ? new ProjectileBehaviorModule() : null, behaviorDuration = 9, behaviorSpeed = 9, colliderData = new() { colliderRange = 0.5f } };
        Hero.HealthSystem!.TakeDamage(new() { DamageAmount = 1, Attacker = isFromTrap ? null : shooter.Object, IsFromTrap = isFromTrap, AttackData = shot }); // Every hero has it.
        Assert.Equal(cloaks, All<WindCloakObject>().Count);
        if (cloaks == 0) return;
        int life = Hero.CurrentHp;
        Hero.HealthSystem.ReleaseImmortal();
        shooter.AttackSystem!.CreateModuleExecutor(shot, shooter, Hero.Object, new(4, 4, 0), new(6, 4, 0)); // Every enemy has it.
        Attacks.CreateModuleExecutor(shot, Hero, shooter.Object, new(8, 4, 0), new(4, 4, 0));
        Driver.Run(0.6f);
        Assert.Equal((life, true), (Hero.CurrentHp, IsHurt(shooter)));
        Driver.Run(1.2f);
        Assert.Empty(All<WindCloakObject>());
    }

    [Fact]
    public void Critical_hits_add_up_to_cloaks_that_spare_the_struck_unless_it_is_alone()
    {
        BlessInstance blessing = Own("soul-tracker-cloak", grade: 3);
        Enemy struck = Foe(6, 6), beside = Foe(7, 6);
        StrikeCritically(struck, times: 2);
        Assert.Equal((2, 0), (blessing.customStateValue, _sent.Count));
        StrikeCritically(struck);
        Assert.Equal((0, beside.Object), (blessing.customStateValue, Assert.Single(_sent).Context.TargetTransform));
        beside.HealthSystem!.ForceKill(); // Every enemy has it.
        StrikeCritically(struck, times: 3);
        Assert.Equal(struck.Object, _sent[^1].Context.TargetTransform);
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(6, 4)]
    [InlineData(0, 0)]
    public void The_fallen_release_prisons_that_hunt_the_nearest(float wanted, int prisons)
    {
        _game.Give(new SoulPrisonBuff { attackData = ((SoulPrisonBuff)Record("soul-prison").buffEffect).attackData }, (Chance, 1), (Scale, wanted));
        Enemy fallen = Foe(6, 6), near = Foe(7, 6), next = Foe(6, 4);
        fallen.HealthSystem!.SetCurrentHealth(1, 0); // As above.
        Strike(fallen);
        Assert.Equal(prisons, _sent.Count);
        Assert.Equal(new[] { near.Object, next.Object, near.Object, next.Object }[..prisons], _sent.Select(prison => prison.Context.TargetTransform));
        Assert.Equal(prisons, _sent.Select(prison => prison.startPosition).Distinct().Count());
    }

    [Fact]
    public void A_prism_waits_for_foes_and_begins_anew_in_each_room()
    {
        Own("rainbow-prism", grade: 3);
        Driver.Run(7);
        Assert.Empty(_sent);
        Enemy foe = Foe(6, 4);
        Driver.Step();
        Driver.Step();
        Assert.Single(_sent);
        Driver.Run(2);
        Assert.True(IsHurt(foe));
        _sent.Clear();
        Driver.Run(3);
        Driver.Manager<EventManager>().OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
        Driver.Run(4);
        Assert.DoesNotContain(_sent, sent => sent.Context.AttackData.behaviorModule is MovingAttackBehaviorModule);
    }

    [Fact]
    public void Shards_gather_and_a_skill_sends_them_out_one_by_one()
    {
        _game.Give(new HoarfrostBuff { attackData = ((HoarfrostBuff)Record("hoarfrost").buffEffect).attackData }, (Chance, 1));
        Enemy foe = Foe(6, 4);
        for (int i = 0; i < 10; i++) Strike(foe);
        Assert.Empty(_sent);
        Attacks.onActiveSkillComplete?.Invoke();
        Driver.Run(0.12f);
        Assert.Equal(3, _sent.Count);
        Driver.Run(1);
        Assert.Equal(8, _sent.Count);
        Strike(foe);
        Attacks.onActiveSkillComplete?.Invoke();
        Driver.Run(0.2f);
        Assert.Equal(8, _sent.Count);
        Driver.Run(2);
        Attacks.onActiveSkillComplete?.Invoke();
        Assert.Equal(9, _sent.Count);
    }

    [Fact]
    public void A_cloud_stays_and_shoots_all_around_it()
    {
        var record = (StarCloudBuff)Record("star-cloud").buffEffect;
        _game.Give(new StarCloudBuff { attackData = record.attackData, cloudPrefab = record.cloudPrefab }, (Chance, 1), (Scale, 3));
        Enemy near = Foe(6, 5);
        Foe(7, 4);
        Assert.True(Hero.PerformMoveAction(Driver[5, 4]));
        Driver.StepUntil(() => _sent.Count > 0, 2);
        Driver.Run(3.5f);
        Assert.Equal((6, true), (_sent.Count, IsHurt(near)));
        Assert.All(_sent, star => Assert.Equal(near.Object, star.Context.TargetTransform));
        Assert.Empty(All<StarCloudBehavior>());
    }

    [Fact]
    public void Each_part_of_the_charge_calls_a_soldier()
    {
        _game.Give(new ToySoldierBuff { attackData = ((ToySoldierBuff)Record("toy-soldier").buffEffect).attackData }, (Time, 25));
        Hero.thisController!.AddChargeProgress(0.2f); // Every hero has it.
        Assert.Empty(_sent);
        Hero.thisController.AddChargeProgress(0.6f);
        Assert.Equal(3, _sent.Count);
    }

    [Fact]
    public void Snow_slows_whoever_stands_in_it()
    {
        BlessInstance snow = Own("snowy-mountain");
        Enemy near = Foe(6, 6), far = Foe(7, 4);
        float usual = Speed(far);
        // The same condition of the same moment keeps the snow's away at first.
        near.ConditionHandler!.AddEffect(StatusType.Frostbite, 0, Hero, this); // Every enemy has it.
        near.ConditionHandler.RemoveEffectsByOwner(this);
        Driver.Run(0.5f);
        Assert.Equal((usual * 0.7f, usual), (Speed(near), Speed(far)));
        Driver.Run(8);
        Assert.Equal(usual * 0.7f, Speed(near));
        snow.SetBaseGrade(2);
        _game.Owned.ReapplyAllBuffs();
        Driver.Run(0.3f);
        Assert.Equal(usual * 0.7f, Speed(far));
        _game.Owned.RemoveBlessing(snow.InstanceID);
        Assert.Equal((usual, usual), (Speed(near), Speed(far)));

        static float Speed(Enemy foe) => foe.AttributeSystem!.GetCalculateStat(StatType.MoveSpeed); // Every enemy has it.
    }

    List<T> All<T>() where T : class
    {
        List<T> found = [];
        Driver.Game.Tree.Root.GetAllInChildren(found);
        return found;
    }

    Bless Record(string name) => Driver.Content.Get<Bless>(name);

    BlessInstance Own(string name, int grade = 0)
    {
        var blessing = new BlessInstance(Record(name), -1);
        blessing.SetBaseGrade(grade);
        _game.Owned.AddBlessing(blessing);
        _game.Owned.ReapplyAllBuffs();
        return blessing;
    }

    Enemy Foe(int x, int y)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", x, y);
        _room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }

    static bool IsHurt(Enemy foe) => foe.HealthSystem is { } health && health.CurrentHp < health.MaxHp;

    void Strike(Enemy foe) => Attacks.OnTargetHit(foe.HealthSystem, new() { damageRate = 0.1f, isNormalAttack = true }, default, default);

    void StrikeCritically(Enemy foe, int times = 1)
    {
        for (int i = 0; i < times; i++)
            Attacks.OnTargetHit(foe.HealthSystem, new() { damageRate = 0.1f }, default, default, [new(this, BonusType.OnetimeCritical, 0)]);
    }
}
