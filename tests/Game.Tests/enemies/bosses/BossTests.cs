/*
 * Runs the real boss scene from the entrance through the fight to the boss's fall, and checks what
 * the player sees and what the game holds back meanwhile. BeginFight waits for the entrance to end
 * and lets the hero move, which starts the boss's clock. CutShort interrupts an entrance or a
 * fight at random moments, and GoOn then plays on until the room is clear. AssertNothingIsHeld is
 * the common check that time, input, camera and HUD are back to normal.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>What all bosses share, in a real room with its hero, camera and HUD.</summary>
public sealed class BossTests : IDisposable
{
    /// <summary>
    /// Serves both as a waiting time and as a limit: at 2.5 s the entrance is still on, and by 7 s
    /// it must be over.
    /// </summary>
    const float EntranceSeconds = 7;

    readonly GameDriver _driver = GameDriver.Start("bosses");
    readonly GameManager _game = GameManager.Instance;

    public BossTests() => _driver.StepUntil(() => _game.CurrentRoom is not null, 1);

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Looked up in the current room at every use, since the room can change and the scene can
    /// begin anew during a test.
    /// </summary>
    EnemyBoss Boss => _game.CurrentRoom.SpawnedEnemies.OfType<EnemyBoss>().First();
    Player Hero => _game.ActivePlayer;
    BossBar Bar => _driver.Find<FixedCanvasManager>().bossBar;

    /// <summary>The head of a tall boss may reach behind it.</summary>
    [Fact]
    public void A_press_on_his_life_bar_is_meant_for_what_lies_behind()
    {
        _driver.Run(EntranceSeconds);
        Assert.True(Bar.IsActive);
        Assert.False(_driver.Game.Screens.Covers(Bar.life.Object.Need<Box>().AreaOnCanvas.Middle));
    }

    [Fact]
    public void He_is_shown_before_the_fight_and_then_all_is_as_before()
    {
        _driver.Run(2.5f);
        Assert.Equal((true, true, false), (_game.IsBossCinematicActive, _game.onGameStop, Bar.Object.IsActive));
        Assert.True(Vector2.Distance(CameraController.Instance.Object.Position, Boss.Object.Position) < 2);
        // During the entrance a hit takes no life and a key does not move the hero.
        Boss.HealthSystem.TakeDamage(Fighters.Hit(100));
        Assert.Equal(Boss.HealthSystem.MaxHp, Boss.CurrentHp);
        _driver.Press(Key.D);
        Assert.Equal(CharacterState.Idle, Hero.CurrentState);
        _driver.Run(EntranceSeconds - 2.5f);
        AssertNothingIsHeld();
        Assert.Equal(
            (GameManager.RoomPhase.Entry, "King Slime", false),
            (_game.CurrentRoomPhase, English(Bar.bossName), Boss.Time.IsRunning)
        );
        // The clock shows its full two minutes and stands still, because the hero has not moved
        // since the entrance ended.
        Assert.Equal("2:00", Bar.time.Value);
        Boss.HealthSystem.TakeDamage(Fighters.Hit(150));
        Assert.Equal(Boss.CurrentHp / (float)Boss.HealthSystem.MaxHp, Bar.life.value, 3);
    }

    [Fact]
    public void If_he_begins_anew_he_is_shown_only_once()
    {
        _driver.Run(2.5f);
        // He begins anew in the middle of his entrance, which is then broken off. Were he shown a
        // second time, something would still be held 1.5 s later.
        Assert.True(Boss.Initialize(Boss.ThisGrid));
        Boss.AbortCinematicFromForfeit();
        _driver.Run(1.5f);
        AssertNothingIsHeld();
    }

    /// <summary>The light still shrinks then, while a blow may already change how far the hero sees.</summary>
    [Fact]
    public void Sight_that_changes_just_after_he_was_shown_stays_so()
    {
        RoomLight light = Hero.Object.GetInChildren<RoomLight>();
        float usual = light.radius;
        // Waiting for the start comes first, because before it the condition of the next line is
        // already true.
        _driver.StepUntil(() => _game.IsBossCinematicActive, 1);
        _driver.StepUntil(() => !_game.IsBossCinematicActive, EntranceSeconds);
        PlayerVisionModifiers.For(Hero).Set(this, 0.5f);
        _driver.Run(1);
        // The 0.5 is added to the whole: a usual radius of 4 would become 6.
        Assert.Equal(1.5f * usual, light.radius, 3);
    }

    /// <summary>His round portrait lies over the beginning of the bar.</summary>
    [Fact]
    public void As_long_as_he_lives_his_portrait_does_not_hide_his_life()
    {
        BeginFight();
        // With one point left, the end of the bar lies as near to the portrait as it can while he
        // lives.
        Boss.HealthSystem.SetCurrentHealth(1, 0);
        _driver.Run(0.1f);
        Area portrait = Bar.Object.Find("face").Need<Box>().AreaOnCanvas,
            rest = Bar.life.handle.AreaOnCanvas;
        // The portrait is round, so half its width is its radius, and the middle of the handle
        // must lie outside that circle.
        Assert.True(Vector2.Distance(rest.Middle, portrait.Middle) > portrait.Size.X / 2);
    }

    [Fact]
    public void The_fight_is_timed_and_its_hits_are_counted_for_the_stars()
    {
        var route = new CampaignStageRoute { chapterId = CampaignProgressService.Chapter1Id };
        CampaignRunObjectiveTracker.BeginRun(route);
        BeginFight();
        double begun = _driver.Game.Clock.Time;
        Hero.HealthSystem.TakeDamage(Fighters.Hit(5));
        Hero.HealthSystem.TakeDamage(Fighters.Hit(5)); // Nothing hurts him so soon after a hit.
        _driver.Run(1);
        Boss.HealthSystem.ForceKill();
        // Read before the next step, so that the step does not count as part of the fight. The
        // bounds of -20 and +50 ms below allow for the tracker taking its times slightly beside
        // these readings.
        double lasted = _driver.Game.Clock.Time - begun;
        _driver.Step();
        CampaignStageClearMetrics measured = CampaignRunObjectiveTracker.CreateSnapshot(route);
        Assert.Equal((1, true), (measured.playerHitCount, measured.metricsComplete));
        Assert.InRange(measured.bossDefeatElapsedMilliseconds, lasted * 1000 - 20, lasted * 1000 + 50);
    }

    [Fact]
    public void His_clock_runs_only_while_play_does_and_then_he_rages()
    {
        BeginFight();
        float before = Boss.Time.Remaining;
        Assert.InRange(before, 118, 120);
        // This sign is shown while the rage is still to come, and is gone once he is enraged.
        Assert.True(Bar.rage.IsActive);
        _game.StopPlay(this);
        _driver.Run(1);
        Assert.Equal(before, Boss.Time.Remaining);
        _game.ResumePlay(this);
        Boss.Time.Cut(0.005f);
        // Both values are read before the clock runs out, since the rage raises them: speed by
        // exactly a fifth, attack by half, give or take one point.
        float attack = Boss.AttackDamage,
            speed = Boss.MoveSpeed;
        _driver.Run(0.1f);
        Assert.Equal((true, "0:00", speed * 1.2f), (Boss.IsEnraged, Bar.time.Value, Boss.MoveSpeed));
        Assert.False(Bar.rage.IsActive);
        Assert.InRange(Boss.AttackDamage, attack * 1.5f - 1, attack * 1.5f + 1);
    }

    /// <summary>Something ends an entrance, a fight or a fall at any moment.</summary>
    [Theory]
    [InlineData(3, 10)]
    public void Nothing_is_frozen_or_hidden_whatever_cuts_it_short(int seed, int times)
    {
        // A fixed seed repeats the same trials, so a failure can be played again.
        IChance chance = new SeededChance(seed);
        for (int i = 0; i < times; i++)
        {
            for (int others = chance.Next(1, 9); others > 0; others--)
            {
                _driver.Press(Key.Right);
                _driver.Run(0.1f);
            }
            // Boss.enemyType is read before CutShort runs, so the story names the boss of this
            // trial even if the scene changes during it.
            string story = $"{i}, {Boss.enemyType}: {CutShort(chance)}";
            if (Hero.IsDie)
            {
                // The scene begins anew.
                _driver.Run(4);
                continue;
            }
            // The room is played to its end before the check, so that whatever a cut has left
            // behind has had time to show.
            GoOn();
            try
            {
                AssertNothingIsHeld();
            }
            catch (Exception problem)
            {
                // Wrapping the failure puts the trial's number, boss and events into the message
                // and keeps the failed check as its cause.
                throw new InvalidOperationException(story, problem);
            }
        }
    }

    /// <returns>What has happened, for whoever reads that it went wrong.</returns>
    string CutShort(IChance chance)
    {
        // Kept for the whole trial, so that a later kill strikes the boss with whom it began.
        EnemyBoss boss = Boss;
        string story = "";
        Hero.HealthSystem.SetCheatImmortal(true); // He dies only when a trial below says so.
        bool fights = chance.Next(0, 2) == 1;
        if (fights)
            BeginFight();
        Wait(fights ? 5 : EntranceSeconds);
        // The events are drawn one by one and can meet in a single trial. A draw added or moved
        // here changes the ones after it, and with them what a seed plays.
        if (chance.Next(0, 3) == 0)
            Do("boss dies", () => boss.HealthSystem.ForceKill());
        if (chance.Next(0, 3) == 0)
            Wait(1.5f);
        if (chance.Next(0, 3) == 0)
            Do("hero dies", () => Hero.HealthSystem.ForceKill());
        if (chance.Next(0, 3) == 0)
            Wait(0.5f);
        if (chance.Next(0, 4) == 0)
            Do("a popup", () => Popups.Open<SettingsPopupUI>());
        if (chance.Next(0, 4) == 0)
            Do("given up", _game.AbortBossCinematicsForForfeit);
        Wait(1);
        // A popup opened above has to go, or the later check would find the game paused by it and
        // not by the cut.
        UIManager.Instance.CloseAllPopups();
        _driver.Run(0.5f);
        return story;

        void Wait(float most)
        {
            float seconds = chance.Between(0, most);
            story += $" {seconds:0.00} s,";
            _driver.Run(seconds);
        }

        void Do(string what, Action then)
        {
            story += $" {what},";
            then();
        }
    }

    /// <summary>Plays on until the room is clear.</summary>
    void GoOn()
    {
        if (Hero.CurrentHp < 1)
            Hero.Resurrect(100, 1);
        Hero.HealthSystem.SetCheatImmortal(true);
        _driver.Run(EntranceSeconds);
        _driver.ClearRoom();
        _driver.Run(3);
    }

    void BeginFight()
    {
        // One step lets the entrance begin; without it the wait below could end before there was
        // one.
        _driver.Step();
        _driver.StepUntil(() => !_game.IsBossCinematicActive, EntranceSeconds);
        // The hero's first step is what sets the clock going, so the key must come after the
        // entrance, during which it would be ignored.
        _driver.Press(Key.D);
        _driver.StepUntil(() => Boss.Time.IsRunning, 1);
    }

    void AssertNothingIsHeld()
    {
        var hud = _driver.Find<FixedCanvasManager>();
        CameraController camera = CameraController.Instance;
        // Time runs at its normal pace and nothing pauses play. The last value is true just for a
        // living boss who was left immortal; a dead one passes.
        Assert.Equal(
            (1, false, false, false),
            (
                _driver.Game.Clock.Scale,
                _game.InGamePlayPauseCheck(),
                _game.IsBossCinematicActive,
                Boss is { IsDie: false, HealthSystem.IsImmortal: true }
            )
        );
        Assert.Equal(
            (1, null, true, false),
            (
                hud.canvasGroup.alpha,
                camera.FixedWorldPosition,
                camera.isFollowing,
                PopupCanvasManager.Instance.banners.bossIntroPanel.Object.IsActive
            )
        );
        Assert.Equal(13.5f, camera.Object.Get<Camera>().heightInCells, 3);
        // A range and not a number, because what happens in a fight may change how far he sees.
        Assert.InRange(Hero.Object.GetInChildren<RoomLight>().radius, 1, 6);
    }

    string English(Text text)
    {
        // The language stays English for the rest of the test.
        Game.Of<Texts>().Language = "en";
        return text.Value;
    }
}
