/*
 * Plays a real game board in simulated time and checks what blessings send out, how long it lasts
 * and what ends it. A test grants a blessing, either from the content through Own or as a
 * hand-filled buff through _game.Give, puts down foes with Foe, then strikes, moves or lets Driver
 * run. The results are read from _sent, from a search of the scene tree with All, and from health,
 * stats and conditions. xUnit builds a new instance for each test case, so the game, the room and
 * _sent start afresh.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that stay with the hero for a while, and fight for it.</summary>
public sealed class CompanionBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly RoomController _room;
    /// <summary>
    /// Holds, in order of appearance, the modules spawned by the hero's attack system. Enemies have
    /// their own system, so their shots don't turn up here.
    /// </summary>
    readonly List<ModuleExecutor> _sent = [];

    public CompanionBlessingTests()
    {
        Driver.Manager<GameManager>().CurrentRoom = _room = new SceneObject("Room").Add(new RoomController());
        Attacks.OnModuleSpawned += (_, sent) => _sent.Add(sent);
        // With a base rate of zero no chance critical can disturb the counts. StrikeCritically
        // asks for its criticals by a modifier instead. The recalculation brings the new base into
        // the calculated stat.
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
        // The grade alone doesn't reach the running effect until the buffs are reapplied. The foe
        // two cells away is hurt only after that, and the single entry in _sent shows that the
        // first module grew instead of being replaced.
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
        // The behavior module is what makes this a shot: with null in its place the same hit
        // brings no cloak. A trap's shot has no attacker and still brings one.
        AttackData shot = new() { damageRate = 1, behaviorModule = isShot ? new ProjectileBehaviorModule() : null, behaviorDuration = 9, behaviorSpeed = 9, colliderData = new() { colliderRange = 0.5f } };
        Hero.HealthSystem!.TakeDamage(new() { DamageAmount = 1, Attacker = isFromTrap ? null : shooter.Object, IsFromTrap = isFromTrap, AttackData = shot }); // Every hero has it.
        Assert.Equal(cloaks, All<WindCloakObject>().Count);
        if (cloaks == 0) return;
        int life = Hero.CurrentHp;
        // The first hit leaves the hero immortal for a moment. Without this release, unchanged
        // life would prove nothing about the cloak.
        Hero.HealthSystem.ReleaseImmortal();
        // Two shots cross the cloak: the enemy's starts at (6, 4) towards the hero at (4, 4), the
        // hero's goes from there to the shooter at (8, 4). Only the first may be stopped, so the
        // hero's life stays and the shooter is hurt.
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
        // Two criticals are only counted, in customStateValue. The third sets the count back to 0
        // and sends one cloak, at the foe beside the struck one.
        StrikeCritically(struck, times: 2);
        Assert.Equal((2, 0), (blessing.customStateValue, _sent.Count));
        StrikeCritically(struck);
        Assert.Equal((0, beside.Object), (blessing.customStateValue, Assert.Single(_sent).Context.TargetTransform));
        beside.HealthSystem!.ForceKill(); // Every enemy has it.
        // With the neighbour dead, three more criticals fill the count again, and the struck foe
        // is the only target left.
        StrikeCritically(struck, times: 3);
        Assert.Equal(struck.Object, _sent[^1].Context.TargetTransform);
    }

    /// <summary>
    /// Scale asks for the number of prisons: 2 gives two, 6 is held to four, and 0 gives none.
    /// </summary>
    [Theory]
    [InlineData(2, 2)]
    [InlineData(6, 4)]
    [InlineData(0, 0)]
    public void The_fallen_release_prisons_that_hunt_the_nearest(float wanted, int prisons)
    {
        _game.Give(new SoulPrisonBuff { attackData = ((SoulPrisonBuff)Record("soul-prison").buffEffect).attackData }, (Chance, 1), (Scale, wanted));
        Enemy fallen = Foe(6, 6), near = Foe(7, 6), next = Foe(6, 4);
        // One point of life is left, so that the weak blow of Strike is enough to kill.
        fallen.HealthSystem!.SetCurrentHealth(1, 0); // As above.
        Strike(fallen);
        Assert.Equal(prisons, _sent.Count);
        // Seen from the fallen at (6, 6), near is 1 away and next is 2. Four prisons for two foes
        // go round the list twice, and the slice cuts the expected order to the case's number.
        Assert.Equal(new[] { near.Object, next.Object, near.Object, next.Object }[..prisons], _sent.Select(prison => prison.Context.TargetTransform));
        Assert.Equal(prisons, _sent.Select(prison => prison.startPosition).Distinct().Count());
    }

    [Fact]
    public void A_prism_waits_for_foes_and_begins_anew_in_each_room()
    {
        Own("rainbow-prism", grade: 3);
        // Seven seconds without a foe send nothing, but the wait isn't lost: two steps after a foe
        // appears the first module is out.
        Driver.Run(7);
        Assert.Empty(_sent);
        Enemy foe = Foe(6, 4);
        Driver.Step();
        Driver.Step();
        Assert.Single(_sent);
        Driver.Run(2);
        Assert.True(IsHurt(foe));
        // Clearing here means the last check covers the three seconds before the room is entered
        // and the four after it. It looks for moving attacks only, so other modules may appear.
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
        // Chance 1 makes each strike yield a shard, yet ten strikes release only eight, which is
        // the most that can be held.
        for (int i = 0; i < 10; i++) Strike(foe);
        Assert.Empty(_sent);
        Attacks.onActiveSkillComplete?.Invoke();
        Driver.Run(0.12f);
        Assert.Equal(3, _sent.Count);
        Driver.Run(1);
        Assert.Equal(8, _sent.Count);
        // This skill comes too soon after the last one and sends nothing, but the new shard is
        // kept. After two more seconds the next skill sends it within the call itself, before any
        // step is run.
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
        // Six stars leave in this time and they go to the foe at (6, 5), none to the one at (7,
        // 4). By then the cloud itself is gone.
        Driver.Run(3.5f);
        Assert.Equal((6, true), (_sent.Count, IsHurt(near)));
        Assert.All(_sent, star => Assert.Equal(near.Object, star.Context.TargetTransform));
        Assert.Empty(All<StarCloudBehavior>());

        // Karma brings a second one, in the same place.
        (Hero.AttributeSystem!.SummonDuplicateChance, Hero.AttributeSystem.SummonDuplicatePerformance) = (1, 0.5f); // Every hero has it.
        Hero.PerformMoveAction(Driver[4, 4]);
        Driver.StepUntil(() => All<StarCloudBehavior>().Count == 1, 2);
        // The condition does the work here: the move is tried again at each step until the hero
        // accepts it. The hero has then left (4, 4), so a second cloud found there belongs to the
        // first one's place and doesn't follow the hero.
        Driver.StepUntil(() => Hero.PerformMoveAction(Driver[3, 4]), 0.1f);
        Driver.Run(0.25f);
        Assert.Equal(2, All<StarCloudBehavior>().Count(cloud => cloud.Object.Position == new Vector2(4, 4)));
    }

    [Fact]
    public void Each_part_of_the_charge_calls_a_soldier()
    {
        // Time 25 makes a part of 25 percent. A charge of 0.2 passes none; going on to 0.8 passes
        // 0.25, 0.5 and 0.75 in one call, which must give three soldiers, not one.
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
        // After eight more seconds the speed is still 0.7 of the usual one, so the slowing neither
        // runs out nor piles up to 0.49.
        Driver.Run(8);
        Assert.Equal(usual * 0.7f, Speed(near));
        snow.SetBaseGrade(2);
        _game.Owned.ReapplyAllBuffs();
        Driver.Run(0.3f);
        Assert.Equal(usual * 0.7f, Speed(far));
        // Removal must give both foes their speed back at once: no step is run before the check.
        _game.Owned.RemoveBlessing(snow.InstanceID);
        Assert.Equal((usual, usual), (Speed(near), Speed(far)));

        static float Speed(Enemy foe) => foe.AttributeSystem!.GetCalculateStat(StatType.MoveSpeed); // Every enemy has it.
    }

    [Fact]
    public void Swords_fly_out_lie_near_and_fly_again_together_after_the_last_pickup()
    {
        // The foe must outlive the volleys, as the swords need a target for the whole test.
        Foe(7, 4).HealthSystem!.SetCheatImmortal(true); // Every enemy has it.
        BlessInstance blessing = Own("ego-sword", grade: 1);
        Driver.Step();
        Assert.Equal((3, 0), (_sent.Count, blessing.customStateValue));
        Driver.StepUntil(() => All<ItemEntity>().Count == 3, 4);
        Driver.Run(0.7f);
        // Collecting a sword changes the scene, so the three are kept in an array and can still be
        // picked by index later, even after the room has changed.
        ItemEntity[] lying = [.. All<ItemEntity>()];
        Assert.All(lying, sword => Assert.InRange(Vector2.Distance(sword.Object.Position, new(7, 4)), 1, 3));
        lying[0].BeCollected(Hero);
        Driver.Run(0.2f);
        lying[1].BeCollected(Hero);
        // The pickups are 0.2 s apart. Now 0.45 s have passed since the first but only 0.25 s
        // since the second, and both swords still wait. They fly together 0.1 s later, so each
        // pickup starts the wait again.
        Driver.Run(0.25f);
        Assert.Equal((3, 2), (_sent.Count, blessing.customStateValue));
        Driver.Run(0.1f);
        Assert.Equal(5, _sent.Count);
        // In the next room all are there again, and the one left behind is just a sword.
        Driver.Manager<EventManager>().OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
        Driver.Step();
        lying[2].BeCollected(Hero);
        Driver.Run(0.4f);
        // Five earlier launches and the three of the new room make 8. The old sword from the floor
        // must not add a ninth.
        Assert.Equal(8, _sent.Count);
        _game.Owned.RemoveBlessing(blessing.InstanceID);
        Driver.Run(3);
        Assert.Empty(All<ItemEntity>());
    }

    [Fact]
    public void Only_the_newest_flight_of_this_room_moves_a_sword()
    {
        var swords = new EgoSwordAmmoState();
        swords.BeginRoom(3);
        EgoSwordFlightToken[] flights = [.. Enumerable.Range(0, 3).Select(_ => swords.TryLaunch(out EgoSwordFlightToken flight) ? flight : default)];
        Assert.False(swords.TryLaunch(out _));
        // Once a sword is recovered and launched again it has a newer token, so the first flight's
        // token can't land it a second time.
        Assert.True(swords.TryLand(flights[0]) && swords.TryRecover(flights[0]) && swords.TryLaunch(out _));
        Assert.False(swords.TryLand(flights[0]));
        Assert.True(swords.TryLand(flights[1]));
        // A lower limit takes away the sword already on the ground. The one still in the air may
        // land, but it doesn't lie there to be recovered, and raising the limit again gives
        // neither back.
        swords.SetLimit(1);
        Assert.Equal((false, false), (swords.IsGrounded(flights[1]), swords.TryRecover(flights[1])));
        Assert.Equal((true, false), (swords.TryLand(flights[2]), swords.IsGrounded(flights[2])));
        swords.SetLimit(3);
        Assert.Equal(0, swords.UsableAmmoCount);
        swords.BeginRoom(2);
        // Nothing has been launched since BeginRoom, so no token can land, and both swords of the
        // new room are usable.
        Assert.Equal((false, 2), (swords.TryLand(new(1, 0, 2)), swords.UsableAmmoCount));
    }

    /// <summary>
    /// The expected factor is power divided by the sword's own damage rate: 0.8 / 0.32 = 2.5.
    /// Without the Power tag it stays 1. The modifier holds the factor less one, so the test adds 1
    /// to it.
    /// </summary>
    [Theory]
    [InlineData(0.8f, 2.5f)]
    [InlineData(null, 1)]
    public void A_sword_deals_what_its_power_says_and_without_power_its_own(float? power, float factor)
    {
        var record = (EgoSwordBuff)Record("ego-sword").buffEffect;
        AttackData sword = new() { damageRate = 0.32f, behaviorModule = record.swordAttackData.behaviorModule, behaviorDuration = 3, behaviorSpeed = 10 };
        Foe(6, 4);
        _game.Give(new EgoSwordBuff { swordAttackData = sword, swordDropItem = record.swordDropItem }, power is { } rate ? [(Power, rate), (Scale, 1)] : [(Scale, 1)]);
        Driver.Step();
        Assert.Equal(factor, 1 + Assert.Single(_sent).Context.OneTimeModifiers!.Single().Value, 0.001f); // It always has one.
    }

    /// <summary>
    /// The first flag tells whether the foe is caught at all, the second whether it is held long
    /// enough to be shocked. What happens in flight prevents both; what happens after the grab
    /// prevents only the shock.
    /// </summary>
    [Theory]
    [InlineData("holds", true, true)]
    [InlineData("hero is hit", true, false)]
    [InlineData("too far", true, false)]
    [InlineData("hit on the way", false, false)]
    [InlineData("room is left", false, false)]
    public void An_arm_grabs_and_holds_until_something_calls_it_back(string course, bool isStunned, bool isShocked)
    {
        _game.Give(new AncientMechanicalArmBuff(), (Time, 1), (Scale, 3));
        Enemy foe = Foe(6, 4);
        Driver.StepUntil(() => All<AncientMechanicalArmProjectile>().Count > 0, 2);
        if (course == "hit on the way") TakeHit();
        if (course == "room is left") foe.Object.IsOn = false;
        Driver.Run(0.5f);
        Assert.Equal(isStunned, foe.ConditionHandler!.HasStatus(StatusType.Stun)); // Every enemy has it.
        if (course == "hero is hit") TakeHit();
        if (course == "too far") Hero.Object.Position = new(0, 0);
        bool wasShocked = false;
        // The shock is noted at each step, since it may be over when the arm is gone. The wait
        // ends with the first shock or with the arm's return.
        Driver.StepUntil(() => (wasShocked |= foe.ConditionHandler.HasStatus(StatusType.Shock)) | All<AncientMechanicalArmProjectile>().Count == 0, 7);
        Assert.Equal(isShocked, wasShocked);
        Driver.StepUntil(() => All<AncientMechanicalArmProjectile>().Count == 0, 1);
        // Its clock stood while it was out.
        Driver.Run(0.4f);
        Assert.Empty(All<AncientMechanicalArmProjectile>());

        void TakeHit() => Hero.HealthSystem!.TakeDamage(new() { DamageAmount = 1 }); // Every hero has it.
    }

    [Theory]
    [InlineData("stays")]
    [InlineData("falls")]
    [InlineData("room")]
    public void A_shark_bites_where_its_prey_was_last_and_never_in_the_next_room(string course)
    {
        _game.Give(new ShadowAquariumBuff { explosionAttackData = Aquarium.explosionAttackData, eyeMarkPrefab = Aquarium.eyeMarkPrefab, sharkFrontPrefab = Aquarium.sharkFrontPrefab }, (Time, 1), (Power, 2));
        Enemy prey = Foe(6, 4);
        Driver.Run(1.5f);
        Assert.Single(All<ShadowAquariumMark>());
        // This foe comes after the mark is set, so it can't be chosen as prey. It stands one cell
        // away and shows whether the bite reached that far.
        Enemy beside = Foe(6, 5);
        if (course == "falls")
        {
            // On its way to the middle of its cell.
            prey.Object.Position = new(5.7f, 4);
            Driver.Step();
            prey.HealthSystem!.ForceKill(); // As above.
            Driver.Run(0.1f);
            Assert.Equal(new(6, 4), Assert.Single(All<ShadowAquariumMark>()).Object.Position);
        }
        if (course == "room") Driver.Manager<EventManager>().OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
        Driver.Run(0.8f);
        Assert.Equal((false, course == "room" ? 0 : 1), (IsHurt(beside), All<ShadowAquariumMark>().Count));
        // Living prey is bitten much later than fallen prey: 3.6 s after the common part of the
        // test against about 1.2 s. A new room takes the mark away, and no bite may follow.
        Driver.Run(course == "stays" ? 2.8f : 0.3f);
        Assert.Equal(course != "room", IsHurt(beside));
        if (course != "room") Assert.True(beside.ConditionHandler!.HasStatus(StatusType.Bleed)); // As above.
    }

    [Fact]
    public void Cracks_mark_and_the_charge_calls_lightning_on_the_marked()
    {
        var record = (VoidGreatswordBuff)Record("void-greatsword").buffEffect;
        _game.Give(new VoidGreatswordBuff { crackAttackData = record.crackAttackData, thunderAttackData = record.thunderAttackData, erosionMarkPrefab = record.erosionMarkPrefab, thunderPrefab = record.thunderPrefab }, (Chance, 100), (Time, 50));
        Enemy struck = Foe(6, 4), beside = Foe(7, 4), far = Foe(1, 1);
        Strike(struck);
        Driver.Run(0.2f);
        Assert.Equal(2, All<FollowingMark>().Count);
        // The sum is taken after the cracks have done their harm, so the loss of 30 comes from the
        // lightning alone. How it is shared between the two isn't checked.
        int before = struck.CurrentHp + beside.CurrentHp;
        // With Time 50 a charge of 0.9 passes one half only once, so lightning is called a single
        // time.
        Hero.thisController!.AddChargeProgress(0.9f); // Every hero has it.
        Driver.Run(0.2f);
        Assert.Equal((before - 30, false), (struck.CurrentHp + beside.CurrentHp, IsHurt(far)));
        struck.HealthSystem!.ForceKill(); // As above.
        Assert.Single(All<FollowingMark>());
        Driver.Manager<EventManager>().OnRoomExit?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
        Assert.Empty(All<FollowingMark>());
    }

    [Fact]
    public void Near_an_altar_the_hero_is_stronger_and_the_fallen_rise_for_it()
    {
        float usual = _game.Stat(StatType.Attack);
        Template altar = Driver.Content.Get<Template>("altar-body");
        SceneObject body = altar.Copy(_room.Object);
        body.Get<Alter>()!.Initialize(Driver[4, 7]); // The file gives it one.
        BlessInstance faith = Own("proof-of-faith");
        Driver.Step();
        Assert.Equal(usual * 1.05f, _game.Stat(StatType.Attack), 0.51f);

        Enemy fallen = Foe(5, 4), foe = Foe(7, 6);
        // Counts deaths told by the event manager. It must stay at one per fallen foe: a disciple
        // that ends is no further death.
        int died = 0;
        Driver.Manager<EventManager>().OnEnemyDied += _ => died++;
        Fell(fallen);
        Driver.Run(0.1f);
        Enemy disciple = Assert.Single(All<Enemy>(), enemy => enemy.IsDisciple);
        // The disciple has the hero's attack as it is now, altar bonus included. The room counts
        // one living enemy, which is foe, so a disciple doesn't keep the room from being cleared.
        Assert.Equal((_game.Stat(StatType.Attack), 1), (disciple.AttributeSystem!.GetCalculateStat(StatType.Attack), _room.GetAliveEnemyCount())); // Every enemy has it.
        // It hurts nobody who is strong, and can't be hurt.
        Enemy boss = Driver.Put<Enemy>("king-slime", 1, 1);
        foreach (Enemy target in new[] { foe, boss, disciple }) target.HealthSystem!.TakeDamage(new() { DamageAmount = 1, Attacker = disciple.Object }); // As above.
        Assert.Equal((true, false, false), (IsHurt(foe), IsHurt(boss), IsHurt(disciple)));
        Strike(disciple);
        Assert.False(disciple.IsDie);
        // It stands in the way later, and a blow that way sends it off.
        disciple.aiMachine?.OnDisableAI();
        Driver.Run(0.9f);
        Driver.Press(Key.D);
        Driver.Run(0.5f);
        Assert.Equal((true, 1), (disciple.IsDie, died));

        Fell(foe);
        Driver.Run(0.1f);
        // The first disciple may still be in the tree, so the search asks for a living one. This
        // one is left alone and ends by itself: alive after 9.6 s, dead after 10.1 s.
        disciple = Assert.Single(All<Enemy>(), enemy => enemy is { IsDisciple: true, IsDie: false });
        Driver.Run(9.5f);
        Assert.False(disciple.IsDie);
        Driver.Run(0.5f);
        Assert.Equal((true, 2), (disciple.IsDie, died));
        // Leaving the room must end the bonus while the blessing is still owned.
        Driver.Manager<EventManager>().OnRoomExit?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));
        Assert.Equal(usual, _game.Stat(StatType.Attack), 0.51f);
        _game.Owned.RemoveBlessing(faith.InstanceID);

        void Fell(Enemy enemy)
        {
            enemy.HealthSystem!.SetCurrentHealth(1, 0); // Every enemy has it.
            Strike(enemy);
        }
    }

    ShadowAquariumBuff Aquarium => (ShadowAquariumBuff)Record("shadow-aquarium").buffEffect;

    /// <summary>
    /// Searches the whole scene tree at the moment of the call. The list is a new one and doesn't
    /// follow later changes, so tests call it again after each run.
    /// </summary>
    List<T> All<T>() where T : class
    {
        List<T> found = [];
        Driver.Game.Tree.Root.GetAllInChildren(found);
        return found;
    }

    Bless Record(string name) => Driver.Content.Get<Bless>(name);

    /// <summary>
    /// Goes the way of a real blessing: the grade is set before it is added, and reapplying puts it
    /// into effect. The instance is returned so that tests can read its state, raise its grade or
    /// remove it.
    /// </summary>
    BlessInstance Own(string name, int grade = 0)
    {
        var blessing = new BlessInstance(Record(name), -1);
        blessing.SetBaseGrade(grade);
        _game.Owned.AddBlessing(blessing);
        _game.Owned.ReapplyAllBuffs();
        return blessing;
    }

    /// <summary>
    /// Registration makes the foe count for the room. The boss in the altar test is put down
    /// without it and so stays out of the count.
    /// </summary>
    Enemy Foe(int x, int y)
    {
        Enemy foe = Driver.Put<Enemy>("sparring-foe", x, y);
        _room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }

    static bool IsHurt(Enemy foe) => foe.HealthSystem is { } health && health.CurrentHp < health.MaxHp;

    /// <summary>
    /// Reports a hit straight to the attack system and spawns no module for it, so the blow itself
    /// adds nothing to _sent.
    /// </summary>
    void Strike(Enemy foe) => Attacks.OnTargetHit(foe.HealthSystem, new() { damageRate = 0.1f, isNormalAttack = true }, default, default);

    void StrikeCritically(Enemy foe, int times = 1)
    {
        for (int i = 0; i < times; i++)
            Attacks.OnTargetHit(foe.HealthSystem, new() { damageRate = 0.1f }, default, default, [new(this, BonusType.OnetimeCritical, 0)]);
    }
}
