/*
 * Fights each boss with a bot, interrupts him at a random moment and checks that hero, boss and
 * room recover. For each stage Run starts games of up to 40 rounds; a Round summons the boss,
 * readies one skill, fights for a random time, breaks off once or twice and lets Look test the
 * result. Driver and watch are replaced with each game and the bot with each round, while Manager,
 * Hero and Room are looked up afresh at each use. Findings decide the exit code; step times are
 * only reported.
 */
using Engine;

/// <summary>
/// Breaks off fights with a boss at any moment of any of his skills: the boss or the hero dies, a popup opens, the hero
/// changes the room, or the boss is switched off. Afterwards the hero must be free, as fast as before and vulnerable,
/// the boss must act again, and his room can be cleared.
/// </summary>
sealed class BossBreaks
{
    const int RoundsPerGame = 40;
    /// <summary>
    /// A check that waits longer than its limit here becomes a finding. LongestPauseSeconds instead
    /// bounds random waits, and LongestSkillSeconds does both.
    /// </summary>
    const float LongestSkillSeconds = 10,
        LongestPauseSeconds = 2,
        LongestCinematicSeconds = 12,
        LongestThoughtSeconds = 25,
        LongestSlownessSeconds = 11,
        LongestClearingSeconds = 20,
        LongestImmortalitySeconds = 7,
        HeroHealth = 1_000_000,
        LongestStepMilliseconds = 16;

    static readonly IReadOnlyList<Key> _ways = [Key.W, Key.S, Key.A, Key.D];

    readonly StageType _stage;
    /// <summary>
    /// Each stage starts from the same seed, so a run of one stage alone begins with the same
    /// numbers as that stage within a run of all.
    /// </summary>
    readonly SeededChance _chance;
    readonly Tally _moments = new(),
        _ends = new();
    readonly Findings _wrong = new();
    readonly List<string> _long = [];
    readonly List<double> _steps = [];
    GameDriver _driver;
    Duelist _bot;
    WarningWatch _watch;
    string _boss = "";
    /// <summary>
    /// Read once per game, before its first round; LookAfterwards waits until the hero's speed is
    /// exactly this again.
    /// </summary>
    float _usualSpeed;
    /// <summary>
    /// Only steps between the choice of a skill and the break-off are timed.
    /// </summary>
    bool _isMeasured;

    BossBreaks(StageType stage, int seed) => (_stage, _chance) = (stage, new(seed));

    static GameManager Manager => GameManager.Instance;
    static Player Hero => Manager.ActivePlayer;
    static RoomController Room => Manager.CurrentRoom;

    /// <param name="only">Only this stage; without it all that the scene of the bosses has.</param>
    [Trial(
        "--boss-breaks",
        "breaks off fights with each boss, or that of one stage, at any moment of his skills, checks what he "
            + "leaves behind, and measures steps"
    )]
    public static int Run(int times = 5, int seed = 1, StageType? only = null)
    {
        int wrong = 0;
        foreach (StageType stage in only is { } one ? [one] : BossFights.StagesWithBoss())
        {
            var breaks = new BossBreaks(stage, seed);
            wrong += breaks.Run(times);
        }
        return wrong == 0 ? 0 : 1;
    }

    int Run(int times)
    {
        // The header doesn't advance the round: the inner loop does, or the catch, so that a
        // failed round isn't played again and the next pass starts a new game with the one after
        // it.
        for (int round = 0; round < times; )
        {
            using GameDriver driver = _driver = GameDriver.Start("bosses", _chance.Next(0, int.MaxValue));
            try
            {
                Prepare();
                for (int end = Math.Min(times, round + RoundsPerGame); round < end; round++)
                {
                    _boss = Round(round);
                    _wrong.TakeErrors(driver, $"{_stage} {round}");
                }
            }
            catch (Exception problem)
            {
                Complain(round++, problem.ToString());
                driver.Log.Errors.Clear();
            }
        }
        // Sorted.At needs the order. Average would throw on an empty list, hence the 0 in the
        // report when no step was measured.
        _steps.Sort();
        foreach (string step in _long.Take(60))
            Console.Error.WriteLine(step);
        Trials.Tell(
            new
            {
                stage = _stage.ToString(),
                boss = _boss,
                times,
                wrong = _wrong.Count,
                ends = _ends,
                during = _moments,
                stepMilliseconds = _steps.Count == 0 ? 0 : Math.Round(_steps.Average(), 3),
                of99In100 = Sorted.At(_steps, 0.99),
                most = Sorted.At(_steps, 1),
                longSteps = _long.Count,
            }
        );
        return _wrong.Count;
    }

