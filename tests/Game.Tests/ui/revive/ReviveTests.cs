/*
 * Follows a hero from the blow that fells him to his return or his defeat. The fixture puts a
 * warrior on the ground at 4, 4, gives the account 1000 gems and answers requests through a server
 * of its own that takes 90 gems for a way back. Hurt strikes the hero down, and Fall also waits
 * until the question is open and has been seen for a while. The tests then answer through the
 * popup and compare health, gems, IsDie and the clock. The last test gives random answers and
 * checks that a death has just one end.
 */
using System.Numerics;
using Engine;
using OutGame.Ads;
using OutGame.Backend;
using Xunit;

public sealed class ReviveTests : IDisposable
{
    /// <summary>
    /// The longest time, in seconds, that a test waits for the question after the blow.
    /// </summary>
    const float SecondsToQuestion = 4;

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly SaveLoadDataManager _save;
    readonly GameManager _game;
    readonly InstantServer _server = new();
    /// <summary>
    /// Not readonly, because Renew puts another hero in his place. Code that holds on to the old
    /// one would look at a destroyed object.
    /// </summary>
    Player _hero;

    public ReviveTests()
    {
        _save = _driver.Find<SaveLoadDataManager>();
        _game = _driver.Find<GameManager>();
        _save.Server.starGem = 1000;
        // The answer is worked out when it is needed, from the gems of that moment: 1000 become
        // 910, and a second payment would leave 820. Until gets a new task each time, since a
        // finished one would no longer hold anything back.
        _server.Meanwhile = () =>
        {
            _server.Answer(
                $$"""{"ok":true,"entries":[{"currency":"StarGem","amount":{{_save.Server.starGem - 90}}}]}"""
            );
            _server.Until = Later();
        };
        FirebaseHttpClient.SetInstanceForTests(_server);
        _hero = _driver.Put<Player>("warrior", 4, 4);
    }

    static ResurrectPopupUI Popup => Popups.Get<ResurrectPopupUI>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// The free way gives about a tenth of the most health and the gems a fifth. Of 7 a tenth is
    /// 0.7 and becomes 1, so nobody comes back with 0. Of 95 it is 9.5 and becomes 10, and a fifth
    /// is 19.
    /// </summary>
    [Theory]
    [InlineData(7, false, 1, 1000)]
    [InlineData(95, false, 10, 1000)]
    [InlineData(95, true, 19, 910)]
    public void Each_way_back_gives_its_share_of_health(int most, bool isForGems, int health, int gemsLeft)
    {
        _hero.AttributeSystem.SetBaseStat(StatType.Hp, most);
        // The new maximum must count before he falls, as the share is taken from it.
        _hero.AttributeSystem.ForceRecalculate();
        Fall();
        _driver.Click(isForGems ? Popup.GemReviveButton : Popup.AdFreeReviveButton);
        _driver.Run(0.5f);
        Assert.Equal(
            (health, gemsLeft, isForGems ? 0 : 1),
            (_hero.CurrentHp, _save.Server.starGem, _save.Server.dailyReviveAdCount)
        );
        // Coming back must undo what the fall has done to the game: no pause is left and the clock
        // runs at its full speed again. For the moment the hero cannot be hurt.
        Assert.Equal(
            (false, true, 1),
            (_game.InGamePlayPauseCheck(), _hero.HealthSystem.IsImmortal, _driver.Game.Clock.Scale)
        );
    }

    /// <summary>Otherwise players would wonder why nobody has offered it at their first defeat.</summary>
    [Fact]
    public void The_first_question_says_that_the_way_back_is_new()
    {
        // Both rounds fell the same hero in the same game. Only the first question may say that
        // this is new from now on.
        foreach (
            string told in new[] { "이제부터 모험마다 한 번 부활할 수 있습니다.", "모험마다 한 번 부활할 수 있습니다." }
        )
        {
            _hero.ResurrectionAvailable = true;
            Fall();
            Assert.Equal(told, Popup.ask.Value);
            _driver.Click(Popup.GemReviveButton);
            _driver.Run(4);
        }
    }

