/*
 * Checks blessings that gather strength while a skill is charged, over counted events, or through
 * the state of a fight. Most tests give a blessing with chosen values, then drive the hero through
 * Hold and LetGo, through strikes, or through events, and read the results from stats, damage and
 * customStateValue. EnterFight supplies a room for effects that depend on its foes, while Foe only
 * puts a sturdy foe on the board without registering it. Clearing and reapplying the buffs stands
 * for a saved run that is resumed.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that build something up.</summary>
public sealed class GatheringBlessingTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each has its own game,
    /// which Dispose ends.
    /// </summary>
    readonly BoardGame _game = new();

    Player Hero => _game.Hero;
    HealthSystem Health => Hero.HealthSystem;
    AttackSystem Attacks => Hero.AttackSystem;
    AttributeSystem Stats => Hero.AttributeSystem;
    EventManager Events => _game.Driver.Manager<EventManager>();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("fortress", 2)]
    [InlineData("scope", 1.5f)]
    [InlineData("warhead", 1.9f)]
    public void What_is_held_back_goes_into_the_skill_once(string kind, float harder)
    {
        // The warhead is tested with hits that are always critical, the others with none by
        // chance, so that dealt holds comparable numbers.
        SetCriticalRate(kind == "warhead" ? 100 : 0);
        Foe(5, 4);
        var dealt = new List<int>();
        Attacks.onSkillAttackHit += (_, hit) => dealt.Add(hit.DamageAmount);
        BlessInstance blessing = kind switch
        {
            "fortress" => _game.Give("fortress", (Time, 0.05f), (Power, 0.1f)),
            "scope" => _game.Give("focused-scope", (Time, 0.02f), (Scale, 20)),
            _ => _game.Give("compressed-warhead", (Scale, 2)),
        };
        string usual = Describe();
        Hold(1.5f);
        // The blessing must change a stat while the key is held and give all of it back once the
        // skill is out.
        Assert.NotEqual(usual, Describe());
        LetGo();
        Assert.Equal(usual, Describe());
        // The second skill is charged just as long but without the blessing, and so provides the
        // measure for the first.
        _game.Owned.RemoveBlessing(blessing.InstanceID);
        Hold(1.5f);
        LetGo();
        Assert.Equal(2, dealt.Count);
        // A critical hit deals half as much again, with the warhead or without it.
        float plain = kind == "warhead" ? dealt[1] / 1.5f : dealt[1];
        // For the warhead, the first hit must reach 1.9 times the plain damage where a usual
        // critical reaches 1.5. The tolerance absorbs the rounding of damage to whole numbers.
        Assert.Equal(plain * harder, dealt[0], 1.5f);
    }

    [Fact]
    public void Each_shard_takes_a_third_and_one_blow_breaks_them_all()
    {
        _game.Give("boundary-fragment", (Time, 0.3f));
        Health.SetCurrentHealth(300, 0);
        foreach (
            (float seconds, int taken) in (ReadOnlySpan<(float, int)>)[(0.1f, 30), (0.4f, 20), (0.7f, 10), (1.2f, 0)]
        )
        {
            // The first 0.2 seconds do not count towards the shards. After that one forms every
            // 0.3 seconds: 0.4 gives one and leaves 20 of 30 damage, 0.7 gives two and leaves 10.
            // Three block everything, although 1.2 seconds would be enough for four.
            Hold(0.2f + seconds);
            // The calls run from left to right: the first blow meets the shards, and the second
            // must find none left.
            Assert.Equal((taken, 30), (Taken(), Taken()));
            LetGo();
        }
        // Here the skill is let go before any blow falls, and the full 30 show that the shards
        // don't outlast it.
        Hold(1.4f);
        LetGo();
        Assert.Equal(30, Taken());

        int Taken()
        {
            // Protection left over from an earlier blow would make the next one count for nothing.
            Health.ReleaseImmortal();
            int before = Health.CurrentHp;
            Health.TakeDamage(Fighters.Hit(30));
            return before - Health.CurrentHp;
        }
    }

    [Fact]
    public void A_coil_runs_on_for_a_while_and_what_karma_keeps_waits_in_the_save()
    {
        float usual = _game.Stat(StatType.MoveSpeed);
        BlessInstance coil = _game.Give("acceleration-coil", (Time, 50), (Scale, 4));
        Hold(1.2f);
        LetGo();
        float quick = _game.Stat(StatType.MoveSpeed);
        Assert.True(quick > usual);
        // LetGo has already run for one second, so the coil is still at full speed 2.8 seconds
        // after the key was released. It has stopped by the check at 4.
        _game.Driver.Run(1.8f);
        Assert.Equal(quick, _game.Stat(StatType.MoveSpeed));
        // Retention is switched on while the coil is still running, before its end decides whether
        // anything is kept.
        Stats.Tune(this, tuning => tuning.StackRetentionChance = 1);
        _game.Driver.Run(1.2f);
        float waiting = coil.customStateValue;
        Assert.Equal((usual, true), (_game.Stat(StatType.MoveSpeed), waiting > 0));
        // A quarter of a second is far less than the first charge took. It is enough because the
        // kept value is used, which also brings customStateValue back to zero.
        Hold(0.25f);
        Assert.Equal((quick, 0), (_game.Stat(StatType.MoveSpeed), coil.customStateValue));
    }

    [Fact]
    public void Counts_go_on_where_they_were_whatever_the_board_says_meanwhile()
    {
        Enemy foe = Foe(6, 6);
        (string Name, StatType Stat, Action Count)[] all =
        [
            ("demolition-expert", StatType.CriticalDamage, () => Events.BroadcastWallBroken()),
            ("gas-mask", StatType.Attack, () =>
                Events.BroadcastStatusEffectApplied(foe, Hero, new() { statusTypeToApply = StatusType.Burn }, 0, null)
            ),
            ("glass-tome", StatType.Attack, _game.EnterRoom),
            ("heavy-belt", StatType.CriticalRate, () => _game.Driver.Manager<ItemManager>().AddGold(100)),
            ("learning-device", StatType.CriticalDamage, () =>
                Events.OnConsumableItemAcquired?.Invoke(ConsumableEffectType.Heal)
            ),
        ];
        foreach ((string name, StatType stat, Action count) in all)
        {
            float usual = _game.Stat(stat);
            BlessInstance blessing = _game.Give(name, (Power, 1), (Chance, 1));
            for (int i = 0; i < 3; i++)
                count();
            float grown = _game.Stat(stat);
            Assert.True(grown > usual, name);
            Assert.Equal(3, blessing.customStateValue);
            // This takes the effects away but keeps the blessings and their saved counts, so the
            // stat falls back to usual and ReapplyAllBuffs can restore it.
            _game.Owned.ClearAllArtifacts(clearDictionary: false);
            Assert.Equal(usual, _game.Stat(stat), 0.01f);
            // The room in which a saved run goes on was entered long ago.
            _game.Owned.ReapplyAllBuffs();
            // Entering a room is itself counted by the glass tome. Inside ResumeRoom it must not
            // be, or the stat would end up above its earlier value.
            Events.ResumeRoom(_game.EnterRoom);
            Health.RestoreSaved(() => Health.SetCurrentHealth(Health.MaxHp, 0));
            Assert.Equal(grown, _game.Stat(stat));
            // The next row measures its usual value anew, so nothing of this blessing may remain.
            _game.Owned.RemoveBlessing(blessing.InstanceID);
        }
    }

    [Theory]
    [InlineData(47, 3, -0.15f + 0.27f)]
    [InlineData(20, 0, -0.15f)]
    [InlineData(float.NaN, 3, -0.15f)]
    public void Each_ten_steps_in_a_room_give_back_a_part_of_the_lost_attack(float saved, int most, float bonus)
    {
        float usual = _game.Stat(StatType.Attack);
        // The blessing takes 15 percent of the attack and gives back 9 for each ten steps, up to
        // the limit. With 47 saved steps, four tens are cut to three: -0.15 + 0.27. A limit of
        // zero or a saved value that isn't a number gives nothing back.
        BlessInstance system = _game.Give("decimal-system", (Scale, most));
        system.customStateValue = saved;
        _game.Owned.ClearAllArtifacts(clearDictionary: false);
        _game.Owned.ReapplyAllBuffs();
        Events.ResumeRoom(_game.EnterRoom);
        Assert.Equal(usual * (1 + bonus), _game.Stat(StatType.Attack), 0.51f);
        // A limit below what was saved takes nothing of that away.
        Assert.Equal(saved, system.customStateValue);
        _game.Walk(Direction.Left, Direction.Right, Direction.Left);
        // The fiftieth step adds nothing to a full count, and the next ten begin anew.
        if (saved == 47)
            Assert.Equal(40, system.customStateValue);
        // Entered outside ResumeRoom, this counts as a new room, so the steps start at zero and
        // only the loss of 15 percent remains.
        _game.EnterRoom();
        Assert.Equal(0, system.customStateValue);
        Assert.Equal(usual * 0.85f, _game.Stat(StatType.Attack), 0.51f);
    }

    [Fact]
    public void Enough_conviction_makes_a_champion_for_a_while()
    {
        float usual = _game.Stat(StatType.Attack);
        _game.Give("champion", (Scale, 4), (Time, 1));
        Enemy foe = Foe(6, 6);
        _game.Strike(foe);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
        // A single blow brings too little conviction for the scale of 4, and the foe's death makes
        // up the rest. The bonus of a fifth then lasts for the given second.
        Events.OnEnemyDied?.Invoke(foe);
        Assert.Equal(usual * 1.2f, _game.Stat(StatType.Attack), 0.51f);
        _game.Driver.Run(1.1f);
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void A_blow_against_a_weak_side_strikes_harder_and_at_the_last_grade_all_sides_are_weak()
    {
        // Critical hits deal half as much again and would pass the threshold of CountWeakSides, so
        // chance has to be ruled out.
        SetCriticalRate(0);
        EnterFight(out Enemy foe);
        BlessInstance blessing = _game.Own("expose-weakness");
        Assert.Equal(1, CountWeakSides(foe));
        blessing.SetBaseGrade(3);
        _game.Owned.ReapplyAllBuffs();
        Assert.Equal(4, CountWeakSides(foe));
    }

    [Fact]
    public void The_next_foe_in_the_same_body_has_weak_sides_of_its_own()
    {
        SetCriticalRate(0);
        RoomController room = EnterFight(out Enemy foe);
        _game.Own("expose-weakness", grade: 3);
        Assert.Equal(4, CountWeakSides(foe));
        Pool.Return(foe.Object);
        Enemy next = Foe(6, 6);
        room.RegisterSpawnedEnemy(next, countTowardsClear: true);
        _game.Driver.Run(0.3f);
        Assert.Same(foe, next);
        // The marker of the old foe must not linger beside the new one, so only one may exist
        // after the body was used again.
        Assert.Single(_game.Driver.FindAll<EnemyWeaknessMarker>());
        Assert.Equal(4, CountWeakSides(next));
    }

    [Fact]
    public void Arrows_leave_the_face_of_a_boss_free()
    {
        EnemyWeaknessMarker arrows = Pool.Get(_game.Driver.Content.Get<Template>("weakness-marker"), default)
            .Get<EnemyWeaknessMarker>();
        // The same marker is fitted first to the large boss and then to a usual foe, so Fit must
        // also take back the shifts it made for the boss.
        foreach (
            (string kind, bool isLarge) in (ReadOnlySpan<(string, bool)>)[("king-slime", true), ("sparring-foe", false)]
        )
        {
            Enemy foe = _game.Driver.Put<Enemy>(kind, 6, isLarge ? 2 : 6);
            arrows.Object.Position = foe.Object.Position;
            arrows.Fit(foe);
            Assert.Equal(isLarge, arrows.downRenderer.Object.Position.Y > foe.Object.Position.Y + 2);
            Assert.Equal(isLarge, arrows.leftRenderer.Object.Position.X > foe.Object.Position.X + 1.5f);
        }
    }

    [Fact]
    public void Against_a_single_foe_the_last_judgment_makes_him_stronger()
    {
        RoomController room = EnterFight(out _);
        float usual = _game.Stat(StatType.Attack);
        _game.Give(new LastJudgmentBuff(), (Power, 0.5f));
        // The effect looks at the room as time passes, so a step is needed after each change in
        // the number of foes.
        _game.Driver.Step();
        Assert.Equal(usual * 1.5f, _game.Stat(StatType.Attack), 0.51f);
        room.RegisterSpawnedEnemy(Foe(2, 2), countTowardsClear: true);
        _game.Driver.Step();
        Assert.Equal(usual, _game.Stat(StatType.Attack));
    }

    [Fact]
    public void Better_fighting_stats_are_calculated_and_told_once()
    {
        EnterFight(out _);
        _game.Give(new LastJudgmentBuff(), (Power, 0.5f));
        int told = 0;
        // Listening begins after the blessing was given, so only what the following step causes is
        // counted, and that has to be a single message.
        _game.Driver.Manager<EventManager>().OnStatsRecalculated += () => told++;
        _game.Driver.Step();
        Assert.Equal(1, told);
    }

    [Fact]
    public void The_spirit_of_the_last_judgment_takes_the_first_blow()
    {
        EnterFight(out Enemy foe);
        _game.Give(new LastJudgmentBuff(), (Power, 0.5f));
        _game.Driver.Step();
        // Heroes block now and then.
        _game.Driver.Game.Add<IChance>(new FixedChance(0.99));
        int blocked = 0;
        Health.OnBlocked += _ => blocked++;
        DamageInfo before = Health.LastDamageInfo;
        int life = Health.CurrentHp;
        Health.TakeDamage(Fighters.Hit(7, foe));
        Assert.Equal((life, 1), (Health.CurrentHp, blocked));
        // A blocked blow must also leave the record of the last damage untouched, not just the
        // health.
        Assert.Equal(before.DamageAmount, Health.LastDamageInfo.DamageAmount);
        Health.TakeDamage(Fighters.Hit(7, foe));
        Assert.Equal(1, blocked);
        Assert.True(Health.CurrentHp < life);
    }

    [Fact]
    public void Tentacles_drive_the_nearest_foes_away()
    {
        EnterFight(out Enemy far);
        Enemy near = Foe(5, 4),
            corner = Foe(3, 5);
        foreach (Enemy foe in (ReadOnlySpan<Enemy>)[near, corner])
            GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Bless record = _game.Driver.Content.Get<Bless>("tentacle-transmutation");
        // This blessing never joins Owned, so the test itself has to enter the effect, trigger it
        // as a released skill would, and clean it up at the end.
        BlessInstance blessing = new(record, -1);
        blessing.SetBaseGrade(1);
        var effect = (ActiveTentacleTransmutationEffect)record.buffEffect.EnterEffect(Hero, blessing);
        effect.ApplyReleaseSkillAttackBonus(Hero.chargeAttack);
        Assert.Equal(
            (new Vector2Int(6, 4), new Vector2Int(3, 6), new Vector2Int(6, 6)),
            (near.ThisGrid.pos, corner.ThisGrid.pos, far.ThisGrid.pos)
        );
        Assert.Equal((true, true, false), (Burns(near), Burns(corner), Burns(far)));
        effect.CleanUp();

        static bool Burns(Enemy foe) => foe.ConditionHandler.HasStatus(StatusType.Burn);
    }

    [Fact]
    public void A_skill_that_costs_the_hero_a_blessing_is_let_go_all_the_same()
    {
        EnterFight(out Enemy foe);
        _game.Owned.AddBlessing(new(_game.Driver.Content.Get<Bless>("tentacle-transmutation"), -1));
        BlessInstance lost = _game.Give("fortress", (Time, 0.5f), (Power, 0.1f));
        // Damage to this foe while the skill is being released removes the fortress, so the set of
        // blessings changes in the middle of it. The skill must still strike once, and the
        // tentacles must be the only blessing left.
        foe.HealthSystem.OnDamaged += _ => _game.Owned.RemoveBlessing(lost.InstanceID);
        int struck = 0;
        Attacks.onSkillAttackHit += (_, _) => struck++;
        Foe(5, 4);
        Hold(1.5f);
        LetGo();
        Assert.Equal((1, 1), (_game.Owned.MyArtifacts.Count, struck));
    }

    [Fact]
    public void A_black_hole_grows_with_the_charge_and_flies_out_with_the_skill()
    {
        var launched = new List<AttackData>();
        Attacks.OnModuleSpawned += (attack, hole) => launched.Add(attack.Data);
        Bless record = _game.Driver.Content.Get<Bless>("mini-black-hole");
        _game.Own(record);
        // Who knows his hero sees no marks of his reach, nor words when he lets go too early. Both come from the pool.
        Game.Of<KeyValueStore>().SetInt($"charges_of_{Hero.playerType}", 5);
        foreach (string words in (ReadOnlySpan<string>)["settings.keys.step", "lesson.longer"])
            SaveLoadDataManager.Instance.Local.shownIntroductions[words] = 3;
        int calm = _game.Driver.Game.Pool.Outstanding;
        // Long enough to see the hole and where the hero would land, and too short for the skill.
        Hold(0.2f + Hero.thisController.MinSkillCastingTime * 0.8f);
        // The two objects taken from the pool are the hole and the sign of where the hero would
        // land. Both must be back once he lets go too early, and nothing may have been launched.
        Assert.Equal(calm + 2, _game.Driver.Game.Pool.Outstanding);
        LetGo();
        Assert.Equal((calm, 0), (_game.Driver.Game.Pool.Outstanding, launched.Count));
        Hold(3);
        LetGo();
        Assert.Equal(
            [((MiniBlackHoleBuff)record.buffEffect).attacksByGrade[2]],
            launched.Where(attack => attack != Hero.chargeAttack)
        );
    }

    /// <summary>Strikes the foe in all four directions, and counts the blows that deal more than usual.</summary>
    int CountWeakSides(Enemy target)
    {
        var dealt = new List<int>();
        // The listener is removed again below, because the method runs several times on the same
        // hero and each run keeps a list of its own.
        Attacks.onAttackHit += Note;
        foreach (
            Direction way in (ReadOnlySpan<Direction>)[Direction.Up, Direction.Down, Direction.Left, Direction.Right]
        )
        {
            Hero.Direction = way;
            _game.Strike(target);
        }
        Attacks.onAttackHit -= Note;
        // A blow counts as stronger when it exceeds the usual damage by more than a fifth, which
        // leaves room for rounding. Callers set the critical rate to zero so that no critical hit
        // is mistaken for a weak side.
        return dealt.Count(damage => damage > _game.Stat(StatType.Attack) * Hero.normalAttack.damageRate * 1.2f);

        void Note(IDamageable? struck, DamageInfo hit) => dealt.Add(hit.DamageAmount);
    }

    RoomController EnterFight(out Enemy foe)
    {
        RoomController room = _game.Driver.MakeRoom(RoomType.Combat);
        _game.Driver.Manager<GameManager>().CurrentRoom = room;
        // The foe at 6,6 is the only one registered in the new room. Tests that need more foes in
        // the fight have to register them on their own.
        room.RegisterSpawnedEnemy(foe = Foe(6, 6), countTowardsClear: true);
        return room;
    }

    void Hold(float seconds)
    {
        // The key stays down after this returns, so every stat read before LetGo is that of a hero
        // who is still charging.
        _game.Driver.KeyDown(Key.D);
        _game.Driver.Run(seconds);
    }

    void LetGo()
    {
        _game.Driver.KeyUp(Key.D);
        // This second gives the skill time to land, and it counts towards whatever a blessing
        // measures after the release.
        _game.Driver.Run(1);
    }

    void SetCriticalRate(float percent)
    {
        Stats.SetBaseStat(StatType.CriticalRate, percent);
        Stats.ForceRecalculate();
    }

    string Describe() =>
        $"{_game.Stat(StatType.Attack)} {_game.Stat(StatType.CriticalRate)} {_game.Stat(StatType.CriticalDamage)}";

    /// <summary>A foe that bears many blows.</summary>
    Enemy Foe(int x, int y)
    {
        Enemy foe = _game.PutFoe(x, y);
        // The order matters: the base value becomes the maximum only when the stats are
        // recalculated, and only then can the health be filled up to it.
        foe.AttributeSystem.SetBaseStat(StatType.Hp, 99_999);
        foe.AttributeSystem.ForceRecalculate();
        foe.HealthSystem.RestoreFullHealth();
        return foe;
    }
}