    /// <summary>Goes to the boss of the stage, with a hero who survives long fights.</summary>
    void Prepare()
    {
        _driver.StepUntil(() => Manager.CurrentRoom is not null, maxSeconds: 1);
        // Ends only at the wanted stage, so it has to be one the gallery can show.
        while (_driver.Find<RoomGallery>().stage != _stage)
            _driver.Press(Key.Right);
        // Much health keeps the hero alive and an attack of 1 spares the boss, so that the
        // break-off and not the duel ends the fight. The speed is read after the recalculation,
        // since it is the measure for later.
        AttributeSystem stats = Hero.AttributeSystem;
        stats.SetBaseStat(StatType.Hp, HeroHealth);
        stats.SetBaseStat(StatType.Attack, 1);
        stats.ForceRecalculate();
        _usualSpeed = stats.GetCalculateStat(StatType.MoveSpeed);
        _watch = new(_driver, Hero);
    }

    string Round(int round)
    {
        _driver.Press(Key.N);
        EnemyBoss boss = Room.SpawnedEnemies.OfType<EnemyBoss>().First(); // The rooms of that scene have one.
        _driver.Run(0.1f);
        if (_chance.Next(0, 10) > 0)
            boss.AbortCinematicFromForfeit();
        // Thrown rather than returned, so that Run gives up this game and goes on in a new one.
        if (!Happens(() => !Manager.InGamePlayPauseCheck(), LongestCinematicSeconds))
            throw new InvalidOperationException("The fight doesn't begin" + WhoHolds());
        Hero.HealthSystem.RestoreFullHealth();
        _bot = new(_driver, _watch, isCareful: _chance.Next(0, 2) == 0);
        HealthSystem life = boss.HealthSystem;
        // In about two of three rounds he starts with 5 to 100 percent of his health: of 1,000
        // points at least 50.
        if (_chance.Next(0, 3) > 0)
            life.SetCurrentHealth(life.MaxHp * _chance.Between(0.05f, 1), 0);
        if (GridQuery.GetMatrixGrids(boss.ThisGrid, 5, cell => cell.IsFree) is { Count: > 0 } near)
            Hero.TeleportToGrid(_chance.Pick(near));
        _driver.Press(_chance.Pick(_ways));
        _isMeasured = true;
        string skill = BeginSkill(boss);
        // About three in four fights last 2.5 seconds at most, so the break-off falls near the
        // chosen skill; the others may last up to 10 and reach later ones.
        Fight(_chance.Next(0, 4) == 0 ? _chance.Between(0, LongestSkillSeconds) : _chance.Between(0, 2.5f));
        _isMeasured = false;
        // Noted before BreakOff, which may end the attack. Without a running attack it names the
        // skill that was readied.
        string moment = boss.AttackSystem.currentActionAttack?.Name ?? "after " + skill;
        _moments.Add(moment);
        string story = $"{boss.enemyType} at {life.HealthRatio:0.00}, {moment}:";
        for (int more = _chance.Next(0, 3) == 0 ? 2 : 1; more > 0; more--)
            story += " " + BreakOff(boss);
        UIManager.Instance.CloseAllPopups();
        if (Hero.CurrentHp < 1)
            Hero.Resurrect(1_000, 1);
        if (Look(boss) is { } problem)
            Complain(round, $"{story}: {problem}");
        return boss.enemyType.ToString();
    }

    /// <summary>Makes one skill ready and no other, so that the boss uses it as soon as he can.</summary>
    string BeginSkill(EnemyBoss boss)
    {
        AttackData wanted = _chance.Pick(boss.attacks);
        bool isGuarded = _chance.Next(0, 3) == 0;
        // The wanted skill counts as last used 1,000 seconds ago, the others as used right now, so
        // that their cooldowns hold them back. Attacks without an instance are passed over.
        foreach (AttackData attack in boss.attacks)
            if (boss.AttackSystem.GetAttackInstance(attack) is { } known)
                known.LastAttackTime = attack == wanted ? _driver.Game.Clock.Time - 1_000 : _driver.Game.Clock.Time;
        boss.ResetAttackAttemptCount();
        // Ends with his first attempt at an attack, with his death, or after 4 seconds; in the
        // last case the round goes on without the skill. In about one round of three the guards
        // are left alive.
        for (
            double end = _driver.Game.Clock.RealTime + 4;
            _driver.Game.Clock.RealTime < end && boss is { AttackAttemptCount: 0, IsDie: false };
            Step()
        )
            if (!isGuarded)
                FellGuards();
        return wanted.Name;
    }

