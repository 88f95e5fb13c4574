/*
 * Tries heroes in the practice fight and checks that it begins, ends and leaves the game as it
 * should. Enter and Leave send the request and step the driver until the change is complete; tests
 * about the change itself send requests directly. In between they press keys, deal damage or alter
 * the save. Text turns the save into a string, so that its state before, during and after can be
 * compared, and Reached reads the marked cells from the scene.
 */
using Audio.BGM;
using Engine;
using Xunit;

public sealed class CharacterPracticeTests : IDisposable
{
    /// <summary>
    /// Created before the constructor body runs, and anew for each test; the constructor then signs
    /// in first and waits until play has begun.
    /// </summary>
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public CharacterPracticeTests()
    {
        _driver.SignIn();
        _driver.WaitForPlay();
    }

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_fight_begins_with_the_first_skill_and_not_while_he_only_looks_how_far_it_reaches()
    {
        Enter(PlayerType.Mage);
        Player hero = Play.ActivePlayer;
        Assert.Equal((PlayerType.Mage, GameManager.GameState.InRun), (hero.playerType, Play.CurrentState));
        Assert.Equal(GameManager.RoomPhase.Entry, Play.CurrentRoomPhase);
        // The key stays down, which marks the reach without casting. The marks are compared as
        // columns to the left of the hero: with him at x 10, a mark at x 6 counts as 4.
        _driver.KeyDown(Key.A);
        _driver.Run(0.5f);
        // With all his power he throws two more fireballs, which begin beside him.
        Assert.Equal([4, 3, 2, 1, 0], Reached().Select(cell => hero.ThisGrid.x - cell).Distinct().OrderDescending());
        _driver.KeyUp(Key.A);
        _driver.Run(1);
        // Letting go after this short hold removes the marks and casts nothing, so the phase is
        // still Entry.
        Assert.Empty(Reached());
        Assert.Equal(GameManager.RoomPhase.Entry, Play.CurrentRoomPhase);
        // Letting the key go later casts the skill.
        _driver.Press(Key.A, 1);
        _driver.Run(0.1f);
        Assert.Equal(GameManager.RoomPhase.Active, Play.CurrentRoomPhase);
    }

    /// <summary>Nobody counts its foes, but it is no room through which a click leads him.</summary>
    [Fact]
    public void Nor_does_he_go_there_by_himself_who_looks_by_the_mouse_how_far_his_skill_reaches()
    {
        Enter(PlayerType.Mage);
        Grid from = Play.ActivePlayer.ThisGrid;
        // Holds the mouse for 0.6 on the cell three columns to his left. The camera turns the cell
        // into a point on the canvas, since a tap is given in canvas units.
        _driver.Tap(_driver.Game.Drawing.Camera.ToCanvas(new(from.x - 3, from.y)), 0.6f, InputEvent.Mouse);
        // Had the tap sent him walking, he would have left his cell by now.
        _driver.Run(1);
        Assert.Equal((from, GameManager.RoomPhase.Entry), (Play.ActivePlayer.ThisGrid, Play.CurrentRoomPhase));
    }

    [Fact]
    public void Neither_foes_nor_a_hero_who_is_yet_to_be_won_can_fall()
    {
        Enter(PlayerType.Mage);
        // The skill starts the fight; the foes are gathered after it and copied into an array, so
        // the loop does not depend on the room's own list.
        _driver.Press(Key.A, 1);
        _driver.Run(0.1f);
        Player hero = Play.ActivePlayer;
        Enemy[] foes = [.. Play.CurrentRoom.SpawnedEnemies];
        Assert.Equal(6, foes.Count(static foe => foe.enemyType == EnemyType.Ghoul));
        EnemyBoss boss = Assert.Single(foes.OfType<EnemyBoss>());
        foreach (Enemy foe in foes)
        {
            // The blow is more than twice what the foe has, yet he must live and show 9,999,999
            // afterwards.
            foe.HealthSystem.TakeDamage(Fighters.Hit(20_000_000));
            Assert.Equal((false, 9_999_999), (foe.IsDie, foe.CurrentHp));
        }
        // Whoever meets a boss is safe at first, and so is whoever was just hit.
        _driver.Run(2.6f);
        // Far more than he can bear, but one point is left to him and the game does not stop as it
        // would for a fall.
        hero.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        Assert.Equal((1, false), (hero.CurrentHp, Play.onGameStop));
        // A long fight, in which a boss who grows enraged with time would have done so.
        _driver.Run(130);
        Assert.False(boss.IsEnraged);
    }