    /// <summary>
    /// A player who presses on expects the result of the run. So his first press only shows which way back the next one
    /// takes.
    /// </summary>
    [Fact]
    public void Keys_take_no_way_back_that_nobody_has_read()
    {
        // Hurt is used instead of Fall, whose wait would break the rhythm. Enter is pressed every
        // 0.1 seconds until the question lies under the player's hands.
        Hurt();
        while (!Popup.IsOpen)
        {
            _driver.Press(Key.Enter);
            _driver.Run(0.1f);
        }
        _driver.Run(1);
        // The time in each pair passes after its press. So the presses come 1, 1.6 and 1.8 seconds
        // after the question was found open, and only the third puts the frame on the free way.
        // None of them revives.
        foreach ((float readsFor, bool isFramed) in new[] { (0.6f, false), (0.2f, false), (0.6f, true) })
        {
            _driver.Press(Key.Enter);
            Assert.Equal((0, isFramed), (_hero.CurrentHp, KeyCursor.Instance.At == Popup.AdFreeReviveButton));
            _driver.Run(readsFor);
        }
        // Now the frame can be seen, and the same key takes the way that it shows.
        _driver.Press(Key.Enter);
        _driver.Run(0.5f);
        Assert.True(_hero.CurrentHp > 0);
    }

    [Fact]
    public void After_a_calm_look_the_first_arrow_leads_to_the_other_way_back()
    {
        _driver.Press(Key.Right);
        Fall();
        _driver.Run(3);
        // The button is only offered so far. The arrow starts from there, so Right goes on to the
        // gems instead of first landing on the free way.
        Assert.Equal(Popup.AdFreeReviveButton, KeyCursor.Instance.Offered);
        _driver.Press(Key.Right);
        Assert.Equal(Popup.GemReviveButton, KeyCursor.Instance.At);
    }

    /// <summary>
    /// The two seconds of protection don't pass while the question still hides the room, nor while the player looks
    /// around before his first step.
    /// </summary>
    [Theory]
    [InlineData(1f)]
    [InlineData(null)]
    public void Nothing_hurts_who_has_just_come_back(float? stepsAfter)
    {
        Fall();
        _driver.Click(Popup.AdFreeReviveButton);
        // The click only begins the closing. The times below are counted from the moment when the
        // popup is off the screen.
        _driver.StepUntil(() => !Popup.Object.IsActive, 2);
        // With a step after 1 second the protection ends about 2 seconds later: it holds at 2.9
        // and is gone at 3.1. Without a step it still holds at 3.4 and is gone at 3.6, so it
        // begins by itself after about 1.5 seconds.
        _driver.Run(stepsAfter ?? 1.5f);
        if (stepsAfter is not null)
            _driver.Press(Key.D);
        _driver.Run(1.9f);
        int health = _hero.CurrentHp;
        _hero.HealthSystem.TakeDamage(Fighters.Hit(1));
        Assert.Equal((true, health), (_hero.HealthSystem.IsImmortal, _hero.CurrentHp));
        _driver.Run(0.2f);
        Assert.False(_hero.HealthSystem.IsImmortal);
    }

    /// <summary>The shinobi rises by himself.</summary>
    [Theory]
    [InlineData("warrior")]
    [InlineData("shinobi")]
    public void What_has_killed_him_slowly_ends_with_his_death(string who)
    {
        Renew(who);
        // Poison, fire and bleeding are all on him before the blow. Any of them that outlived his
        // death would take health again below.
        foreach (StatusType harm in (StatusType[])[StatusType.Poison, StatusType.Burn, StatusType.Bleed])
            _hero.ConditionHandler.AddEffect(harm, 0, null, this);
        // Only the warrior is asked. For the shinobi no question opens, so waiting for it would be
        // in vain, and the blows end as soon as his health is 1 or less.
        if (who == "warrior")
        {
            Fall();
            _driver.Click(Popup.AdFreeReviveButton);
        }
        else
            Hurt(toHealth: 1);
        _driver.Run(3);
        int health = _hero.CurrentHp;
        _driver.Press(Key.D);
        _driver.Run(5);
        // After a step and five seconds the health is unchanged. That it is above 1 shows that he
        // has really come back, and is not just lying there with nothing left to lose.
        Assert.Equal((health, true), (_hero.CurrentHp, health > 1));
    }