    /// <summary>Some bosses do nothing until their guards have fallen.</summary>
    static void FellGuards()
    {
        // A copy, because a kill may take the guard off the list while the loop runs.
        foreach (Enemy guard in Room.SpawnedEnemies.ToArray())
            if (guard is not EnemyBoss)
                guard.HealthSystem.ForceKill();
    }

    string BreakOff(EnemyBoss boss)
    {
        // Tallied even if its condition fails below: BossOffAndOn after BossOff does nothing, and
        // the boss stays off. A new kind needs a case here, or it is counted without any effect.
        End what = _chance.Pick(Enum.GetValues<End>());
        _ends.Add($"{what}");
        switch (what)
        {
            case End.HeroDies when Hero.CurrentHp > 0:
                Hero.ResurrectionAvailable = true;
                Hero.HealthSystem.ForceKill();
                _driver.Run(_chance.Between(0, LongestPauseSeconds));
                Hero.Resurrect(1_000, 1);
                UIManager.Instance.CloseAllPopups();
                break;
            case End.BossDies:
                boss.HealthSystem.ForceKill();
                break;
            case End.Popup:
                Popups.Open<SettingsPopupUI>();
                _driver.Run(_chance.Between(0, LongestPauseSeconds));
                UIManager.Instance.CloseAllPopups();
                break;
            case End.BossOff:
                boss.Object.IsOn = false;
                break;
            case End.BossOffAndOn when boss.Object.IsOn:
                boss.Object.IsOn = false;
                _driver.Run(_chance.Between(0, LongestPauseSeconds));
                boss.Object.IsOn = true;
                break;
            case End.RoomLeft:
                _driver.Press(Key.N);
                break;
        }
        if (_chance.Next(0, 2) == 0)
            _driver.Run(_chance.Between(0, LongestPauseSeconds));
        return $"{what}";
    }

    /// <summary>Checks that all is as before the fight. Returns what is wrong, or null.</summary>
    string? Look(EnemyBoss boss)
    {
        // The order of the checks matters: play must run before anyone can walk, and his mind is
        // tested before IsCleared kills him. Only the first problem is returned. A boss who died,
        // is off or was left behind in another room isn't asked to think.
        bool isThere =
            boss is { IsAlive: true, IsDie: false, Object.IsActive: true } && Room.SpawnedEnemies.Contains(boss);
        if (!GoesOn())
            return "play stands still" + WhoHolds();
        // A living boss may bind the hero again, a dead one may not.
        if (!Walks(isThere ? LongestSkillSeconds : 2))
            return $"the hero can't walk: {Hero.CurrentState}, {Hero.ThisGrid?.pos}" + WhoHolds();
        if (isThere && !Thinks(boss))
            return $"his mind sleeps: {boss.CurrentState}, {boss.aiMachine.currentState}, active "
                + $"{boss.aiMachine.IsActiveAI}, busy {boss.aiMachine.blackBoard?.isActionInProgress}";
        if (!Happens(() => Hurts(boss), LongestImmortalitySeconds))
            return "the hero can't be hurt";
        if (!Happens(IsCleared, LongestClearingSeconds))
            return $"the room can't be cleared: {RoomFights.FoesLeft(Room)}";
        return LookAfterwards();
    }

    /// <summary>Checks what a dead boss has left behind on the hero and in his room.</summary>
    string? LookAfterwards()
    {
        if (
            !Happens(
                () => Hero.AttributeSystem.GetCalculateStat(StatType.MoveSpeed) == _usualSpeed,
                LongestSlownessSeconds
            )
        )
            return "the hero is slow";
        if (!GoesOn())
            return "play stands still after his death" + WhoHolds();
        if (!Walks(2))
            return "the hero can't walk after his death";
        return Happens(() => _driver.Game.Scenes.Find<DangerArea>() is null, 4) ? null : "cells stay red";
    }

    /// <summary>
    /// Happens closes popups on each pass, so one that can be closed doesn't count as standing
    /// still.
    /// </summary>
    bool GoesOn() =>
        Happens(() => !Manager.InGamePlayPauseCheck() && !Manager.IsBossCinematicActive, LongestCinematicSeconds);

