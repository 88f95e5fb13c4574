using System.Numerics;
using Audio.SFX;
using Engine;
using Xunit;

public sealed class PlayerControllerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public PlayerControllerTests() => _hero = _driver.Put<Player>("warrior", 4, 4);

    Vector2Int Cell => _hero.ThisGrid.pos;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_walks_by_keys_and_by_touch()
    {
        _driver.Open<FixedCanvasManager>();
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 4), _hero.Object.Position);
        // The pad comes with the first touch.
        _driver.Tap(_driver.Find<Camera>().ToCanvas(new(5, 2)));
        _driver.Click(_driver.Find<VirtualController>().downButton);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 3), _hero.Object.Position);
    }

    [Fact]
    public void While_the_settings_are_open_no_key_moves_the_hero()
    {
        _driver.Click(_driver.Open<FixedCanvasManager>().panels.battlePanelRoot.settingsButton);
        _driver.Run(0.5f);
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2(4, 4), _hero.Object.Position);
        _driver.Click(_driver.Find<SettingsPopupUI>().back);
        _driver.Run(0.5f);
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2(5, 4), _hero.Object.Position);
    }

    [Fact]
    public void Where_time_goes_on_behind_a_popup_keys_lead_through_its_buttons_alone()
    {
        _driver.Open<FixedCanvasManager>();
        Popups.Get<EventModePopupUI>().Open();
        _driver.Run(0.5f);
        _driver.Press(Key.A);
        _driver.Run(0.5f);
        Assert.Equal(1, _driver.Game.Clock.Scale);
        Assert.Equal(new Vector2(4, 4), _hero.Object.Position);
    }

    [Fact]
    public void A_press_is_seen_at_once_and_a_charge_that_comes_to_nothing_is_heard()
    {
        SceneObject seen = _hero.Renderer.Object;
        float tall = seen.LocalScale.Y;
        _driver.KeyDown(Key.D);
        _driver.Step();
        Assert.InRange(seen.LocalScale.Y, 0, tall * 0.9f);
        _driver.Run(0.3f);
        Assert.Equal((tall, CharacterState.Casting), (seen.LocalScale.Y, _hero.CurrentState));
        _driver.KeyUp(Key.D);
        _driver.Run(0.05f);
        Assert.Equal((nameof(SfxId.UI_Cancel), new Vector2Int(4, 4)), (_driver.NewestSound, Cell));
    }

    /// <summary>A slow hand wants to walk where nobody is to be struck, or away from what is about to land.</summary>
    [Theory]
    [InlineData(0.3f, false, false, 5)]
    [InlineData(0.3f, true, false, 4)]
    [InlineData(0.3f, true, true, 5)]
    [InlineData(0.4f, true, true, 5)]
    [InlineData(0.5f, false, false, 4)]
    public void A_slow_tap_is_a_step_where_no_foe_or_no_time_is_left(float seconds, bool hasFoe, bool isRed, int column)
    {
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        if (hasFoe)
            room.RegisterSpawnedEnemy(_driver.Put<Enemy>("sparring-foe", 8, 8), countTowardsClear: true);
        _driver.Find<GameManager>().EnterRoom(room);
        if (isRed)
            DangerArea.Show(_driver[4, 4], 2);
        _driver.Press(Key.D, seconds);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>He has pressed the next key before the first was up.</summary>
    [Fact]
    public void A_slow_tap_is_a_step_whatever_key_goes_down_meanwhile()
    {
        _driver.Find<GameManager>().EnterRoom(_driver.MakeRoom(RoomType.Combat));
        _driver.KeyDown(Key.D);
        _driver.Run(0.25f);
        _driver.KeyDown(Key.S);
        _driver.Run(0.05f);
        _driver.KeyUp(Key.D);
        _driver.Run(0.05f);
        _driver.KeyUp(Key.S);
        _driver.Run(0.8f);
        Assert.Equal(new Vector2Int(5, 3), Cell);
    }

    /// <summary>
    /// The hand was on its way to a blow, or goes on in its rhythm, and the player doesn't mean to run into the gap.
    /// Only out of the red any press is a step.
    /// </summary>
    [Theory]
    [InlineData(0.3f, Gap.Calm, 4)]
    [InlineData(0.3f, Gap.Red, 4)]
    [InlineData(0.3f, Gap.BesideFoe, 4)]
    [InlineData(0.3f, Gap.WayOut, 5)]
    [InlineData(0.6f, Gap.Calm, 5)]
    [InlineData(0.6f, Gap.Red, 5)]
    public void A_press_at_a_foe_who_has_just_gone_strikes_the_air(float since, Gap gap, int column)
    {
        Enemy foe = _driver.Put<Enemy>("sparring-foe", 5, 4);
        if (gap == Gap.WayOut)
            DangerArea.Show(_driver[4, 4], 3);
        _driver.Run(0.5f);
        foe.TeleportToGrid(gap == Gap.BesideFoe ? _driver[5, 5] : _driver[8, 8]);
        if (gap is Gap.Red or Gap.WayOut)
            DangerArea.Show(_driver[5, 4], 3);
        _driver.Run(since);
        _driver.Press(Key.D, 0.09f);
        Assert.Equal(column == 4, _hero.CurrentState == CharacterState.Attacking);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>The foe hops aside, back, or far away, and the hand goes on in its rhythm.</summary>
    [Theory]
    [InlineData(5, 5, 2, 4)]
    [InlineData(5, 5, 4, 6)]
    [InlineData(6, 4, 2, 4)]
    [InlineData(8, 8, 2, 4)]
    [InlineData(8, 8, 3, 5)]
    public void Whoever_goes_on_striking_does_not_run_past_his_foe(int x, int y, int presses, int column)
    {
        Enemy foe = _driver.Put<Enemy>("sparring-foe", 5, 4);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.05f);
        foe.TeleportToGrid(_driver[x, y]);
        _driver.Run(0.16f);
        for (int press = 0; press < presses; press++)
        {
            _driver.Press(Key.D, 0.09f);
            _driver.Run(0.21f);
        }
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>Each blow was a decision of its own, and so is the step into the gap beside the next foe.</summary>
    [Theory]
    [InlineData(0.3f, 4)]
    [InlineData(0.6f, 5)]
    public void Whoever_strikes_slowly_steps_to_where_his_foe_has_fallen(float pause, int column)
    {
        Enemy foe = _driver.Put<Enemy>("sparring-foe", 5, 4);
        _driver.Put<Enemy>("sparring-foe", 5, 5).SetAIEnabled(false);
        foe.SetAIEnabled(false);
        for (int blow = 0; blow < 2; blow++)
        {
            _driver.Press(Key.D, 0.09f);
            _driver.Run(0.8f);
        }
        foe.HealthSystem.SetCurrentHealth(1, 0);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(pause);
        Assert.True(foe.IsDie);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>By the time of the blow that foe has gone, and the next key is down.</summary>
    [Fact]
    public void A_blow_that_waits_means_its_foe_whatever_is_pressed_next()
    {
        Enemy foe = _driver.Put<Enemy>("sparring-foe", 5, 4);
        _driver.Press(Key.D, 0.05f);
        _driver.Press(Key.D, 0.05f);
        foe.TeleportToGrid(_driver[5, 5]);
        _driver.Run(0.15f);
        _driver.KeyDown(Key.S);
        _driver.Run(0.19f);
        _driver.KeyUp(Key.S);
        _driver.Run(0.03f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
        _driver.Run(0.6f);
        Assert.Equal(new Vector2Int(4, 3), Cell);
    }

    [Fact]
    public void A_press_at_the_side_of_a_boss_who_has_just_gone_is_a_blow()
    {
        Enemy boss = _driver.Put<Enemy>("king-slime", 6, 4);
        boss.SetAIEnabled(false);
        _driver.Put<Enemy>("sparring-foe", 5, 5);
        _driver.Run(0.5f);
        Assert.Equal(boss, _driver[5, 4].GridEntity);
        boss.TeleportToGrid(_driver[7, 1]);
        _driver.Run(0.3f);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), Cell);
    }

    /// <summary>Out of other red any step may be a flight once he can have seen it.</summary>
    [Theory]
    [InlineData(0.3f, false, 4)]
    [InlineData(0.5f, false, 5)]
    [InlineData(0.3f, true, 4)]
    [InlineData(0.5f, true, 5)]
    public void A_press_leads_into_no_red_that_the_hand_can_not_have_seen(float since, bool isInRed, int column)
    {
        DangerArea.Show(_driver[5, 4], 3);
        if (isInRed)
            DangerArea.Show(_driver[4, 4], 3);
        _driver.Run(since);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>
    /// Beside the hero everything has just turned red. He can go nowhere yet, or is to step out of the red first.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_step_from_red_to_red_that_he_does_not_take_is_seen_and_heard(bool isFleeing)
    {
        DangerArea.Show(_driver[4, 4], 3);
        if (isFleeing)
        {
            _driver.Run(0.42f);
            _hero.BeginAction(CharacterState.Attacking, 0.6f);
            _driver.Press(Key.S, 0.09f);
        }
        DangerArea.Show(_driver[5, 4], 3);
        List<string?> heard = _driver.Listen();
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.05f);
        Assert.Equal((new Vector2Int(4, 4), true), (Cell, _hero.ChildTransform.LocalPosition.X > 0));
        Assert.Contains(nameof(SfxId.UI_Cancel), heard);
    }

    [Fact]
    public void A_tap_that_waits_leads_into_no_red_that_appears_meanwhile_but_the_next_one_does()
    {
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.05f);
        _driver.Press(Key.D, 0.09f);
        DangerArea.Show(_driver[6, 4], 3);
        _driver.Run(0.7f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(6, 4), Cell);
    }

    /// <summary>
    /// He was about to leave it anyway, and the press that was to save him would bring him back, or into the next red.
    /// </summary>
    [Theory]
    [InlineData(Key.A, 4)]
    [InlineData(Key.D, 6)]
    public void A_press_out_of_the_red_leads_into_none_when_he_has_just_left_it(Key key, int column)
    {
        DangerArea.Show(_driver[4, 4], 3);
        DangerArea.Show(_driver[6, 4], 3);
        _driver.Run(0.25f);
        _driver.Press(Key.D, 0.09f);
        _driver.Run(0.15f);
        _driver.Press(key, 0.09f);
        _driver.Run(0.7f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        _driver.Press(key, 0.09f);
        Assert.Equal(new Vector2Int(column, 4), Cell);
    }

    /// <summary>He decides during a skill, and sees the red before its end.</summary>
    [Theory]
    [InlineData(true, -1)]
    [InlineData(false, 1)]
    public void A_tap_that_knew_nothing_of_the_red_gives_way_to_the_flight(bool isRed, int columns)
    {
        _driver.Press(Key.D, 0.9f);
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        _driver.Press(Key.D, 0.05f);
        Vector2Int from = Cell;
        if (isRed)
            DangerArea.Show(_hero.ThisGrid, 3);
        _driver.Run(0.46f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, _hero.CurrentState));
        _driver.Press(Key.A, 0.09f);
        Assert.Equal(from + new Vector2Int(columns, 0), Cell);
    }

    /// <summary>The other key may come before the first is up, and the charge may be full by then.</summary>
    [Theory]
    [InlineData(0.25f, null)]
    [InlineData(0.25f, -0.03f)]
    [InlineData(0.9f, null)]
    [InlineData(0.9f, 0.04f)]
    [InlineData(0.25f, 0.04f)]
    public void Another_key_takes_a_charging_hero_out_of_the_red_as_quickly_as_ever(float charged, float? letsGoAfter)
    {
        _driver.KeyDown(Key.W);
        _driver.Run(charged);
        DangerArea.Show(_driver[4, 4], 3);
        _driver.Run(0.42f);
        if (letsGoAfter < 0)
            _driver.KeyUp(Key.W);
        _driver.KeyDown(Key.D);
        _driver.Run(0.04f);
        if (letsGoAfter > 0)
            _driver.KeyUp(Key.W);
        _driver.Run(0.05f);
        _driver.KeyUp(Key.D);
        _driver.Step();
        Assert.Equal(new Vector2Int(5, 4), Cell);
        _driver.StepUntil(() => _hero.Object.Position.X >= 4.5f, maxSeconds: 0.055f);
    }

    /// <summary>The red goes with its foe while the hand is still on its way.</summary>
    [Fact]
    public void Another_key_is_a_step_also_when_the_red_has_gone_meanwhile()
    {
        _driver.KeyDown(Key.W);
        _driver.Run(0.9f);
        SceneObject red = DangerArea.Show(_driver[4, 4], 3);
        _driver.Run(0.15f);
        Pool.Return(red);
        _driver.Run(0.27f);
        _driver.Press(Key.D, 0.09f);
        _driver.KeyUp(Key.W);
        _driver.Run(0.1f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
    }

    [Fact]
    public void A_step_out_of_the_red_is_seen_at_once()
    {
        DangerArea.Show(_driver[4, 4], 3);
        _driver.Press(Key.D, 0.09f);
        Assert.Equal(new Vector2Int(5, 4), Cell);
        _driver.StepUntil(() => _hero.Object.Position.X >= 4.5f, maxSeconds: 0.055f);
    }

    [Fact]
    public void A_foe_falls_under_its_blows_and_all_of_it_is_heard()
    {
        Enemy foe = _driver.Put<Enemy>("panic", 2, 4);
        List<string?> heard = _driver.Listen();
        for (int blow = 0; blow < 20 && foe.IsAlive; blow++)
        {
            _driver.Press(Key.A);
            _driver.Run(0.4f);
        }
        _driver.Run(2);
        Assert.False(foe.IsActive);
        // Only the hero is left, and no number, spark or shot.
        Assert.Equal(1, _driver.Game.Pool.Outstanding);
        Assert.Subset(
            heard.ToHashSet(),
            new HashSet<string?> { "warrior/move", "warrior/attack", "spirit/hit", "spirit/death" }
        );
    }

    [Theory]
    [InlineData(30, 0.001)]
    [InlineData(30, 0.1)]
    [InlineData(60, 0.05)]
    [InlineData(144, 0.003)]
    public void A_tap_is_seen_at_once_however_short_it_was(int picturesPerSecond, double seconds)
    {
        double start = _driver.Game.Clock.RealTime,
            down = start + 0.0501,
            up = down + seconds;
        int late = 0;
        var events = new Queue<InputEvent>([new(down, InputKind.KeyDown, Key.D), new(up, InputKind.KeyUp, Key.D)]);
        for (int picture = 1; ((Figure)_hero.Renderer).Pose.Clip.Name == "idle"; picture++)
        {
            double now = start + picture / (double)picturesPerSecond;
            PlayTo(now, _driver, events);
            // He may still stand idle in two pictures after the key was up.
            if (now > up)
                Assert.InRange(++late, 1, 3);
        }
        Assert.NotEqual(0, late);
    }

    [Theory]
    [InlineData(0.05f, 1, CharacterState.Idle)]
    [InlineData(0.19f, 1, CharacterState.Idle)]
    [InlineData(0.25f, 0, CharacterState.Casting)]
    [InlineData(0.7f, 0, CharacterState.Casting)]
    public void A_short_press_steps_and_a_long_one_charges(float seconds, int steps, CharacterState atEnd)
    {
        Vector2Int from = Cell;
        _driver.KeyDown(Key.D);
        _driver.Run(seconds);
        Assert.Equal((from, atEnd), (Cell, _hero.CurrentState));
        _driver.KeyUp(Key.D);
        _driver.Run(0.6f);
        Assert.Equal((from + new Vector2Int(steps, 0), CharacterState.Idle), (Cell, _hero.CurrentState));
    }

    [Fact]
    public void Who_walks_against_something_is_seen_to_bump_into_it()
    {
        _driver.Put<Alter>("first-altar", 5, 4);
        _driver.Press(Key.D);
        _driver.StepUntil(() => _hero.ChildTransform.LocalPosition.X > 0.1f, 0.2f);
        _driver.Run(0.5f);
        Assert.Equal((new(4, 4), 0f), (Cell, _hero.ChildTransform.LocalPosition.X));
    }

    [Fact]
    public void He_turns_at_once_to_where_a_press_leads_and_to_whoever_strikes_him()
    {
        float Side() => MathF.Sign(_hero.ChildTransform.LocalScale.X);
        float left = Side();
        _driver.KeyDown(Key.D);
        _driver.Step();
        Assert.Equal((-left, true), (Side(), _hero.ChildTransform.LocalPosition.X < 0));
        _driver.KeyUp(Key.D);
        _driver.Run(0.5f);
        _hero.HealthSystem.TakeDamage(new() { DamageAmount = 1, IncomingDirection = Vector3.UnitX });
        Assert.Equal(left, Side());
    }

    [Fact]
    public void Of_the_taps_during_a_step_the_newest_waits_for_its_end()
    {
        Vector2Int from = Cell;
        _driver.Press(Key.S, 0.02f);
        _driver.Press(Key.D, 0.02f);
        _driver.Press(Key.A, 0.02f);
        Assert.Equal(from - new Vector2Int(0, 1), Cell);
        _driver.Run(0.6f);
        Assert.Equal(from - new Vector2Int(1, 1), Cell);
    }

    [Fact]
    public void Two_fingers_that_leave_together_step_once()
    {
        Vector2Int from = Cell;
        _driver.KeyDown(Key.D);
        _driver.Run(0.1f);
        _driver.KeyDown(Key.S);
        _driver.Run(0.1f);
        _driver.KeyUp(Key.S);
        _driver.Step();
        _driver.KeyUp(Key.D);
        _driver.Run(0.6f);
        Assert.Equal(from - new Vector2Int(0, 1), Cell);
    }

    [Theory]
    [InlineData(0.1f, 1)]
    [InlineData(0.02f, 0)]
    public void Who_presses_the_next_key_before_the_last_is_up_takes_both_steps(
        float secondsBetween,
        int stepsToTheSide
    )
    {
        Vector2Int from = Cell;
        _driver.KeyDown(Key.D);
        _driver.Run(secondsBetween);
        _driver.KeyDown(Key.S);
        _driver.Run(0.03f);
        _driver.KeyUp(Key.D);
        _driver.Run(0.06f);
        _driver.KeyUp(Key.S);
        _driver.Run(0.8f);
        Assert.Equal(from + new Vector2Int(stepsToTheSide, -1), Cell);
    }

    /// <summary>The second key is one that a lesson doesn't hear.</summary>
    [Fact]
    public void A_key_that_counts_for_nothing_makes_no_second_step_of_the_first()
    {
        Vector2Int from = Cell;
        _hero.thisController.SetInputRestriction(Direction.Right, null);
        _driver.KeyDown(Key.D);
        _driver.Run(0.06f);
        _driver.KeyDown(Key.S);
        _driver.Run(0.03f);
        _driver.KeyUp(Key.D);
        _driver.Run(0.06f);
        _driver.KeyUp(Key.S);
        _driver.Run(0.8f);
        Assert.Equal(from + new Vector2Int(1, 0), Cell);
    }

    [Fact]
    public void A_full_charge_strikes_all_around_and_a_short_one_nobody()
    {
        Enemy foe = _driver.Put<Enemy>("panic", 3, 4);
        int hp = foe.CurrentHp;
        _driver.Press(Key.A, 0.7f);
        _driver.Run(0.5f);
        Assert.Equal(hp, foe.CurrentHp);
        _driver.Press(Key.A, 0.9f);
        _driver.StepUntil(() => foe.CurrentHp < hp, maxSeconds: 0.5f);
        Assert.True(hp - foe.CurrentHp >= (int)(_hero.AttackDamage * _hero.chargeAttack.damageRate));
    }

    [Fact]
    public void A_charge_that_was_full_before_it_was_held_says_so()
    {
        _hero.thisController.AddChargeProgress(9);
        _driver.KeyDown(Key.A);
        _driver.Run(0.25f);
        Assert.Equal(
            (CharacterState.Casting, true),
            (_hero.CurrentState, _hero.Object.FindBelow("ChargeReady", alsoInactive: true)?.IsActive)
        );
    }

    /// <summary>Three thirds of a stage come out a little too small.</summary>
    [Theory]
    [InlineData(2, 0.2f, true)]
    [InlineData(3, 0, false)]
    public void Only_a_hold_that_fills_a_stage_can_end_perfectly(int gains, float secondsToFull, bool isPerfect)
    {
        AttributeSystem stats = _hero.AttributeSystem;
        stats.Tune(this, tuning =>
            (tuning.PerfectChargeWindowSeconds, tuning.PerfectChargeDamageBonus) = (0.05f, 0.5f)
        );
        for (int gain = 0; gain < gains; gain++)
            _hero.thisController.AddChargeProgressSeconds(_hero.ChargeTime / 3);
        _driver.KeyDown(Key.A);
        _driver.StepUntil(() => _hero.thisController.isCharging, maxSeconds: 0.3f);
        _driver.Run(secondsToFull + 0.02f);
        _driver.KeyUp(Key.A);
        _driver.StepUntil(() => !_hero.thisController.isCharging, maxSeconds: 0.1f);
        List<AttackModifier> bonuses = _hero
            .AttackSystem.GetAttackInstance(_hero.chargeAttack)
            .ConsumeOneTimeModifiers();
        Assert.Equal(isPerfect, bonuses?.Exists(one => one.Source == Player.PerfectChargeBonusSource) == true);
    }

    [Fact]
    public void A_blow_gives_way_to_a_step_once_it_has_lasted_as_long_as_one()
    {
        _driver.Put<Enemy>("panic", 3, 4);
        Vector2Int from = Cell;
        _driver.Press(Key.A, 0.02f);
        Assert.Equal(CharacterState.Attacking, _hero.CurrentState);
        _driver.Press(Key.D, 0.02f);
        _driver.Run(0.12f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, _hero.CurrentState));
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Moving, maxSeconds: 0.12f);
    }

    /// <summary>
    /// A second blow is still due when the first one ends, and the key that leads away is down in that moment. A slow
    /// hand holds it longer, and a quick one presses it before the last key is up.
    /// </summary>
    [Theory]
    [InlineData(0.23f, 0.4f, 0.49f)]
    [InlineData(0.23f, 0.28f, 0.53f)]
    [InlineData(0.42f, 0.4f, 0.49f)]
    public void Who_strikes_twice_and_then_presses_out_of_the_red_is_gone_at_once(
        float secondBlow,
        float awayDown,
        float awayUp
    )
    {
        const float Tap = 0.09f;
        _driver.Put<Enemy>("sparring-foe", 5, 4);
        DangerArea.Show(_driver[4, 4], 2);
        Clock clock = _driver.Game.Clock;
        double start = clock.Time;
        (float At, Action Press)[] hand =
        [
            (0, () => _driver.KeyDown(Key.D)),
            (Tap, () => _driver.KeyUp(Key.D)),
            (secondBlow - Tap, () => _driver.KeyDown(Key.D)),
            (secondBlow, () => _driver.KeyUp(Key.D)),
            (awayDown, () => _driver.KeyDown(Key.A)),
            (awayUp, () => _driver.KeyUp(Key.A)),
        ];
        foreach ((float at, Action press) in hand.OrderBy(static one => one.At))
        {
            _driver.Run((float)(start + at - clock.Time));
            press();
        }
        _driver.Run(0.02f);
        Assert.Equal(new Vector2Int(3, 4), Cell);
    }

    [Fact]
    public void A_skill_gives_way_to_no_step()
    {
        _driver.Press(Key.D, 0.9f);
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        Vector2Int from = Cell;
        _driver.Press(Key.D, 0.02f);
        _driver.Run(0.4f);
        Assert.Equal((from, CharacterState.Attacking), (Cell, _hero.CurrentState));
    }

    /// <summary>He holds the key for the next skill already, and sees that he has to get away first.</summary>
    [Theory]
    [InlineData(0.22f)]
    [InlineData(1)]
    public void A_tap_during_a_skill_counts_whatever_key_is_still_held(float heldOn)
    {
        _driver.Press(Key.D, 0.9f);
        _driver.StepUntil(() => _hero.CurrentState == CharacterState.Attacking, maxSeconds: 0.5f);
        _driver.KeyDown(Key.D);
        _driver.Run(0.1f);
        _driver.Press(Key.S, 0.09f);
        int row = Cell.y;
        _driver.Run(heldOn);
        _driver.KeyUp(Key.D);
        _driver.Run(0.6f);
        Assert.Equal(row - 1, Cell.y);
    }

    [Fact]
    public void A_step_on_the_spot_keeps_the_cell()
    {
        Grid own = _hero.ThisGrid,
            taken = _driver[own.x + 1, own.y];
        Assert.True(taken.Reserve(_driver.Put<Enemy>("panic", 0, 0)));
        for (int hops = 0; hops < 2; hops++)
        {
            _driver.Press(Key.D, 0.02f);
            Assert.Equal(CharacterState.Moving, _hero.CurrentState);
            _driver.Run(0.3f);
            Assert.Equal((own, _hero, null), (_hero.ThisGrid, own.GridEntity, own.ReservedBy));
        }
    }

    [Fact]
    public void A_step_that_a_popup_cuts_short_leaves_no_hero_behind()
    {
        Grid from = _hero.ThisGrid;
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        _driver.Press(Key.D, 0.02f);
        _driver.Run(0.03f);
        popup.Open(null, null);
        _driver.Run(0.5f);
        _driver.Press(Key.A);
        popup.GoBack();
        _driver.StepUntil(() => !GameManager.Instance.onPopupOpen, maxSeconds: 2);
        _driver.Press(Key.S, 0.02f);
        _driver.Run(0.5f);
        Assert.Equal(from.pos + new Vector2Int(1, -1), Cell);
        Assert.Equal([Cell], Held());
    }

    [Fact]
    public void The_same_presses_give_the_same_fight_at_any_number_of_pictures()
    {
        string slow = Fight(30);
        Assert.Equal(slow, Fight(60));
        Assert.Equal(slow, Fight(144));
        Assert.True(slow.Split('\n').Length > 20, slow);
    }

    [Fact]
    public void A_thousand_presses_popups_rooms_and_deaths_leave_the_hero_whole()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        GameManager game = GameManager.Instance;
        var room = new Room(default, RoomType.Combat, 9, 0, 1);
        var player = new SeededChance(11);
        for (int i = 0; i < 1000; i++)
        {
            switch (player.Next(0, 24))
            {
                case 0 when popup.Object.IsActive:
                    popup.GoBack();
                    break;
                case 0:
                    popup.Open(null, null);
                    break;
                case 1:
                    game.BroadcastRoomExit(room);
                    break;
                case 2:
                    game.BroadcastRoomStart(room);
                    break;
                case 3:
                    _hero.ConditionHandler.AddEffect(StatusType.Stun, 0, _hero, this);
                    break;
                case 4:
                    _hero.HealthSystem.TakeDamage(Fighters.Hit(30));
                    break;
                case 5:
                    _hero.MoveSystem.PushMoveTo(_driver[player.Next(0, 9), player.Next(0, 9)]);
                    break;
                default:
                    Key key = player.Pick([Key.A, Key.D, Key.S, Key.W]);
                    _driver.KeyDown(key);
                    _driver.Run(player.Next(0, 6) == 0 ? player.Between(0.2f, 1) : player.Between(0, 0.12f));
                    _driver.KeyUp(key);
                    break;
            }
            _driver.Run(player.Between(0, 0.2f));
            if (_hero.CurrentHp == 0)
                Revive();
            Assert.True(_hero.ThisGrid is { } cell && cell.GridEntity == _hero, $"after {i} it stands nowhere");
        }
        if (popup.Object.IsActive)
            popup.GoBack();
        game.BroadcastRoomStart(room);
        _driver.Run(4);
        Assert.Equal(
            (CharacterState.Idle, false, false),
            (_hero.CurrentState, _hero.HealthSystem.IsImmortal, game.InGamePlayPauseCheck())
        );
        Assert.Equal([Cell], Held());
        _driver.KeyDown(Key.D);
        _driver.Run(0.3f);
        Assert.Equal(CharacterState.Casting, _hero.CurrentState);
    }

    /// <summary>What the foe has left behind.</summary>
    public enum Gap
    {
        Calm,
        Red,
        BesideFoe,
        WayOut,
    }

    /// <summary>Twenty seconds of random presses among four enemies, and a line for all that happened.</summary>
    static string Fight(int picturesPerSecond)
    {
        const int Seconds = 20;
        using var driver = GameDriver.Start("ground", seed: 3);
        Player hero = driver.Put<Player>("warrior", 4, 4);
        foreach ((int x, int y) in new[] { (3, 4), (6, 4), (4, 6), (4, 1) })
            driver.Put<Enemy>("panic", x, y);
        var told = new List<string>();
        HealthSystem.OnAnyDamageApplied += (health, hit) =>
            told.Add($"{driver.Game.Clock.Step}: {health.Name} loses {hit.DamageToHealth}");
        driver.Game.StepBegins += () =>
        {
            if (driver.Game.Clock.Step % 10 == 0)
                told.Add($"{driver.Game.Clock.Step}: {hero.Object.Position} {hero.CurrentState}");
        };
        // The same seed presses the same keys each time.
        var player = new SeededChance(8);
        double start = driver.Game.Clock.RealTime,
            time = start;
        var events = new Queue<InputEvent>();
        while (time < start + Seconds)
        {
            Key key = player.Pick([Key.A, Key.D, Key.S, Key.W]);
            events.Enqueue(new(time += player.Between(0, 0.2f), InputKind.KeyDown, key));
            events.Enqueue(
                new(
                    time += player.Next(0, 5) == 0 ? player.Between(0.2f, 1.2f) : player.Between(0, 0.15f),
                    InputKind.KeyUp,
                    key
                )
            );
        }
        for (int picture = 1; picture <= Seconds * picturesPerSecond; picture++)
            PlayTo(start + picture / (double)picturesPerSecond, driver, events);
        // The last picture may end a few steps earlier or later.
        return string.Join(
            '\n',
            told.Where(line => int.Parse(line[..line.IndexOf(':')]) < Seconds * Clock.StepsPerSecond - 10)
        );
    }

    /// <summary>The cells that name the hero.</summary>
    List<Vector2Int> Held()
    {
        var held = new List<Vector2Int>();
        for (int x = 0; x < 9; x++)
        for (int y = 0; y < 9; y++)
            if (_driver[x, y].GridEntity == _hero || _driver[x, y].ReservedBy == _hero)
                held.Add(new(x, y));
        return held;
    }

    /// <summary>Gives the game what has happened by then, and shows the picture of that moment.</summary>
    static void PlayTo(double now, GameDriver driver, Queue<InputEvent> events)
    {
        while (events.TryPeek(out InputEvent next) && next.Time <= now)
            driver.Input.Feed(events.Dequeue());
        driver.StepToPicture(now);
    }

    /// <summary>Brings the hero back, and lets him come back once more the next time.</summary>
    void Revive()
    {
        ResurrectPopupUI popup = Popups.Get<ResurrectPopupUI>();
        _driver.StepUntil(() => popup.Object.IsActive, maxSeconds: 4);
        _driver.Run(1.2f);
        _driver.Click(popup.AdFreeReviveButton); // Without ads, this one is shown.
        _driver.StepUntil(() => _hero.CurrentHp > 0, maxSeconds: 2);
        _hero.HealthSystem.RestoreFullHealth();
        _hero.ResurrectionAvailable = true;
    }
}