    [Fact]
    public void It_leaves_no_trace_in_the_save_also_when_the_game_is_killed()
    {
        // The practice is entered as the Mage, so the hero outside must be another one for the
        // comparison to mean anything.
        Play.TryChangePlayer(PlayerType.Warrior, -1);
        string hero = $"{Play.currentPlayerType} {Play.CurrentRoom.roomData.roomType}";
        string board = string.Join(" ", Save.Runtime.cursedSlots3x3);
        // Saved at once, so that no checkpoint is still pending when the text to compare with is
        // taken.
        Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
        string before = Text();
        Enter(PlayerType.Mage);
        _driver.Press(Key.W);
        _driver.Run(5);
        // The stamp changes this field itself. It is put back, or the texts would differ by the
        // owner and not by a trace of the practice.
        string owner = Save.Local.lastKnownFirebaseUid;
        Save.StampLocalOwnerUid("somebody", writeToDisk: true); // Writes even where nothing may be saved.
        Save.Local.lastKnownFirebaseUid = owner;
        Assert.Equal(before, Text());
        Leave();
        Assert.Equal(before, Text());
        // The text alone does not show that play is restored: the hero, his room and the board
        // must be back, and saving must be allowed again.
        Assert.Equal(
            (hero, board, true),
            (
                $"{Play.ActivePlayer.playerType} {Play.CurrentRoom.roomData.roomType}",
                string.Join(" ", Save.Runtime.cursedSlots3x3),
                Save.CanSave
            )
        );
    }

    [Fact]
    public void Who_came_from_the_karma_shop_is_back_there_with_its_music_and_is_led_on()
    {
        // He is a newcomer, who is shown the way.
        _driver.Game.Add(new FirstLessons.School());
        Save.Server.campTutorialDone = Save.Server.deathTutorialDone = Save.Server.campWakeUpTutorialDone = true;
        // Brings him to the karma shop, the room to which the practice has to return him.
        Play.Waking.Come(hasFallen: false);
        _driver.Run(2);
        Enter(PlayerType.Mage);
        Leave();
        Assert.Equal((RoomType.KarmaShop, BgmState.HazelRoom), (Play.CurrentRoom.roomData.roomType, Bgm.CurrentState));
        // The pointer must aim at the portal again and the quest text must be the one for leaving,
        // as both guide him out.
        Assert.Equal(
            (_driver.Find<KarmaShopPortal>().Object, "Quest_KarmaEnd_Title"),
            (
                Play.ActivePlayer.exitDirectionGuide.elevatorPointer.Target,
                PopupCanvasManager.Instance.tutorialMilestoneUI.GetCurrentStageClearQuestKey()
            )
        );
        _driver.StepUntil(
            () =>
            {
                // W is pressed just while play is running. The room may be null during the change
                // to the lobby, hence the null check below.
                if (!Play.InGamePlayPauseCheck())
                    _driver.Press(Key.W);
                return Play.CurrentRoom?.roomData.roomType == RoomType.Lobby;
            },
            15
        );
    }

    /// <summary>In the camp, they would stand on the cells of Hazel's room, and nobody could take them away.</summary>
    [Fact]
    public void The_stars_that_its_golem_still_throws_as_he_leaves_come_down_nowhere()
    {
        Enter(PlayerType.Warrior);
        Enemy golem = _driver.Find<EnemyAstraGolem>();
        golem.AttackSystem.GenerateAttack(_driver.Content.Get<AttackData>("golem-marks"), golem);
        // Leaves once the attack is under way; if he left before, there would be no stars to come
        // down.
        _driver.StepUntil(() => _driver.FindAll<ModuleExecutor>().Count > 0, 3);
        Leave();
        // Gives stars that were still to be thrown the time to land.
        _driver.Run(1);
        Assert.Empty(_driver.FindAll<AstraGolemAttackMarker>());
    }

    /// <summary>He wants to know whether that hero is worth his fragments.</summary>
    [Fact]
    public void Who_comes_back_to_the_heroes_sees_the_one_whom_he_has_tried_in_the_same_look()
    {
        PopupCanvasManager.Instance.OpenCharacterSelectPopup();
        _driver.Run(0.8f);
        CharacterSelectUIController heroes = _driver.Find<CharacterSelectUIController>();
        heroes.Select(PlayerType.Karon);
        heroes.selection.Look(1);
        _driver.Run(0.3f);
        _driver.Click(heroes.experienceButton);
        // Enter is not used, because the button itself must send the request, with the hero and
        // look chosen above.
        _driver.StepUntil(() => Play.IsCharacterPracticeActive && !Play.onTransition, 5);
        Play.RequestExitCharacterPractice();
        // Leave would wait for play to go on, but this way back ends in the open popup.
        _driver.StepUntil(() => UIManager.Instance.CurrentOpenPopup is CharacterSelectPopupUI, 5);
        _driver.Run(0.5f);
        Assert.Equal((PlayerType.Karon, 1), (heroes.selection.Type, heroes.selection.Skin));
        // Trying Karon must not make him the active hero.
        Assert.Equal(PlayerType.Warrior, Play.ActivePlayer.playerType);
    }