    static bool Hurts(EnemyBoss boss)
    {
        HealthSystem health = Hero.HealthSystem;
        int before = health.CurrentHp;
        health.TakeDamage(new DamageInfo { DamageAmount = 20, Attacker = boss.Object });
        return health.CurrentHp < before;
    }

    static bool IsCleared()
    {
        Hero.HealthSystem.RestoreFullHealth();
        // Runs anew on each pass of Happens, so foes that appear later are killed too.
        Room.KillAllEnemies();
        // A boss who was switched off counts as defeated.
        Room.TryMarkCleared();
        return Room.IsCleared;
    }

    string WhoHolds() =>
        $" (stopped {Manager.onGameStop}, popup {Manager.onPopupOpen}, moving {Manager.onTransition}, shown "
        + $"{Manager.IsBossCinematicActive}, time x {_driver.Game.Clock.Scale}, hero at {Hero.CurrentHp}, "
        + $"{(Hero.IsDie ? "dead" : "alive")})";

    bool Walks(float seconds)
    {
        // The time is looked at only between rounds of all four keys, so the last round may run
        // past the end.
        for (double end = _driver.Game.Clock.RealTime + seconds; _driver.Game.Clock.RealTime < end; )
            foreach (Key key in _ways)
            {
                // A hero who strikes something in his way is free as well.
                RefuseCards();
                Grid? before = Hero.ThisGrid;
                int attacks = Hero.AttackAttemptCount;
                _driver.Press(key);
                _driver.Run(0.1f);
                if (Hero.ThisGrid != before || Hero.AttackAttemptCount != attacks)
                    return true;
            }
        return false;
    }

    bool Thinks(EnemyBoss boss)
    {
        // The start is in game time, because StateEnterTime is compared with it; the next blow is
        // in real time and starts at 0, so that the first one falls at once.
        double began = _driver.Game.Clock.Time,
            next = 0;
        return Happens(
            () =>
            {
                _bot.Step();
                // Some bosses heal or hide until they are struck.
                if (_driver.Game.Clock.RealTime > next)
                {
                    FellGuards();
                    boss.HealthSystem.TakeDamage(new DamageInfo { DamageAmount = 1, Attacker = Hero.Object });
                    next = _driver.Game.Clock.RealTime + 0.5;
                }
                // A state entered since the check began proves a new decision; one he was already
                // in doesn't. If he dies meanwhile, the check passes as well.
                bool hasDecided =
                    boss.aiMachine is { IsActiveAI: true, blackBoard.isActionInProgress: false } mind
                    && mind.StateEnterTime > began;
                return boss.IsDie || hasDecided;
            },
            LongestThoughtSeconds
        );
    }

    /// <summary>
    /// Asks first and steps afterwards, so what already holds costs no step. The condition is
    /// called once per step and may act itself, as the one in Thinks does.
    /// </summary>
    bool Happens(Func<bool> what, float maxSeconds)
    {
        for (double end = _driver.Game.Clock.RealTime + maxSeconds; _driver.Game.Clock.RealTime < end; _driver.Step())
        {
            RefuseCards();
            if (what())
                return true;
        }
        return false;
    }

    /// <summary>Refuses the karma card that a defeated boss brings, because the choice stops play.</summary>
    static void RefuseCards()
    {
        if (!Manager.onPopupOpen)
            return;
        // Deferred choices go before the open popup is closed, so that none of them can follow it.
        KarmaManager.Instance.ClearDeferredKarmaCardChoiceQueueForHubEntry();
        UIManager.Instance.ForceCloseAll();
    }

    void Fight(float seconds)
    {
        for (
            double end = _driver.Game.Clock.RealTime + seconds;
            _driver.Game.Clock.RealTime < end && !Manager.InGamePlayPauseCheck();

        )
            Step();
    }

    void Step()
    {
        // Measure also runs the step. The watch comes before the bot, so that the bot acts on the
        // warnings of this step.
        StepWork work = StepWork.Measure(_driver);
        if (_isMeasured)
            _steps.Add(work.Milliseconds);
        if (_isMeasured && work.Milliseconds > LongestStepMilliseconds)
            _long.Add($"{work}: {Room.SpawnedEnemies.FirstOrDefault()?.AttackSystem.currentActionAttack?.Name}");
        _watch.Step();
        _bot.Step();
    }

    void Complain(int round, string problem) => _wrong.Add($"{_stage} {round}: {problem}");

    /// <summary>What breaks a fight off.</summary>
    enum End
    {
        HeroDies,
        BossDies,
        Popup,
        BossOff,
        BossOffAndOn,
        RoomLeft,
    }
}
