/*
 * Plays a fight room through simulated time and checks what blessings do when a clock ticks, the
 * hero steps or a blow lands. The constructor makes one room the current one and counts blessing
 * activations in _flashes. A test puts enemies on the board, gives a blessing with its tagged
 * numbers, and then lets time pass with Driver.Run, walks the hero or strikes. Enter announces the
 * same _room in which Foe registers its enemies, so both must keep to that one object. xUnit
 * builds a new instance for each case, so neither the board nor the count carries over.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that steps and clocks set off, and some that wait for a blow.</summary>
public sealed class StepBlessingTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly RoomController _room;
    /// <summary>
    /// Counts activations of whatever blessing is owned, so the tests that read it give the hero a
    /// single one.
    /// </summary>
    int _flashes;

    public StepBlessingTests()
    {
        // The manager and the field hold the same object: an enemy registered through _room is in
        // the room that the game takes for the current one.
        Driver.Manager<GameManager>().CurrentRoom = _room = Driver.MakeRoom(RoomType.CombatNoSecret);
        Driver.Manager<EventManager>().OnBlessingEffectActivated += _ => _flashes++;
    }

    GameDriver Driver => _game.Driver;
    Player Hero => _game.Hero;

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Three idle seconds spend nothing of the stock of 10. The clock is long full by then, so the
    /// first bolt comes within 0.1 s of the foes' arrival instead of a whole second later.
    /// </summary>
    [Fact]
    public void A_thunderbolt_waits_for_an_enemy_and_has_ten_strikes_in_a_room()
    {
        BlessInstance blessing = _game.Give("thunderbolt", (Time, 1f));
        Enter();
        Driver.Run(3);
        Assert.Equal((0, 10f), (_flashes, blessing.customStateValue));
        foreach (int y in new[] { 3, 4, 5 })
            Foe(6, y); // A single foe would fall under the bolts.
        Driver.Run(0.1f);
        Assert.Equal(1, _flashes);
        // At one strike a second there is time for twelve more, but only nine are left, so the
        // count ends at 10 and the stock at 0.
        Driver.Run(12);
        Assert.Equal((10, 0f), (_flashes, blessing.customStateValue));
        EventManager events = Driver.Manager<EventManager>();
        // Enter raises the same event for the same room here and two lines further down. Only the
        // call outside ResumeRoom may fill the stock again.
        events.ResumeRoom(Enter);
        Assert.Equal(0, blessing.customStateValue); // Going on with a run is no new room.
        Enter();
        Assert.Equal(10, blessing.customStateValue);
    }

    /// <summary>
    /// Each volley takes Scale from a stock of 10, so it goes 7, 4, 1 and -2. It may pass below
    /// zero, and the ticks after the fourth second change nothing more.
    /// </summary>
    [Fact]
    public void Meteors_fall_on_enemies_until_the_room_has_no_more()
    {
        Enemy foe = Foe(7, 7);
        int whole = foe.HealthSystem.CurrentHp;
        BlessInstance blessing = _game.Give("meteor", (Time, 1), (Scale, 3));
        Driver.Run(1.1f);
        Assert.Equal((7f, whole), (blessing.customStateValue, foe.HealthSystem.CurrentHp));
        // This ends at 1.95 s, just before the second volley, so the harm must come from the first
        // one, which had not yet landed at 1.1 s.
        Driver.Run(0.85f);
        Assert.True(foe.HealthSystem.CurrentHp < whole);
        Driver.Run(6);
        Assert.Equal(-2, blessing.customStateValue);
    }

    /// <summary>
    /// Two seconds hold about twenty ticks of 0.1 s, enough to use up all ten strikes. If removing
    /// and reapplying the buffs filled the stock again, the second run would bring _flashes to 20.
    /// </summary>
    [Theory]
    [InlineData("meteor")]
    [InlineData("thunderbolt")]
    public void What_a_room_has_used_up_is_not_there_again_when_the_run_goes_on(string name)
    {
        _game.Give(name, (Time, 0.1f), (Scale, 1));
        // The foes are made immortal so that there are still targets after the resume. Without
        // any, the strikes would stop for want of an enemy and the test would prove nothing.
        foreach (int y in new[] { 1, 3, 5 })
            Foe(7, y).HealthSystem.ApplyImmortal(9);
        Enter();
        Driver.Run(2);
        _game.Owned.ClearAllArtifacts(clearDictionary: false);
        _game.Owned.ReapplyAllBuffs();
        Driver.Manager<EventManager>().ResumeRoom(Enter);
        Driver.Run(2);
        Assert.Equal(10, _flashes);
    }

    /// <summary>
    /// A full clock waits for as long as the only enemy is a disciple, and strikes as soon as it is
    /// a foe again.
    /// </summary>
    [Fact]
    public void Lightning_goes_where_its_enemy_goes_and_never_at_those_who_have_risen_for_the_hero()
    {
        Enemy foe = Foe(7, 4);
        int whole = foe.HealthSystem.CurrentHp;
        foe.IsDisciple = true;
        _game.Give("thunderbolt", (Time, 1), (Scale, 1));
        Enter();
        Driver.Run(3);
        Assert.Equal(0, _flashes);
        foe.IsDisciple = false;
        Driver.Run(0.1f);
        // The activation is counted before the bolt hurts. The foe is moved in between, and as the
        // next bolt is a second away, the loss 0.4 s later belongs to this one.
        Assert.Equal((1, whole), (_flashes, foe.HealthSystem.CurrentHp));
        foe.TeleportToGrid(Driver[2, 2]);
        Driver.Run(0.4f);
        Assert.True(foe.HealthSystem.CurrentHp < whole);
    }

    [Theory]
    [InlineData("meteor")]
    [InlineData("meteor-wide")]
    [InlineData("heavy-greatsword")]
    [InlineData("heavy-greatsword-wide")]
    public void What_falls_shows_every_cell_that_it_will_strike(string name)
    {
        AttackData attack = Driver.Content.Get<AttackData>(name);
        SceneObject warning = Pool.Get(attack.visualData.preparingEffectPrefab, default);
        // The collider's range is rounded to whole cells, halves to the even number: 2.5 would ask
        // for a width of 2. A warning without a TiledSprite gives null and fails the comparison.
        Assert.Equal(MathF.Round(attack.colliderData.colliderRange), warning.GetInChildren<TiledSprite>()?.size.X);
    }

    /// <summary>
    /// The two free seconds must not fill the clock in advance. After 0.9 s of holding nothing has
    /// happened, and after 2.1 s there were the ticks at 1 and 2 s.
    /// </summary>
    [Fact]
    public void Only_a_held_skill_breathes_frost()
    {
        Foe(5, 4);
        _game.Give("frost-breath", (Time, 1));
        Driver.Run(2);
        Assert.Equal(0, _flashes);
        Driver.KeyDown(Key.D);
        Driver.StepUntil(() => Hero.IsHoldingActiveSkill, 2);
        Driver.Run(0.9f);
        Assert.Equal(0, _flashes);
        Driver.Run(1.2f);
        Assert.Equal(2, _flashes);
    }

    /// <summary>
    /// A scale of 2 halves the four seconds between beams, so 6.1 s hold the ticks at 2, 4 and 6 s.
    /// The ten seconds under a paused clock add none.
    /// </summary>
    [Fact]
    public void Time_runs_for_clocks_as_the_blessings_say_and_not_while_play_waits()
    {
        _game.Give("laser", (Time, 4), (Scale, 1));
        BlessingTimeHelper.SetTimeScale(this, 2);
        Driver.Run(6.1f);
        Assert.Equal(3, _flashes);
        Driver.Game.Clock.Pause(this);
        Driver.Run(10);
        Assert.Equal(3, _flashes);
        BlessingTimeHelper.ReleaseTimeScale(this);
    }

    [Fact]
    public void Without_enemies_beams_fall_anywhere_in_the_room_and_not_behind_its_walls()
    {
        EndRoomAbove(5);
        var places = new HashSet<Vector2>();
        _game.Give("laser", (Time, 0.5f), (Scale, 1));
        // Beams go back to the pool, so they are looked for every 0.1 s and the set drops repeated
        // sightings. Twenty seconds at one beam each half second make about 40, hence the upper
        // limit; at least 5 places show that they spread.
        for (int i = 0; i < 200; i++)
        {
            Driver.Run(0.1f);
            places.UnionWith(Effects("LaserBeam").Select(beam => beam.Position));
        }
        Assert.InRange(places.Count, 5, 40);
        // Cutting the position down to whole numbers gives its cell, and a cell without a GridTile
        // lies outside the room.
        Assert.All(places, place => Assert.NotNull(Driver[(int)place.X, (int)place.Y].GridTile));
    }

    [Fact]
    public void Without_enemies_meteors_fall_inside_the_room_too()
    {
        EndRoomAbove(5);
        _game.Give("meteor", (Time, 0.1f), (Scale, 30));
        // Only the volley at 0.1 s has begun by now. All 30 fall although the stock is 10, since a
        // volley is not cut to what is left.
        Driver.Run(0.15f);
        List<Vector2> places = [.. Driver.FindAll<ModuleExecutor>().Select(static meteor => meteor.Object.Position)];
        Assert.Equal(30, places.Count);
        Assert.All(places, place => Assert.NotNull(Driver[(int)place.X, (int)place.Y].GridTile));
    }

    /// <summary>
    /// Scale is the number of steps in one direction that a spark needs. The first walk turns after
    /// each step; the second has two steps left, too few, and then three to the right. That run
    /// along row 4 points at the foe on (8, 4) and misses the one on (6, 6).
    /// </summary>
    [Fact]
    public void A_straight_run_ends_in_a_spark_that_shocks_everybody_on_the_line()
    {
        Enemy foe = Foe(8, 4),
            aside = Foe(6, 6);
        _game.Give("spark", (Scale, 3f));
        _game.Walk(Direction.Right, Direction.Up, Direction.Down, Direction.Right);
        Assert.False(foe.ConditionHandler.HasStatus(StatusType.Shock));
        _game.Walk(Direction.Left, Direction.Left, Direction.Right, Direction.Right, Direction.Right);
        Driver.Run(0.1f);
        Assert.True(foe.ConditionHandler.HasStatus(StatusType.Shock));
        Assert.False(aside.ConditionHandler.HasStatus(StatusType.Shock));
    }

    [Fact]
    public void Mines_lie_only_where_there_is_somebody_to_fight_and_only_the_hero_sets_them_off()
    {
        // Three mines are wanted and three tiles registered, but the hero stands on (4, 4), which
        // leaves x = 3 and 5.
        for (int x = 3; x <= 5; x++)
            _room.RegisterGridTile(Driver[x, 4].GridTile);
        _game.Give("minefield", (Power, 2), (Scale, 3));
        Enter();
        Assert.Empty(Mines());
        Enemy foe = Foe(6, 4);
        int whole = foe.HealthSystem.CurrentHp;
        Enter();
        Assert.Equal([3f, 5f], Mines().Select(mine => mine.Position.X).Order()); // Never under the hero.
        // The step onto (5, 4) sets off the mine there, beside the foe on (6, 4). The other one
        // stays until the room is left.
        _game.Walk(Direction.Right);
        Driver.Run(0.2f);
        Assert.Single(Mines());
        Assert.Equal(whole - 2 * (int)_game.Stat(StatType.Attack), foe.HealthSystem.CurrentHp, 1f);
        Driver.Manager<EventManager>().OnRoomExit?.Invoke(_room.roomData);
        Assert.Empty(Mines());
    }

    /// <summary>They would be wasted far from any foe. Whoever is charmed is none.</summary>
    [Fact]
    public void A_hero_on_his_way_walks_around_his_mines_unless_he_is_sent_there()
    {
        // With a single registered tile the mine must lie on the straight way from (4, 4) to (7,
        // 4), so the hero has to choose between crossing it and going round.
        _room.RegisterGridTile(Driver[5, 4].GridTile);
        _game.Give("minefield", (Power, 2), (Scale, 1));
        // A mine is laid only if the room has an enemy. This one provides that from far away,
        // while the charmed one beside the mine must not count as a target.
        Foe(1, 1).SetAIEnabled(false);
        Enemy friend = Foe(6, 5);
        friend.SetAIEnabled(false);
        friend.ConditionHandler.AddEffectUntilRemoved(StatusType.Charm, 0, Hero, this);
        Enter();
        Hero.thisController.Use(Driver[7, 4]);
        Driver.Run(3);
        Assert.Equal((Driver[7, 4], 1), (Hero.ThisGrid, Mines().Count));
        Hero.thisController.Use(Driver[5, 4]);
        Driver.Run(2);
        Assert.Equal((Driver[5, 4], 0), (Hero.ThisGrid, Mines().Count));
    }

    /// <summary>
    /// The counterpart of the test above: the enemy on (6, 5) is not charmed, so the mine would hit
    /// somebody and the hero takes the straight way over it.
    /// </summary>
    [Fact]
    public void A_hero_on_his_way_sets_off_a_mine_that_hits_somebody()
    {
        _room.RegisterGridTile(Driver[5, 4].GridTile);
        _game.Give("minefield", (Power, 2), (Scale, 1));
        Enemy foe = Foe(6, 5);
        foe.SetAIEnabled(false);
        int whole = foe.CurrentHp;
        Enter();
        Hero.thisController.Use(Driver[7, 4]);
        Driver.Run(3);
        Assert.Equal((Driver[7, 4], 0, true), (Hero.ThisGrid, Mines().Count, foe.CurrentHp < whole));
    }

    /// <summary>
    /// The hero steps from (4, 4) towards a foe on (7, 4), so Left means that it faces him. Poison
    /// and stun come together or not at all.
    /// </summary>
    [Theory]
    [InlineData(Direction.Left, true)]
    [InlineData(Direction.Up, false)]
    public void Only_who_looks_back_meets_the_gorgons_eyes(Direction looks, bool isStruck)
    {
        Enemy foe = Foe(7, 4);
        foe.Direction = looks;
        _game.Give("perseus-judgment", (Chance, 1), (Scale, 1));
        _game.Walk(Direction.Right);
        Assert.Equal(
            (isStruck, isStruck),
            (foe.ConditionHandler.HasStatus(StatusType.Poison), foe.ConditionHandler.HasStatus(StatusType.Stun))
        );
    }

    [Fact]
    public void Whoever_strikes_an_afterimage_makes_the_hero_stronger_until_a_hit_lands()
    {
        float usual = _game.Stat(StatType.Attack);
        Enemy foe = Foe(2, 4);
        _game.Give("sixth-sense", (Time, 5f));
        AttackData blow = Driver.Content.Get<AttackData>("nova");
        _game.Walk(Direction.Right);
        // The blow is aimed beside (4, 4), the cell that the hero has just left, and not at the
        // hero on (5, 4). The later blow keeps the same distance to the cell left by the second
        // step, so only the recent hit explains its lack of effect.
        foe.AttackSystem.GenerateAttack(blow, foe, targetingResult: new([new Vector3(3, 4, 0)]));
        Driver.Run(0.1f);
        Assert.Equal(usual * 1.25f, _game.Stat(StatType.Attack), 0.51f);
        Hero.HealthSystem.TakeDamage(Fighters.Hit(1, foe));
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        _game.Walk(Direction.Right); // Too soon after a hit to leave anything.
        foe.AttackSystem.GenerateAttack(blow, foe, targetingResult: new([new Vector3(4, 4, 0)]));
        Driver.Run(0.1f);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    /// <summary>
    /// With a chance of 1 each step could leave an aura, yet three steps give one flash, because
    /// the first aura is still there. Outside it the hero has his own speed again, and the foe gets
    /// its own back once the two seconds are over.
    /// </summary>
    [Fact]
    public void An_aura_hurries_the_hero_slows_enemies_and_never_overlaps_another()
    {
        Enemy foe = Foe(3, 5);
        float own = _game.Stat(StatType.MoveSpeed),
            other = SpeedOf(foe);
        _game.Give("chronological-aura", (Chance, 1), (Time, 2));
        _game.Walk(Direction.Right);
        Assert.Equal((own * 1.25f, other * 0.75f), (_game.Stat(StatType.MoveSpeed), SpeedOf(foe)));
        _game.Walk(Direction.Right, Direction.Right);
        Driver.Run(0.3f);
        Assert.Equal((own, 1), (_game.Stat(StatType.MoveSpeed), _flashes));
        Driver.Run(2);
        Assert.Equal(other, SpeedOf(foe));
    }

    [Fact]
    public void A_heart_makes_only_those_stronger_who_stand_in_it()
    {
        float usual = _game.Stat(StatType.Attack);
        BlessInstance blessing = _game.Give("bound-heart", (Power, 0.5f), (Scale, 1));
        Driver.Step();
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
        // Setting the position moves the hero at once, without a walk, so the heart is left behind
        // for the moment and its bonus ends.
        Hero.Object.Position += new Vector2(3, 0);
        Driver.Step();
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        Driver.Run(3); // The heart follows the hero.
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
        _game.Owned.RemoveBlessing(blessing.InstanceID);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_second_heart_comes_with_the_karma_that_a_saved_run_gets_back_later()
    {
        _game.Give("bound-heart", (Power, 0.5f), (Scale, 1));
        Hero.AttributeSystem.Tune(this, tuning =>
            (tuning.SummonDuplicateChance, tuning.SummonDuplicatePerformance) = (1, 0.5f)
        );
        // The tuning comes after the blessing, and its chance of 1 makes the second heart certain.
        // Three entries must still add one heart in all, not one each.
        for (int room = 0; room < 3; room++)
            Driver.Manager<EventManager>().ResumeRoom(Enter);
        Driver.Step();
        Assert.Equal(2, Driver.FindAll<BoundHeartController>().Count);
    }

    /// <summary>
    /// Two foes are equally near, on (5, 4) and (3, 4), and the one placed first is struck. Nothing
    /// happens at 0.9 s; by 1.4 s the collapse has also drawn the foe on (6, 5) one cell to the
    /// left.
    /// </summary>
    [Fact]
    public void Weight_gathers_while_anybody_stands_beside_the_hero_and_collapses_on_the_nearest()
    {
        Enemy straight = Foe(5, 4),
            later = Foe(3, 4),
            diagonal = Foe(3, 3),
            far = Foe(7, 4),
            pulled = Foe(6, 5);
        int whole = far.HealthSystem.CurrentHp;
        _game.Give("gravity-collapse", (Time, 1f));
        Driver.Run(0.9f);
        Assert.Equal(whole, straight.HealthSystem.CurrentHp);
        Driver.Run(0.5f);
        Assert.True(straight.HealthSystem.CurrentHp < whole);
        Assert.Equal(Driver[5, 5], pulled.ThisGrid);
        Assert.Equal(
            (whole, whole, whole),
            (later.HealthSystem.CurrentHp, diagonal.HealthSystem.CurrentHp, far.HealthSystem.CurrentHp)
        );
    }

    /// <summary>
    /// The foe on (6, 5) is not struck itself, so its health shows only the greatsword. Blows at 0
    /// and 0.9 s leave less than the second of rest that Time asks for; the 1.2 s before the third
    /// are enough.
    /// </summary>
    [Fact]
    public void A_greatsword_needs_a_pause_and_falls_once()
    {
        Enemy foe = Foe(5, 4),
            beside = Foe(6, 5);
        int whole = beside.HealthSystem.CurrentHp;
        _game.Give("heavy-greatsword", (Time, 1f));
        _game.Strike(foe);
        Driver.Run(0.9f);
        _game.Strike(foe);
        Driver.Run(0.2f);
        Assert.Equal(whole, beside.HealthSystem.CurrentHp);
        Driver.Run(1);
        _game.Strike(foe);
        _game.Strike(foe);
        Driver.Run(0.2f);
        // Two quick blows bring one fall of 1.5 times the attack; a second fall would make it 3
        // times.
        Assert.Equal(whole - 1.5f * _game.Stat(StatType.Attack), beside.HealthSystem.CurrentHp, 1f);
    }

    [Fact]
    public void A_critical_hit_may_end_any_enemy()
    {
        Enemy foe = Foe(5, 4);
        _game.Give("sword-conviction", (Chance, 1));
        _game.Strike(foe);
        Driver.Run(1);
        Assert.False(foe.IsDie);
        // A plain hit has left the foe alive in spite of the chance of 1. With 100 added to the
        // rate the next hit is critical, and ForceRecalculate brings the modifier into the stat
        // before the blow.
        Hero.AttributeSystem.AddModifier(
            StatType.CriticalRate,
            new(100, ModifierType.Const, this, StatModifierLayer.Run)
        );
        Hero.AttributeSystem.ForceRecalculate();
        _game.Strike(foe);
        Driver.StepUntil(() => foe.IsDie, 1);
    }

    [Fact]
    public void A_doll_hurts_the_others_of_a_kind()
    {
        // The skeleton is registered by hand because Foe places only the usual kind. It stands in
        // the same room, so its kind is what spares it.
        Enemy struck = Foe(5, 4),
            same = Foe(7, 7),
            other = Driver.Put<Enemy>("skeleton", 1, 1);
        _room.RegisterSpawnedEnemy(other, countTowardsClear: true);
        (int sameBefore, int otherBefore) = (same.HealthSystem.CurrentHp, other.HealthSystem.CurrentHp);
        _game.Give("voodoo-doll", (Power, 0.5f), (Chance, 1));
        _game.Strike(struck);
        Assert.True(same.HealthSystem.CurrentHp < sameBefore);
        Assert.Equal(otherBefore, other.HealthSystem.CurrentHp);
    }

    /// <summary>
    /// Places the enemy and also registers it with the room. Tests that call Enter for a blessing
    /// such as the minefield must do this first, or the room counts as empty.
    /// </summary>
    Enemy Foe(int x, int y)
    {
        Enemy foe = _game.PutFoe(x, y);
        _room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        return foe;
    }

    void Enter() => Driver.Manager<EventManager>().OnRoomEnter?.Invoke(_room.roomData);

    float SpeedOf(Enemy foe) => foe.AttributeSystem.GetCalculateStat(StatType.MoveSpeed);

    /// <summary>
    /// Takes the tiles from the rows above the given one on a board of 9 by 9: a row of 5 empties
    /// rows 6, 7 and 8.
    /// </summary>
    void EndRoomAbove(int row)
    {
        for (int y = row + 1; y < 9; y++)
        for (int x = 0; x < 9; x++)
            Driver[x, y].GridTile = null;
    }

    List<SceneObject> Mines() => Effects("Mine");

    /// <summary>
    /// Tells effects apart by the name of their object, among those that carry an AutoReturnToPool.
    /// </summary>
    List<SceneObject> Effects(string name) =>
        [.. Driver.FindAll<AutoReturnToPool>().Select(effect => effect.Object).Where(seen => seen.Name == name)];
}