    /// <summary>She has begun to breathe in, or another boss lands on him.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void No_boss_gets_a_hero_up_who_has_fallen(bool breathesIn)
    {
        EnemyMagra magra = _driver.Put<EnemyMagra>("magra", 4, 7);
        // Her own mind is switched off, so she does only what the test tells her.
        magra.aiMachine.OnDisableAI();
        // The condition itself starts the attack: it is tried at each step until it is accepted.
        if (breathesIn)
            _driver.StepUntil(() => magra.PerformAttackAction(magra.skill2Attack), maxSeconds: 20);
        _driver.Run(1.6f);
        Hurt();
        _driver.Run(0.5f);
        // This is the push that a landing boss gives to whoever stands in her way. A fallen hero
        // must stay on his cell and keep lying, though the cell beside him is free to name.
        if (!breathesIn)
            _hero.MoveSystem.MakeRoomFor(magra, _driver[4, 4], _driver[4, 3]);
        _driver.StepUntil(() => Popup.IsOpen, SecondsToQuestion);
        Assert.Equal((_driver[4, 4], "Die"), (_hero.ThisGrid, _hero.Animator.State?.name));
    }

    /// <summary>His player had just pressed to leave the red.</summary>
    [Fact]
    public void No_boss_drags_a_hero_along_who_has_fallen_on_his_way_out_of_the_red()
    {
        EnemyMagra magra = _driver.Put<EnemyMagra>("magra", 4, 7);
        magra.aiMachine.OnDisableAI();
        DangerArea.Show(_driver[4, 4], 3);
        _driver.LetPlayerSee();
        // He is busy for 0.6 seconds when the key for the way out is pressed, and the blow fells
        // him within that time. Neither the step he wanted nor the boss may move him afterwards.
        _hero.BeginAction(CharacterState.Attacking, 0.6f);
        _driver.Press(Key.A, 0.05f);
        Hurt();
        _driver.Run(0.2f);
        _hero.MoveSystem.MakeRoomFor(magra, _driver[4, 4], _driver[4, 3]);
        _driver.Run(0.3f);
        Assert.Equal(_driver[4, 4], _hero.ThisGrid);
    }

    [Fact]
    public void All_eyes_are_on_a_hero_who_falls()
    {
        Camera camera = _driver.Find<Camera>();
        CameraController follower = _driver.Find<CameraController>();
        float height = camera.heightInCells;
        // A room that is wider than the picture, and he stands at its wall.
        follower.Stage = new(new(3.5f), new(40));
        // Sets the camera on its target at once, so that the fall does not begin in the middle of
        // a pan.
        follower.PrepareFollowTargetImmediate(_hero.Object);
        Hurt();
        _driver.Run(1);
        // One second after the blow the clock runs at a fifth of its speed, and fewer cells fit
        // into the height of the picture, so he is seen from nearer.
        Assert.Equal((0.2f, true), (_driver.Game.Clock.Scale, camera.heightInCells < height));
        _driver.Run(0.5f);
        // The wall of the room would hold the camera away from him. During the fall it must come
        // to him all the same, to within 0.1.
        Assert.InRange(Vector2.Distance(_hero.Object.Position, camera.Object.Position), 0, 0.1f);
        _driver.StepUntil(() => Popup.IsOpen, SecondsToQuestion);
        _driver.Run(1.2f);
        _driver.Click(Popup.AdFreeReviveButton);
        _driver.Run(2);
        // Once he is back, the camera follows again and keeps to the room. It therefore stands
        // more than one unit to his right.
        Assert.True(follower.isFollowing && camera.Object.Position.X > _hero.Object.Position.X + 1);
    }

