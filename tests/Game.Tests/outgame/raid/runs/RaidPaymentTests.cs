/*
 * Plays raid fights against the driver's server and compares keys and coins afterwards. Most tests
 * go from the wall through the choice of a hero and the deployment to the boss with the helpers of
 * RaidGame, then disturb something: the line, the clock, the program or the order of clicks.
 * Payment can arrive long after the fight, even after a restart, so the tests step the game until
 * the coins are there instead of reading them at once. xUnit makes a new instance for each test,
 * so no keys or coins carry over.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>What fights at the border cost and pay, whatever happens to the line, the clock or the program.</summary>
public sealed class RaidPaymentTests : IDisposable
{
    readonly RaidGame _raid = new();

    static BorderBlockadeService Raid => RaidGame.Raid;

    public void Dispose() => _raid.Dispose();

    [Fact]
    public void Whoever_falls_is_paid_for_the_damage_he_has_done_once_the_line_is_back()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        _raid.Deploy(wall).Cancel();
        EnemyBoss boss = _raid.Meet();
        int health = boss.HealthSystem.MaxHp;
        RaidGame.Hurt(boss, health / 2);
        _raid.Game.LetTimePass(60);
        _raid.Driver.Server.IsCut = true;
        ModeGame.Run.ActivePlayer.ForceKill();
        // What is left is subtracted rather than halved because the division rounds down: of 101
        // health, 50 is dealt and 51 remains, and the result starts with that remainder.
        Assert.StartsWith(ResultNumbers.Grouped(health - health / 2), _raid.Confirm());
        Assert.Equal(0, RaidGame.Coins);
        _raid.Game.Restart();
        // Half of the boss's health pays half of the coins for a victory, and the key stays spent.
        _raid.Driver.StepUntil(() => RaidGame.Coins == _raid.CoinsForVictory / 2, 60);
        Assert.Equal(RaidGame.FirstKeys - 1, _raid.Keys);
    }

    [Fact]
    public void Whoever_closes_the_game_in_his_fight_is_paid_for_the_damage_he_has_done()
    {
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        int health = boss.HealthSystem.MaxHp;
        RaidGame.Hurt(boss, health / 2);
        _raid.Game.LetTimePass(60);
        // The game leaves in the regular way here, so it has a chance to act on quitting. The test
        // of the power cut restarts without this step.
        _raid.Driver.Ask(_ => _raid.Driver.Game.Application.Quit());
        _raid.Game.Restart();
        _raid.Driver.StepUntil(() => RaidGame.Coins == _raid.CoinsForVictory / 2, 60);
        // The season is asked for anew, since the claimable bonus depends on the run that was just
        // paid and an older answer wouldn't show it.
        _raid.Driver.Ask(ct => Raid.GetActiveEventsAsync(forceRefresh: true, ct));
        Assert.Equal(
            (RaidGame.FirstKeys - 1, health / 2, true),
            (
                _raid.Keys,
                ModeGame.Save.Raids.BestOf(RaidGame.Season.eventId),
                RaidGame.Season.participationBonusClaimable
            )
        );
    }

    /// <summary>The server believes in no fight that was longer than the time since it began.</summary>
    [Fact]
    public void A_clock_that_is_set_back_in_the_fight_loses_no_victory()
    {
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        _raid.Driver.Run(20);
        // The clock moves on by 5 seconds for a fight that was played for 20, as if it had been
        // set back by 15. The victory is too long to be believed at first. With the 30 seconds
        // below, 35 have passed, which covers the 20, and it is paid in full.
        _raid.Game.LetTimePass(20 - 15);
        RaidGame.Kill(boss);
        _raid.Confirm();
        _raid.Game.LetTimePass(30);
        _raid.Driver.StepUntil(() => RaidGame.Coins == _raid.CoinsForVictory, 60);
    }

    [Fact]
    public void A_power_cut_in_the_fight_loses_neither_the_damage_nor_the_key()
    {
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        int health = boss.HealthSystem.MaxHp;
        RaidGame.Hurt(boss, health / 2);
        // No quitting follows, so the damage has to be noted while the fight still runs. These
        // three seconds give the game time for that.
        _raid.Driver.Run(3);
        _raid.Game.LetTimePass(60);
        _raid.Game.Restart();
        _raid.Driver.StepUntil(() => RaidGame.Coins == _raid.CoinsForVictory / 2, 60);
        _raid.Driver.Ask(ct => Raid.GetActiveEventsAsync(forceRefresh: true, ct));
        Assert.Equal((RaidGame.FirstKeys - 1, true), (_raid.Keys, RaidGame.Season.participationBonusClaimable));
        // Told once, it isn't told again.
        _raid.Game.Restart();
        // Five seconds give a second report the time to go out. It would show as more coins or as
        // an error in the log.
        _raid.Driver.Run(5);
        Assert.Equal((_raid.CoinsForVictory / 2, 0), (RaidGame.Coins, _raid.Driver.Log.Errors.Count));
    }

    /// <summary>The power fails before the disk forgets what the fight was worth so far.</summary>
    [Fact]
    public void A_fight_that_was_won_is_not_told_as_cut_off_again_and_again()
    {
        string noteKey = "border_blockade.unfinished_fight.v1." + AuthRuntimeContext.Uid;
        EnemyBoss boss = _raid.MeetWithTwoHeroes();
        RaidGame.Hurt(boss, boss.HealthSystem.MaxHp / 2);
        _raid.Driver.Run(3);
        // The note from the middle of the fight is kept and put back after the victory. That
        // leaves the store as a power cut would between handing in the result and deleting the
        // note.
        string note = Game.Of<KeyValueStore>().GetText(noteKey);
        _raid.Game.LetTimePass(60);
        RaidGame.Kill(boss);
        _raid.Confirm();
        Game.Of<KeyValueStore>().SetText(noteKey, note);
        _raid.Game.Restart();
        // Coins alone would prove too little, as they could be right while a second report still
        // waits. Only when the note is gone and no run is queued for this player can nothing more
        // be added.
        _raid.Driver.StepUntil(
            () =>
                !Game.Of<KeyValueStore>().Has(noteKey)
                && !DurableOutboundQueue
                    .SnapshotForUid(AuthRuntimeContext.Uid)
                    .Any(static item => item.type == QueueItemType.BorderBlockadeSubmitRun),
            60
        );
        Assert.Equal(_raid.CoinsForVictory, RaidGame.Coins);
    }

    /// <summary>The button that pays lies where the one was that leads there.</summary>
    [Fact]
    public void A_double_click_on_the_way_in_costs_no_key()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        // The place is measured once, before the first tap. Later taps then hit whatever lies
        // there by that time, while a click on the button itself would follow the button.
        System.Numerics.Vector2 place = _raid.Driver.PlaceOf(wall.enter);
        for (int click = 0; click < 4; click++)
        {
            _raid.Driver.Tap(place);
            _raid.Driver.Run(0.2f);
        }
        _raid.Driver.Run(2);
        Assert.Equal((RaidGame.FirstKeys, true, null), (_raid.Keys, wall.mainPage.Object.IsOn, Raid.PendingRun));
        // Whoever plays by keys isn't led back by the one that has brought him here.
        _raid.Driver.Press(Key.Enter);
        _raid.Game.WaitForRun();
    }

    /// <summary>Else the one that is paid last would be refused in the midst of the other.</summary>
    [Fact]
    public void Nobody_enters_another_mode_while_his_fight_is_being_paid()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        wall.enter.Press();
        _raid.Driver.Run(0.5f);
        // The delay is set only after the page has opened. Half a second later the answer is still
        // on its way, so the other mode is looked at while the payment is open, and closing the
        // wall must not lift the lock.
        _raid.Driver.Server.DelaySeconds = 5;
        _raid.Driver.Click(wall.loadout.deploy);
        wall.popup.Close();
        DoubleEntryConfirmPopupUI ghoul = Popups.Get<DoubleEntryConfirmPopupUI>();
        ghoul.Open(GameModeType.GoldenGhoul);
        _raid.Driver.Run(0.5f);
        Assert.Equal((true, false), (ghoul.IsOpen, ghoul.confirmButton.isPressable));
    }

    [Fact]
    public void A_fight_whose_answer_was_lost_is_paid_once()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        wall.enter.Press();
        // Only the call that begins a run is troubled, and only one answer is lost. The server has
        // taken the key by then, but the game hears nothing of it.
        _raid.Driver.Server.Troubled = ["gameBorderBlockadeBeginRun"];
        _raid.Driver.Server.LostAnswers = 1;
        _raid.Driver.Run(0.5f);
        _raid.Driver.Click(wall.loadout.deploy);
        _raid.Driver.Click(wall.loadout.deploy);
        _raid.Driver.StepUntil(() => wall.loadout.deploy.isPressable, 60);
        Assert.Equal(Game.Of<Texts>().Get(Refusals.Unanswered), _raid.Driver.Message);
        // One key is gone although the player still stands in the camp without a pending run, and
        // two clicks have not cost two.
        Assert.Equal(
            (RaidGame.FirstKeys - 1, GameManager.GameState.Camp, null),
            (_raid.Keys, ModeGame.Run.CurrentState, Raid.PendingRun)
        );
        // The fight that was paid can still get another party.
        _raid.Choose(wall, 1, PlayerType.Mage);
        // The number of keys stays the same with two heroes instead of one, so the attempt already
        // paid for is used again.
        _raid.Deploy(wall).Cancel();
        Assert.Equal((RaidGame.FirstKeys - 1, 2), (_raid.Keys, BorderBlockadePartyRuntime.CurrentParty.Count));
    }

    [Fact]
    public void Whoever_has_spent_his_keys_on_another_device_is_offered_none_any_more()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        _raid.Driver.Click(wall.enter);
        // These calls go straight to the backend client, past the game's own service, as another
        // device would. Each fight has its own attemptId and idempotencyKey, such as "elsewhere 0"
        // and "elsewhere 1", so that none passes for a repetition of another and each costs a key.
        for (int fight = 0; fight < RaidGame.FirstKeys; fight++)
            _raid.Driver.Ask(ct =>
                BackendClients.BorderBlockade.BeginRunAsync(
                    new()
                    {
                        eventId = RaidGame.Season.eventId,
                        difficulty = $"{BorderBlockadeDifficulty.Easy}",
                        attemptId = $"elsewhere {fight}",
                        idempotencyKey = $"elsewhere {fight}",
                        party = [(int)PlayerType.Warrior],
                    },
                    ct
                )
            );
        _raid.Driver.Run(0.5f);
        _raid.Driver.Click(wall.loadout.deploy);
        _raid.Driver.Run(1);
        Assert.Equal(
            ($"0/{RaidGame.FirstKeys}", false, Game.Of<Texts>().Get(Price.ShortageOf(ItemIDType.DimensionKey))),
            (wall.keyText.Value, wall.loadout.deploy.isPressable, wall.loadout.deployText.Value)
        );
    }

    /// <summary>
    /// The first deployment costs a key and the one after the restart doesn't, because the boss
    /// wasn't met in between. After Meet the fight counts as used, so the next deployment costs the
    /// second key.
    /// </summary>
    [Fact]
    public void A_key_is_lost_only_once_the_boss_was_met()
    {
        BorderBlockadePopupController wall = _raid.Open();
        _raid.Choose(wall, 0, PlayerType.Warrior);
        _raid.Deploy(wall).Cancel();
        RestartAndDeploy();
        Assert.Equal(RaidGame.FirstKeys - 1, _raid.Keys);
        _raid.Meet();
        RestartAndDeploy();
        Assert.Equal(RaidGame.FirstKeys - 2, _raid.Keys);

        // No hero is chosen here: the party put together before the first restart has to come back
        // from the store, or there would be nobody to deploy.
        void RestartAndDeploy()
        {
            _raid.Game.Restart();
            _raid.Driver.Ask(ct => Raid.GetActiveEventsAsync(forceRefresh: true, ct));
            _raid.Deploy(_raid.Open()).Cancel();
        }
    }
}
