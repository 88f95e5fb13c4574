/*
 * Runs blessings whose helpers outlast the moment that called them: prisms, shards, clouds,
 * soldiers, snow, bees, an arm, sharks, marks and risen foes. Tests give a blessing with tuned
 * conditions, place foes, then advance the Driver in short spans and look at Sent, at live objects
 * through All, or at the foes' health and conditions. The spans bracket a moment, one ending just
 * before an event and the next just after it, so changing one shifts those that follow.
 * LetSharkCome, BelieveBesideAltar and Fell prepare the longer scenes.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that stay with the hero for a while, and fight for it.</summary>
public sealed class CompanionBlessingTests : CompanionFight
{
    [Fact]
    public void A_prism_waits_for_foes_and_begins_anew_in_each_room()
    {
        Own("rainbow-prism", grade: 3);
        Driver.Run(7);
        // Seven seconds without a foe launch nothing, yet two steps after one appears the first
        // attack is out, so the prism is ready and merely lacks a target.
        Assert.Empty(Sent);
        Enemy foe = Foe(6, 4);
        Driver.Step();
        Driver.Step();
        Assert.Single(Sent);
        Driver.Run(2);
        Assert.True(IsHurt(foe));
        Sent.Clear();
        Driver.Run(3);
        Board.EnterRoom();
        Driver.Run(4);
        // Time before the new room must not count: three seconds there and four here would
        // otherwise add up to the moving attack.
        Assert.DoesNotContain(Sent, sent => sent.Context.AttackData.behaviorModule is MovingAttackBehaviorModule);
    }

    [Fact]
    public void Shards_gather_and_a_skill_sends_them_out_one_by_one()
    {
        Board.Give("hoarfrost", (Chance, 1));
        Enemy foe = Foe(6, 4);
        for (int i = 0; i < 10; i++)
            Strike(foe);
        Assert.Empty(Sent);
        Attacks.onActiveSkillComplete?.Invoke();
        Driver.Run(0.12f);
        Assert.Equal(3, Sent.Count);
        Driver.Run(1);
        // Ten hits yield only eight shards, so gathering stops at eight. They leave in a row:
        // three within 0.12 seconds, the rest within the next second.
        Assert.Equal(8, Sent.Count);
        Strike(foe);
        Attacks.onActiveSkillComplete?.Invoke();
        Driver.Run(0.2f);
        // A skill this soon after the last volley sends nothing, but the new shard is kept. Two
        // seconds later the next skill releases it at once, which makes nine.
        Assert.Equal(8, Sent.Count);
        Driver.Run(2);
        Attacks.onActiveSkillComplete?.Invoke();
        Assert.Equal(9, Sent.Count);
    }

    [Fact]
    public void A_cloud_stays_and_shoots_all_around_it()
    {
        Board.Give("star-cloud", (Chance, 1), (Scale, 3));
        Enemy near = Foe(6, 5);
        Foe(7, 4);
        Assert.True(Hero.PerformMoveAction(Driver[5, 4]));
        Driver.StepUntil(() => Sent.Count > 0, 2);
        Driver.Run(3.5f);
        Assert.Equal((6, true), (Sent.Count, IsHurt(near)));
        // From (5, 4) the foe at (6, 5) is about 1.4 cells away and the one at (7, 4) is 2, so the
        // nearer one draws all six stars.
        Assert.All(Sent, star => Assert.Equal(near.Object, star.Context.TargetTransform));
        Assert.Empty(All<StarCloudBehavior>());
    }

    [Fact]
    public void Karma_brings_a_second_cloud_to_the_same_place_though_the_hero_goes_on()
    {
        Board.Give("star-cloud", (Chance, 1), (Scale, 3));
        Foe(6, 5);
        Hero.AttributeSystem.Tune(this, tuning =>
            (tuning.SummonDuplicateChance, tuning.SummonDuplicatePerformance) = (1, 0.5f)
        );
        Hero.PerformMoveAction(Driver[5, 4]);
        Driver.StepUntil(() => All<StarCloudBehavior>().Count == 1, 2);
        // The move is tried again at each step until it is accepted, so the hero has left (5, 4)
        // before the second cloud appears there.
        Driver.StepUntil(() => Hero.PerformMoveAction(Driver[4, 4]), 0.1f);
        Driver.Run(0.25f);
        Assert.Equal(2, All<StarCloudBehavior>().Count(cloud => cloud.Object.Position == new Vector2(5, 4)));
    }

    [Fact]
    public void Each_part_of_the_charge_calls_a_soldier()
    {
        Board.Give(
            new ToySoldierBuff
            {
                attacks = ((ToySoldierBuff)Driver.Content.Get<Bless>("toy-soldier").buffEffect).attacks,
            },
            (Time, 25)
        );
        // With a soldier for each 25 percent, 0.2 stays below the first mark, while the sum of 0.8
        // has passed 0.25, 0.5 and 0.75 and calls three.
        Hero.thisController.AddChargeProgress(0.2f);
        Assert.Empty(Sent);
        Hero.thisController.AddChargeProgress(0.6f);
        Assert.Equal(3, Sent.Count);
    }

    [Fact]
    public void Snow_slows_whoever_stands_in_it()
    {
        BlessInstance snow = Own("snowy-mountain");
        Enemy near = Foe(6, 6),
            far = Foe(7, 4);
        float usual = Speed(far);
        // A condition comes only once in a moment, so this one keeps that of the snow away at first.
        near.ConditionHandler.AddEffect(StatusType.Frostbite, 0, Hero, this);
        near.ConditionHandler.RemoveEffectsByOwner(this);
        Driver.Run(0.5f);
        // Being slowed here shows that the snow tries again after its first attempt was refused.
        // The far foe stands 3 cells away, the near one about 2.8, just inside the reach.
        Assert.Equal((usual * 0.7f, usual), (Speed(near), Speed(far)));
        Driver.Run(8);
        Assert.Equal(usual * 0.7f, Speed(near));
        snow.SetBaseGrade(2);
        Board.Owned.ReapplyAllBuffs();
        Driver.Run(0.3f);
        // The higher grade widens the snow that is already lying, and losing the blessing must
        // give both foes their speed back at once.
        Assert.Equal(usual * 0.7f, Speed(far));
        Board.Owned.RemoveBlessing(snow.InstanceID);
        Assert.Equal((usual, usual), (Speed(near), Speed(far)));

        static float Speed(Enemy foe) => foe.AttributeSystem.GetCalculateStat(StatType.MoveSpeed);
    }

    [Fact]
    public void Bees_find_their_way_and_sting_once()
    {
        Board.Give(
            new BeehiveBuff { beeAttackData = Attack("bee"), honeyCombAttackData = Attack("honeycomb") },
            (Chance, 1),
            (Scale, 3)
        );
        Enemy foe = Foe(6, 4);
        Strike(foe);
        Assert.Equal(3, Sent.Count);
        int before = foe.CurrentHp;
        Driver.Run(2);
        Assert.Equal(3 * 4, before - foe.CurrentHp); // A fifth of 20 each.
        Assert.All(Sent, bee => Assert.False(bee.Object.IsActive));
    }

    /// <summary>
    /// The stun tells that the arm arrived, the shock that it held on to the end. A disturbance
    /// before the grab prevents both, one after it only the shock.
    /// </summary>
    [Theory]
    [InlineData("holds", true, true)]
    [InlineData("hero is hit", true, false)]
    [InlineData("too far", true, false)]
    [InlineData("hit on the way", false, false)]
    [InlineData("room is left", false, false)]
    public void An_arm_grabs_and_holds_until_something_calls_it_back(string course, bool isStunned, bool isShocked)
    {
        Board.Give(new AncientMechanicalArmBuff(), (Time, 1), (Scale, 3));
        Enemy foe = Foe(6, 4);
        Driver.StepUntil(() => All<AncientMechanicalArmProjectile>().Count > 0, 2);
        if (course == "hit on the way")
            TakeHit();
        if (course == "room is left")
            foe.Object.IsOn = false;
        Driver.Run(0.5f);
        Assert.Equal(isStunned, foe.ConditionHandler.HasStatus(StatusType.Stun));
        if (course == "hero is hit")
            TakeHit();
        if (course == "too far")
            Hero.Object.Position = new(0, 0);
        bool wasShocked = false;
        // The shock may pass before the arm is gone, so it is remembered as soon as it is seen.
        // The wait ends with the shock or with the arm, whichever comes first.
        Driver.StepUntil(
            () =>
                (wasShocked |= foe.ConditionHandler.HasStatus(StatusType.Shock))
                | All<AncientMechanicalArmProjectile>().Count == 0,
            7
        );
        Assert.Equal(isShocked, wasShocked);
        Driver.StepUntil(() => All<AncientMechanicalArmProjectile>().Count == 0, 1);
        // The blessing's clock stood while the arm was out, so no other arm comes at once.
        Driver.Run(0.4f);
        Assert.Empty(All<AncientMechanicalArmProjectile>());

        void TakeHit() => Hero.HealthSystem.TakeDamage(Fighters.Hit(1));
    }

    [Theory]
    [InlineData("chronological-aura", typeof(ChronologicalAuraBehavior))]
    [InlineData("destroyer-horn", typeof(ModuleExecutor))]
    [InlineData("ancient-mechanical-arm", typeof(AncientMechanicalArmProjectile))]
    public void What_a_lost_blessing_has_begun_runs_out_in_its_own_time(string name, Type begun)
    {
        Foe(6, 4);
        BlessInstance blessing = Board.Give(name, (Chance, 1), (Time, 1), (Scale, 3));
        Hero.MoveSystem.MoveTo(Driver[4, 5]);
        Driver.StepUntil(() => Count() > 0, 2);
        Board.Owned.RemoveBlessing(blessing.InstanceID);
        Driver.Run(0.1f);
        Assert.Equal(1, Count());
        Driver.StepUntil(() => Count() == 0, 12);

        // The exact type is compared, so derived components do not count, and those switched off
        // are left out.
        int Count() => All<Component>().Count(part => part.GetType() == begun && part.IsActive);
    }

    [Fact]
    public void A_shark_bites_where_its_prey_stands()
    {
        Enemy beside = LetSharkCome(out _);
        // A living prey keeps the shark waiting: no bite after 0.8 seconds, but one within the 2.8
        // that follow.
        Driver.Run(0.8f);
        Assert.False(IsHurt(beside));
        Assert.Single(All<ShadowAquariumMark>());
        Driver.Run(2.8f);
        AssertBitten(beside);
    }

    [Fact]
    public void A_shark_bites_where_its_prey_fell()
    {
        Enemy beside = LetSharkCome(out Enemy prey);
        // The prey is still on its way to the middle of its cell.
        prey.Object.Position = new(5.7f, 4);
        Driver.Step();
        prey.HealthSystem.ForceKill();
        Driver.Run(0.1f);
        // The mark settles on the middle of the cell, (6, 4), and not on 5.7, where the prey died.
        // The bite then comes between 0.9 and 1.2 seconds after the death.
        Assert.Equal(new(6, 4), Assert.Single(All<ShadowAquariumMark>()).Object.Position);
        Driver.Run(0.8f);
        Assert.False(IsHurt(beside));
        Driver.Run(0.3f);
        AssertBitten(beside);
    }

    [Fact]
    public void A_shark_never_bites_in_the_next_room()
    {
        Enemy beside = LetSharkCome(out _);
        Board.EnterRoom();
        Driver.Run(0.8f);
        Assert.Empty(All<ShadowAquariumMark>());
        // After 1.1 seconds in all, the mark is gone and the neighbour unhurt.
        Driver.Run(0.3f);
        Assert.False(IsHurt(beside));
    }

    [Fact]
    public void Cracks_mark_and_the_charge_calls_lightning_on_the_marked()
    {
        Board.Give("void-greatsword", (Chance, 100), (Time, 50));
        Enemy struck = Foe(6, 4),
            beside = Foe(7, 4),
            far = Foe(1, 1);
        Strike(struck);
        Driver.Run(0.2f);
        // One hit marks the struck foe and its neighbour. The far one stays unmarked, which is why
        // the lightning must miss it later.
        Assert.Equal(2, All<FollowingMark>().Count);
        int before = struck.CurrentHp + beside.CurrentHp;
        Hero.thisController.AddChargeProgress(0.9f);
        Driver.Run(0.2f);
        // The 30 is the loss of both marked foes together. A charge of 0.9 passes the mark of 50
        // percent once, so lightning is called a single time.
        Assert.Equal((before - 30, false), (struck.CurrentHp + beside.CurrentHp, IsHurt(far)));
        struck.HealthSystem.ForceKill();
        Assert.Single(All<FollowingMark>());
        Board.LeaveRoom();
        Assert.Empty(All<FollowingMark>());
    }

    [Fact]
    public void Near_an_altar_the_hero_is_stronger()
    {
        float usual = Board.Stat(StatType.Attack);
        BelieveBesideAltar();
        Driver.Step();
        Assert.Equal(usual * 1.05f, Board.Stat(StatType.Attack), 0.51f);
        Board.LeaveRoom();
        Assert.Equal(usual, Board.Stat(StatType.Attack), 0.51f);
    }

    [Fact]
    public void Whoever_falls_near_an_altar_rises_for_the_hero_and_hurts_only_the_weak()
    {
        BelieveBesideAltar();
        Enemy fallen = Foe(5, 4),
            foe = Foe(7, 6);
        Enemy disciple = Fell(fallen);
        // The disciple takes over the hero's attack value and is not counted among the living
        // enemies of the room: only the foe at (7, 6) is.
        Assert.Equal(
            (Board.Stat(StatType.Attack), 1),
            (disciple.AttributeSystem.GetCalculateStat(StatType.Attack), Room.GetAliveEnemyCount())
        );
        // The boss is put in after the count above, so it cannot disturb it. The disciple's own
        // hit is tried on all three, itself included.
        Enemy boss = Driver.Put<Enemy>("king-slime", 1, 1);
        foreach (Enemy target in new[] { foe, boss, disciple })
            target.HealthSystem.TakeDamage(Fighters.Hit(1, disciple));
        Assert.Equal((true, false, false), (IsHurt(foe), IsHurt(boss), IsHurt(disciple)));
    }

    [Fact]
    public void A_press_towards_the_risen_sends_it_away_which_is_no_second_death()
    {
        int died = 0;
        Driver.Manager<EventManager>().OnEnemyDied += _ => died++;
        BelieveBesideAltar();
        Enemy fallen = Foe(5, 4);
        Foe(7, 6);
        Enemy disciple = Fell(fallen);
        Strike(disciple);
        Assert.False(disciple.IsDie);
        // The AI is off so that the risen stays at (5, 4), the side of the hero at (4, 4) to which
        // the D key points.
        disciple.aiMachine.OnDisableAI();
        Driver.Run(0.9f);
        Driver.Press(Key.D);
        Driver.Run(0.5f);
        // The one death counted is that of the original foe. Sending the risen away sets IsDie
        // without raising the event again.
        Assert.Equal((true, 1), (disciple.IsDie, died));
    }

    [Fact]
    public void The_risen_goes_by_itself_after_ten_seconds()
    {
        int died = 0;
        Driver.Manager<EventManager>().OnEnemyDied += _ => died++;
        BelieveBesideAltar();
        Enemy disciple = Fell(Foe(7, 6));
        // Fell has already used 0.1 seconds, so this looks at 9.6 seconds and the next check at
        // 10.1, either side of the ten.
        Driver.Run(9.5f);
        Assert.False(disciple.IsDie);
        Driver.Run(0.5f);
        Assert.Equal((true, 1), (disciple.IsDie, died));
    }

    /// <returns>Another foe, beside the one that the shark has marked.</returns>
    Enemy LetSharkCome(out Enemy prey)
    {
        Board.Give("shadow-aquarium", (Time, 1), (Power, 2));
        prey = Foe(6, 4);
        Driver.Run(1.5f);
        Assert.Single(All<ShadowAquariumMark>());
        // The neighbour is placed only once the mark exists, so the shark cannot have chosen it as
        // prey.
        return Foe(6, 5);
    }

    static void AssertBitten(Enemy foe) =>
        Assert.Equal((true, true), (IsHurt(foe), foe.ConditionHandler.HasStatus(StatusType.Bleed)));

    void BelieveBesideAltar()
    {
        Driver.Content.Get<Template>("altar").Copy(Room.Object).Get<Alter>().Initialize(Driver[4, 7]);
        Own("proof-of-faith");
    }

    /// <returns>The one that has risen in the foe's place.</returns>
    Enemy Fell(Enemy foe)
    {
        // With one point of life and no shield, the weak strike is enough to kill. The filter
        // below then passes over the dead body and takes the living disciple.
        foe.HealthSystem.SetCurrentHealth(1, 0);
        Strike(foe);
        Driver.Run(0.1f);
        return Assert.Single(All<Enemy>(), static enemy => enemy is { IsDisciple: true, IsDie: false });
    }
}