    /// <summary>Another window shows other sizes of cells.</summary>
    [Fact]
    public void His_light_is_always_as_wide_as_the_blast()
    {
        Camera camera = _driver.Find<Camera>();
        Fall();
        // The first round takes the height as the fall has left it, the second another one. In
        // both the light must be six cells wide after a single step.
        foreach (float height in (float[])[camera.heightInCells, 20])
        {
            camera.heightInCells = height;
            _driver.Step();
            Assert.Equal(6 * camera.UnitsPerCell, Popup.light.AreaOnCanvas.Size.X, 1f);
        }
        // Nothing may have written over the height in the meantime, or the second round would have
        // measured another size than 20.
        Assert.Equal(20, camera.heightInCells);
    }

    [Fact]
    public void The_last_blow_stands_still_and_who_struck_it_is_known_beyond_the_question()
    {
        Enemy bat = _driver.Put<Enemy>("bat", 5, 4);
        // The bat is named as the one who strikes, and the tally must still know it after the
        // question.
        _hero.HealthSystem.TakeDamage(Fighters.Hit(100_000, bat));
        _driver.Run(0.4f);
        // At 0.4 seconds the clock stands still. The veil over the room is there during the fall
        // and must be gone as soon as the question opens.
        Assert.Equal(0, _driver.Game.Clock.Scale);
        Assert.NotNull(_driver.Game.Scenes.Find<RoomVeil>());
        _driver.StepUntil(() => Popup.IsOpen, SecondsToQuestion);
        Assert.Null(_driver.Game.Scenes.Find<RoomVeil>());
        _driver.Run(1.2f);
        _driver.Click(Popup.GiveUpButton);
        _driver.Run(0.5f);
        Assert.Equal(("박쥐", true), (RunTally.Capture().Feller?.Name?.ko, _hero.IsDie));
    }

    /// <summary>He has paused the fight just as his hero fell.</summary>
    [Fact]
    public void The_question_does_not_lie_over_the_settings()
    {
        Hurt();
        _driver.Run(1.2f);
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        // The question would have come within this time, but it must wait as long as the settings
        // are open and follow soon after they close.
        _driver.Run(SecondsToQuestion);
        Assert.Equal((true, false), (settings.IsOpen, Popup.IsOpen));
        settings.Close();
        _driver.StepUntil(() => Popup.IsOpen, maxSeconds: 1);
    }

    [Fact]
    public void Rising_makes_room_on_25_cells()
    {
        // The near slime stands two cells away in both directions, which is the corner of a square
        // of 5 by 5 around the hero. The far one is three cells away and must lose nothing.
        Enemy near = _driver.Put<Enemy>("king-slime", 6, 6),
            far = _driver.Put<Enemy>("king-slime", 1, 1);
        Fall();
        (int before, int beforeFar) = (near.CurrentHp, far.CurrentHp);
        _driver.Click(Popup.AdFreeReviveButton);
        // The blow comes with the click itself, before any time has passed. It is three times his
        // attack, rounded to a whole number.
        Assert.Equal((before - (int)MathF.Round(_hero.AttackDamage * 3), beforeFar), (near.CurrentHp, far.CurrentHp));
    }