    /// <summary>The server hears late of a boss whom he has beaten.</summary>
    [Fact]
    public void A_blessing_that_is_won_meanwhile_waits_in_the_camp_and_is_told_once()
    {
        int won = DataManager.Instance.ItemDB.All.First(static item => item is Bless { IsBossBlessing: true }).itemID;
        Enter(PlayerType.Mage);
        // Added during the practice, which then runs on for a while, so that it could be told or
        // lost there if it were not held back.
        Save.CampPriorities.Add([won]);
        _driver.Run(4);
        Leave();
        // Still waiting in the camp, yet no longer among the untold: it was announced, and will
        // not be a second time.
        Assert.Equal([won], Save.CampPriorities.Waiting);
        Assert.Empty(Save.CampPriorities.Untold);
    }

    /// <summary>Coins of events belong to the account, though they lie among the things of a run.</summary>
    [Fact]
    public void Coins_that_come_meanwhile_are_still_his_when_he_is_back()
    {
        const ItemIDType Coins = ItemIDType.HalloweenEventCurrency;
        // Or the server would correct the number.
        _driver.Server.IsCut = true;
        Enter(PlayerType.Mage);
        // Added to the things of the practice, which are dropped on leaving; the count afterwards
        // shows that these coins were carried over.
        ItemManager.Instance.AddItem(Coins, 3);
        Leave();
        Assert.Equal(3, ItemManager.Instance.GetItemCount(Coins));
    }

    [Fact]
    public void Two_presses_begin_it_once_and_nothing_begins_it_in_a_run()
    {
        // Sent without waiting, so the request inside Enter comes while this one is under way. The
        // Mage proves that the first won.
        Play.RequestEnterCharacterPractice(PlayerType.Mage, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
        Enter(PlayerType.Warrior);
        Assert.Equal(PlayerType.Mage, Play.ActivePlayer.playerType);
        // The exit is doubled in the same way, as Leave requests it once more.
        Play.RequestExitCharacterPractice();
        Leave();
        Play.SetState(GameManager.GameState.InRun);
        Play.RequestEnterCharacterPractice(PlayerType.Mage, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
        // An accepted request starts the transition at once, so its absence right after the call
        // shows the refusal.
        Assert.False(Play.onTransition);
    }

    [Fact]
    public void The_first_blow_comes_within_three_seconds()
    {
        bool hasStruck = false;
        // The event is static, so the handler is removed below; otherwise it would outlive this
        // test.
        HealthSystem.OnAnyDamageApplied += Strike;
        // Taken before the request, so that entering the practice counts towards the three
        // seconds.
        double start = _driver.Game.Clock.RealTime;
        Play.RequestEnterCharacterPractice(PlayerType.Warrior, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
        // Each press also moves the clock on. The limit of 10 ends the loop if no blow lands, and
        // the range check then fails.
        while (!hasStruck && _driver.Game.Clock.RealTime < start + 10)
            _driver.Press(Key.W);
        double took = _driver.Game.Clock.RealTime - start;
        HealthSystem.OnAnyDamageApplied -= Strike;
        Assert.InRange(took, 0, 3);

        // Blows against the hero do not count, and once a foe was struck, later blows cannot reset
        // the flag.
        void Strike(HealthSystem struck, DamageInfo hit) => hasStruck |= struck.Faction == Faction.Enemy;
    }

    static string Text() => Game.Own<SaveText>().Write(Save.CreateGameDataSnapshot());

    /// <summary>The columns that are marked as within reach of the skill.</summary>
    IEnumerable<int> Reached() =>
        _driver
            .FindAll<Sprite>()
            .Where(static mark => mark.Object.Name == "ReachCell")
            .Select(static mark => (int)MathF.Round(mark.Object.Position.X));

    void Enter(PlayerType hero)
    {
        Play.RequestEnterCharacterPractice(hero, CharacterPracticeReturnTarget.CharacterInfo, null, -1);
        // Practice counts as active before the change is over, so both are awaited; keys pressed
        // earlier could be lost.
        _driver.StepUntil(() => Play.IsCharacterPracticeActive && !Play.onTransition, 5);
    }

    void Leave()
    {
        Play.RequestExitCharacterPractice();
        // Waits also for the pause to end, so that the caller can act in the camp straight away.
        _driver.StepUntil(() => !Play.IsCharacterPracticeActive && !Play.InGamePlayPauseCheck(), 5);
    }
}