    [Fact]
    public void Only_the_word_itself_gives_up()
    {
        Fall();
        _driver.Press(Key.Escape);
        _driver.Tap(new(540, 300));
        _driver.Tap(new(20, 900));
        // On other screens the button that goes on lies there.
        _driver.Tap(new(540, 120));
        _driver.Run(1);
        // Neither Escape nor a touch beside the buttons may end the run. The hero lies there with
        // no health, but IsDie stays false as long as he is asked.
        Assert.True(Popup.IsOpen && !_hero.IsDie);
        // Closed by somebody else, it is asked again.
        _driver.Find<UIManager>().ForceCloseAll();
        _driver.Run(1.5f);
        Assert.True(Popup.IsOpen);
        _driver.Click(Popup.GiveUpButton);
        _driver.Run(1);
        Assert.True(_hero.IsDie && !Popup.IsOpen);
        // Giving up costs no gems.
        Assert.Equal(1000, _save.Server.starGem);
    }

    [Fact]
    public void Keys_give_up_neither_by_one_step_nor_in_haste()
    {
        Fall();
        _driver.Run(1);
        _driver.Press(Key.Down);
        // From the offered free way the first Down only lands on that button, and it takes a
        // second one to reach the word that gives up.
        KeyCursor.Instance.Offer(Popup.AdFreeReviveButton);
        foreach (Button at in (Button[])[Popup.AdFreeReviveButton, Popup.GiveUpButton])
        {
            _driver.Press(Key.Down);
            Assert.Equal(at, KeyCursor.Instance.At);
        }
        // The first Enter on that word does nothing yet. Only the second one, half a second later,
        // ends the run.
        foreach (bool isOver in (bool[])[false, true])
        {
            _driver.Press(Key.Enter);
            _driver.Run(0.5f);
            Assert.Equal(isOver, _hero.IsDie);
        }
    }

    [Theory]
    [InlineData(MembershipTimes.ForEver, false)]
    [InlineData(0, true)]
    public void Only_who_has_not_bought_advertisements_away_is_shown_one(long membership, bool isShown)
    {
        _driver.Manager<AdsManager>();
        _driver.Manager<ShopManager>().ApplyMembershipCache(membership, null, null, null);
        Fall();
        // Just one of the two free buttons may be there, depending on the membership.
        Assert.Equal((isShown, !isShown), (Popup.AdReviveButton.IsActive, Popup.AdFreeReviveButton.IsActive));
    }

    [Fact]
    public void Too_few_gems_buy_nothing_and_the_run_has_one_free_way_back()
    {
        // One gem less than the price of 90. The run has also used its free way, so neither button
        // can bring him back.
        _save.Server.starGem = 89;
        _save.ActiveRun.runInProgress = _save.ActiveRun.adReviveUsed = true;
        Fall();
        Assert.False(Popup.AdFreeReviveButton.isPressable);
        _driver.Click(Popup.GemReviveButton);
        _driver.Run(0.5f);
        // The button for gems stays pressable although they do not suffice, and the question stays
        // open, so the player can still choose.
        Assert.True(Popup is { IsOpen: true, GemReviveButton.isPressable: true });
        Assert.Equal((0, 89), (_hero.CurrentHp, _save.Server.starGem));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Free_ways_back_are_counted_by_the_day(bool isOfToday)
    {
        // The count has reached its limit in both cases. It blocks the free way only if it is from
        // today, and one with an old date no longer counts.
        _save.Server.dailyReviveAdCount = UserCurrencyManager.Rules.adRevivesADay;
        _save.Server.lastReviveAdDate = isOfToday ? DailyResetPolicy.DayKey() : "2000-01-01";
        Fall();
        Assert.Equal(!isOfToday, Popup.AdFreeReviveButton.isPressable);
    }

    [Fact]
    public void A_gift_whose_answer_is_late_pays_for_the_way_back()
    {
        _save.Server.starGem = 0;
        _driver.SignIn("a");
        _driver.Server.IsCut = true;
        // The gift makes 100 gems, and any other request is answered with the 10 that are left
        // after paying 90. Unlike the fixture's answer this one leaves Until alone, so the test
        // decides when the answers come.
        _server.Meanwhile = () =>
            _server.Answer(
                _server.Requests[^1].Function == "gameMailClaimMail"
                    ? """{"ok":true,"rewards":[{"itemId":"StarGem","count":100,"channel":"wallet","finalCount":100}]}"""
                    : """{"ok":true,"entries":[{"currency":"StarGem","amount":10}]}"""
            );
        ClaimPendingOverlay
            .EnqueueMailSingleClaim("a", "m", [new() { itemId = "StarGem", count = 100 }])
            .Watch("taking a gift");
        var late = new TaskCompletionSource();
        _server.Until = late.Task;
        _driver.FinishSaving();
        Fall();
        _driver.Click(Popup.GemReviveButton);
        _driver.Run(1);
        // While the gift is on its way he has 0 gems. The tap must neither revive him nor take
        // anything, but it must not be forgotten either.
        Assert.Equal((0, 0), (_hero.CurrentHp, _save.Server.starGem));
        late.SetResult();
        // No second tap is made. The first one goes on by itself once the gift is there.
        _driver.StepUntil(() => _hero.CurrentHp > 0, maxSeconds: 7);
        Assert.Equal(10, _save.Server.starGem);
    }

    /// <summary>The server had taken his last gems.</summary>
    [Fact]
    public void Gems_whose_answer_was_lost_still_pay_for_the_way_back()
    {
        _save.Server.starGem = 90;
        _driver.SignIn("a");
        // The usual answer is put aside and given back below, so that only the first try gets
        // none.
        Action answer = _server.Meanwhile;
        _server.Meanwhile = null;
        (_server.Status, _server.Usual) = (0, "");
        Fall();
        _driver.Click(Popup.GemReviveButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal(Game.Of<Texts>().Get(Refusals.Unanswered), _driver.Message);
        // The account now reads 0, as if the lost request had been paid. The second tap must still
        // go through to the server instead of being turned down for too few gems.
        _save.Server.starGem = 0;
        (_server.Status, _server.Meanwhile) = (200, answer);
        _driver.Run(1);
        _driver.Click(Popup.GemReviveButton);
        _driver.StepUntil(() => _hero.CurrentHp > 0, maxSeconds: 5);
    }

    /// <summary>Another try would bring nothing.</summary>
    [Fact]
    public void Whoever_waits_for_gems_that_never_come_reads_that_he_has_too_few()
    {
        _save.Server.starGem = 89;
        _driver.SignIn("a");
        _server.Meanwhile = null;
        _server.Usual = """{"ok":false,"error":{"code":"INTERNAL"}}""";
        // The wallet is asked for while the server still answers with an error. Only afterwards
        // does it tell the balance, which is the same 89 and one short of the price.
        _driver.Ask(static _ => RewardSettlement.RequestRefresh(RewardSettlement.Domain.Wallet));
        _server.Usual = """{"ok":true,"data":{"ok":true,"entries":[{"currency":"StarGem","amount":89}]}}""";
        Fall();
        _driver.Click(Popup.GemReviveButton);
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        Assert.Equal(
            (Game.Of<Texts>().Get("popup.no_gems"), true, true),
            (_driver.Message, Popup.IsOpen, Popup.GemReviveButton.isPressable)
        );
    }

    [Fact]
    public void Whoever_opens_his_settings_while_he_pays_in_vain_is_asked_again_after_them()
    {
        var late = new TaskCompletionSource();
        _server.Meanwhile = null;
        _server.Usual = """{"ok":false,"error":{"code":"INTERNAL"}}""";
        // The refusal is held back until the settings are open, so that it arrives behind them.
        _server.Until = late.Task;
        Fall();
        _driver.Click(Popup.GemReviveButton);
        _driver.Run(1);
        SettingsPopupUI settings = _driver.OpenPopup<SettingsPopupUI>();
        late.SetResult();
        _driver.StepUntil(() => _driver.Message.Length > 0, maxSeconds: 10);
        _driver.Run(1);
        // The failed payment may show its message, but it must not bring the question up over the
        // settings.
        Assert.Equal(settings, UIManager.Instance.CurrentOpenPopup);
        settings.Close();
        _driver.StepUntil(() => Popup.IsOpen, maxSeconds: 1);
    }

    [Fact]
    public void Gems_that_were_paid_for_nobody_count_for_the_next_tap()
    {
        Fall();
        Popup.GemReviveButton.Press();
        // The hero disappears right after the press, before any time has passed. When the answer
        // to the payment comes, there is nobody to revive.
        GameManager.AllPlayers.Clear();
        _driver.Run(1.5f);
        // The 90 gems are gone, but he still lies there and the question is open. From here on the
        // payment counts as made.
        Assert.Equal((true, 0, 910), (Popup.IsOpen, _hero.CurrentHp, _save.Server.starGem));
        // Still nobody there: nothing more is taken.
        _driver.Click(Popup.GemReviveButton);
        GameManager.AllPlayers.Add(_hero);
        _driver.Run(0.5f);
        _driver.Click(Popup.GemReviveButton);
        _driver.Run(0.5f);
        // The next tap revives him for what was already paid. Another payment would leave 820.
        Assert.Equal((true, 910), (_hero.CurrentHp > 0, _save.Server.starGem));
    }

    [Fact]
    public void Gems_that_were_paid_for_one_death_count_for_no_other()
    {
        Fall();
        Popup.GemReviveButton.Press();
        GameManager.AllPlayers.Clear();
        _driver.Run(1.5f);
        GameManager.AllPlayers.Add(_hero);
        _driver.Step();
        // The price reads 0 because this death has been paid for.
        Assert.Equal("0", Popup.GemPriceLabel.Value);
        // He takes the free way instead and leaves the payment unused. It must not lie ready for
        // the next death, whose price is 90 again.
        _driver.Click(Popup.AdFreeReviveButton);
        _driver.Run(4);
        Assert.True(_hero.CurrentHp > 0);
        Fall();
        Assert.Equal("90", Popup.GemPriceLabel.Value);
    }

    [Fact]
    public void A_reward_that_comes_after_giving_up_revives_nobody()
    {
        SlowAds ads = SlowAds.For(_driver);
        Fall();
        _driver.Click(Popup.AdReviveButton);
        // While the advertisement runs, a second one cannot be started, but giving up is still
        // possible.
        Assert.False(Popup.AdReviveButton.isPressable);
        _driver.Click(Popup.GiveUpButton);
        _driver.Run(0.5f);
        // Reward and end arrive only after he has given up. They must neither raise him nor open
        // the question again.
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        _driver.Run(0.5f);
        Assert.True(_hero.IsDie && !Popup.IsOpen);
    }

    [Fact]
    public void However_it_is_answered_a_death_ends_once()
    {
        const int Deaths = 20,
            Price = 90;
        SlowAds ads = SlowAds.For(_driver);
        // The fixed seed gives the same row of answers each time, so a failure can be repeated.
        var chance = new Random(7);
        for (int death = 0; death < Deaths; death++)
        {
            if (_hero.IsDie)
                Renew();
            // He has 0, 90 or 180 gems: too few, just enough, or enough to be charged twice by
            // mistake.
            _save.Server.starGem = Price * chance.Next(0, 3);
            // Without this the free ways of the day could run out during the many deaths.
            _save.Server.dailyReviveAdCount = 0;
            int gems = _save.Server.starGem;
            (int risen, int defeats) = FallAndAnswer(ads, chance);
            Assert.True(
                (risen, defeats) is (1, 0) or (0, 1),
                $"death {death}: {risen} times risen, {defeats} times defeated"
            );
            int paid = gems - _save.Server.starGem;
            // Paying is not tied to rising here, since he may pay and still give up or come back
            // another way. But no death may take the price twice.
            Assert.True(paid is 0 or Price, $"death {death} took {paid} gems");
            if (risen == 1)
                Assert.False(_game.InGamePlayPauseCheck());
        }
    }

    /// <summary>Does anything that comes to hand until the death has an end.</summary>
    /// <returns>How often the hero has risen, and how often he was defeated.</returns>
    (int Risen, int Defeats) FallAndAnswer(SlowAds ads, Random chance)
    {
        int risen = 0,
            defeats = 0;
        // Both counters must listen before he falls, and let go at the end, because a hero who has
        // risen is used again for the next death.
        EventManager.Instance.OnPlayerRevived += Rise;
        _hero.HealthSystem.OnDied += Die;
        Fall();
        for (int tries = 0; risen + defeats == 0; tries++)
        {
            Assert.True(tries < 1000, "The death never ends.");
            // Two deeds follow each other without a step between them, so that they can meet, such
            // as a reward and giving up.
            foreach (int deed in (int[])[chance.Next(9), chance.Next(9)])
                Answer(deed, ads, chance);
            _driver.Run(chance.Next(3) == 0 ? 1.2f : 0.05f);
        }
        // The end has been reached, but an advertisement may still report. The time afterwards
        // lets a second rise or defeat show itself in the counts.
        ads.Reward?.Invoke();
        ads.Closed?.Invoke();
        _driver.Run(0.6f);
        EventManager.Instance.OnPlayerRevived -= Rise;
        _hero.HealthSystem.OnDied -= Die;
        return (risen, defeats);

        void Rise(Player hero) => risen++;
        // Having no health is not yet a defeat, for he may still be asked. So only a death after
        // which IsDie is true counts.
        void Die() => defeats += _hero.IsDie ? 1 : 0;
    }

    /// <summary>Any button, key or touch, and any end of an advertisement.</summary>
    void Answer(int deed, SlowAds ads, Random chance)
    {
        switch (deed)
        {
            case 0:
                Popup.GemReviveButton.Press();
                break;
            case 1:
                Popup.AdReviveButton.Press();
                break;
            case 2:
                Popup.AdFreeReviveButton.Press();
                break;
            // Gives up only one time in four. Otherwise this deed falls through to the default and
            // becomes a touch, as deed 8 does, so that other answers get their chance.
            case 3 when chance.Next(4) == 0:
                Popup.GiveUpButton.Press();
                break;
            case 4:
                ads.Reward?.Invoke();
                break;
            case 5:
                ads.Failed?.Invoke();
                break;
            case 6:
                ads.Closed?.Invoke();
                break;
            case 7:
                _driver.Press(Key.Escape);
                break;
            default:
                _driver.Tap(new(chance.Next(1080), chance.Next(700, 1900)));
                break;
        }
    }

    /// <summary>
    /// Is not finished within the same call, so the answer comes after the press has returned.
    /// </summary>
    static async Task Later() => await Task.Yield();

    void Renew(string who = "warrior")
    {
        // The old hero must leave the list of players and the stop of the game must be lifted, or
        // the new one would begin in the state that the defeat has left.
        GameManager.AllPlayers.Clear();
        _hero.Object.Destroy();
        _game.onGameStop = false;
        _hero = _driver.Put<Player>(who, 4, 4);
    }

    void Fall()
    {
        Hurt();
        _driver.StepUntil(() => Popup.IsOpen, SecondsToQuestion);
        // The question stays open a while before a test answers it, so that clicks and keys are
        // meant for it.
        _driver.Run(1.2f);
    }

    void Hurt(int toHealth = 0)
    {
        _hero.ResurrectionAvailable = true;
        HealthSystem health = _hero.HealthSystem;
        // Now and then a hero wards off a blow.
        while (health.CurrentHp > toHealth)
        {
            // A hero who has just come back is protected. Without taking that from him before each
            // blow, the loop would go on until the protection ends by itself, and no time passes
            // here.
            health.ReleaseImmortal();
            health.TakeDamage(Fighters.Hit(100_000));
        }
    }
}
