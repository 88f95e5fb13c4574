/*
 * Checks the short notes that explain a thing, a foe or a number when the player first meets it:
 * when they come, where they lie and whether they come again. The constructor sets up a room and a
 * running first adventure with a hero in it. Tests then cause something, by Take, by a foe put
 * into the room or by an event, and call Read, which both lets time pass and returns the different
 * texts seen meanwhile. An empty result therefore means that nothing was told in that time. Tests
 * about places compare areas on the canvas instead.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>New players once didn't know what gold was for.</summary>
public sealed class FirstNotesTests : IDisposable
{
    /// <summary>
    /// Compared letter for letter with what is shown, sprite tags and line break included.
    /// </summary>
    const string Key = "<sprite=icons/key> 열쇠\n잠긴 상자를 엽니다. 떠날 때 몇 개 챙겨 갑니다.",
        PickAxe = "<sprite=icons/pickaxe> 곡괭이\n금이 간 벽을 부숩니다. 떠날 때 몇 개 챙겨 갑니다.";

    readonly GameDriver _ground = GameDriver.Start("ground");
    readonly Text _words;
    readonly Player _hero;

    public FirstNotesTests()
    {
        _ground.Open<PopupCanvasManager>();
        _words = _ground.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        // Foes are registered with this room, and a fight lasts as long as one that counts towards
        // clearing it is alive.
        GameManager.Instance.CurrentRoom = new SceneObject("Room").Add<RoomController>();
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        SaveLoadDataManager save = _ground.Find<SaveLoadDataManager>();
        (save.Local.normalRunCount, save.ActiveRun.runInProgress) = (1, true);
        // In his first run, before the camp has opened anything.
        save.Server.deathTutorialStarted = true;
        _hero = _ground.Put<Player>("warrior", 0, 0);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void What_is_found_first_is_explained_once_the_fight_is_over()
    {
        Enemy foe = _ground.PutTarget(6, 6);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        // The second key must not add a note. While the foe lives nothing is told at all; after
        // its death the notes come one after the other, in the order of finding.
        Take("Key", "PickAxe", "Key");
        Assert.Empty(Read(seconds: 4));
        foe.HealthSystem.ForceKill();
        Assert.Equal([Key, PickAxe], Read(seconds: 19));
        Take("Key", "PickAxe");
        Assert.Empty(Read(seconds: 8));
    }

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    [InlineData(960, 960)]
    [InlineData(540, 960)]
    public void A_new_kind_of_foe_is_explained_where_nobody_fights(int width, int height)
    {
        _ground.Game.Screens.Window = new CanvasFit(width, height).Window;
        Enemy foe = _ground.PutTarget(6, 6);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        foe.BecomeElite(EliteVariantType.Warden);
        Assert.Equal(["<sprite=fx/elite-warden> 구울 · 수호자: 영역 밖에서 쏜 공격을 막습니다!"], Read(seconds: 9));
        Area note = _words.Object.Parent!.Need<Box>().AreaOnCanvas,
            goal = _ground.Find<ClearOfHero>().Object.Need<Box>().AreaOnCanvas;
        Assert.False(note.Touches(goal), $"{note} lies over {goal}.");
        // A second foe of the same kind and variant has nothing new to tell.
        _ground.PutTarget(4, 4).BecomeElite(EliteVariantType.Warden);
        Assert.Empty(Read(seconds: 9));
    }

    /// <summary>"An altar still waits here!" once lay over it.</summary>
    [Theory, InlineData(540, 960), InlineData(1280, 720)]
    public void A_message_leaves_the_note_readable_that_is_shown(int width, int height)
    {
        _ground.Game.Screens.Window = new CanvasFit(width, height).Window;
        Take("Key");
        _ground.StepUntil(() => _words.IsActive, 5);
        PopupCanvasManager.Instance.ShowSystemMessage("UI_Altar_Left");
        _ground.Run(0.3f);
        Area note = _words.Object.Parent!.Need<Box>().AreaOnCanvas,
            message = PopupCanvasManager.Instance.systemMessageUI.Object.Need<Box>().AreaOnCanvas;
        // The note must still be there, otherwise a message that simply drove it away would pass.
        Assert.True(_words.IsActive && !note.Touches(message), $"{message} lies over {note}.");
    }

    /// <summary>The key waits for the end of the fight.</summary>
    [Fact]
    public void A_foe_is_explained_while_other_notes_wait()
    {
        Enemy foe = _ground.PutTarget(6, 6);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        Take("Key");
        // The key was found first, but its note is held back by the fight, while the one about the
        // foe is useful only now and so passes it.
        foe.BecomeElite(EliteVariantType.Warden);
        Assert.Equal(["<sprite=fx/elite-warden> 구울 · 수호자: 영역 밖에서 쏜 공격을 막습니다!"], Read(seconds: 10));
        foe.HealthSystem.ForceKill();
        Assert.Equal([Key], Read(seconds: 9));
    }

    /// <summary>It was read in the next run, where there was no such foe.</summary>
    [Fact]
    public void What_is_told_of_a_foe_ends_with_his_room_and_comes_again_with_the_next()
    {
        const string Warden = "<sprite=fx/elite-warden> 구울 · 수호자: 영역 밖에서 쏜 공격을 막습니다!";
        Meet(6);
        Assert.Equal([Warden], Read(seconds: 2));
        // The note has been up for less than 2 seconds when the room changes. It must vanish with
        // the foe it speaks of and, not having been read, be told again at the next such foe.
        GameManager.Instance.CurrentRoom = new SceneObject("Next").Add<RoomController>();
        Assert.Empty(Read(seconds: 3));
        Meet(4);
        Assert.Equal([Warden], Read(seconds: 5));

        void Meet(int x)
        {
            Enemy foe = _ground.PutTarget(x, 6);
            GameManager.Instance.CurrentRoom!.RegisterSpawnedEnemy(foe, countTowardsClear: true);
            foe.BecomeElite(EliteVariantType.Warden);
        }
    }

    /// <summary>Many a newcomer read of a foe, and of the skull on the ground, only after he had been struck.</summary>
    [Theory]
    [InlineData("skeleton", "스켈레톤: 첫 공격에 무너졌다가 다시 일어납니다!")]
    [InlineData("tomb-stone", "묘비: 옆을 치고, 다음엔 대각선을 칩니다!")]
    [InlineData("poison-frog", "독개구리: 독을 던집니다. 비키세요!")]
    public void A_foe_is_explained_before_it_can_strike(string name, string about)
    {
        const string Skull = "<sprite=icons/skull> 이 표시는 아주 센 공격을 알립니다. 비키세요!";
        Enemy foe = _ground.Put<Enemy>(name, 1, 0);
        // A blow that takes half of his life is heavy enough to bring the note about the skull as
        // well.
        foe.AttributeSystem.SetBaseStat(StatType.Attack, _hero.MaxHp / 2);
        foe.AttributeSystem.ForceRecalculate();
        // Wakes the tombstone.
        foe.HealthSystem.TakeDamage(Fighters.Hit(1, _hero));
        _ground.Run(0.3f);
        Assert.Equal(about, _words.Value);
        // A newcomer doesn't know which of them has that name.
        Assert.Equal([about.Split(':')[0]], Names());
        _ground.Run(2);
        // More than 2 seconds after the first words, no strike is announced yet. The note about
        // the skull follows that of the foe, and by then the name is gone.
        Assert.Null(_ground.Game.Scenes.Find<DangerArea>());
        Assert.Equal([about, Skull], Read(seconds: 4));
        Assert.Empty(Names());
        // Shows that the foe does strike in the end; a foe that never attacks would meet the
        // checks above for nothing.
        _ground.StepUntil(() => _hero.CurrentHp < _hero.MaxHp, maxSeconds: 8);
    }

    /// <summary>Where he stands at the far wall, it lay over his name.</summary>
    [Fact]
    public void A_foes_name_outlasts_that_of_the_place()
    {
        TransitionCanvasManager covers = _ground.Open<TransitionCanvasManager>();
        covers.AnnounceStageLocation(StageType.Prison, "");
        _ground.Put<Enemy>("skeleton", 1, 0);
        _ground.Run(1);
        // Both are up at the same moment here. The name has to be there still, 2 seconds after
        // that of the place has gone.
        Assert.True(covers.IsStageAnnouncementVisible);
        _ground.StepUntil(() => !covers.IsStageAnnouncementVisible, maxSeconds: 4);
        _ground.Run(2);
        Assert.Equal(["스켈레톤"], Names());
    }

    /// <summary>He has paused since he couldn't read it.</summary>
    [Fact]
    public void A_foe_is_explained_in_the_language_that_the_player_has_just_chosen()
    {
        Enemy foe = _ground.PutTarget(6, 6);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        foe.BecomeElite(EliteVariantType.Warden);
        // One second is too short for the note to be read, so it is still due when the settings
        // open.
        Assert.Single(Read(seconds: 1));
        SettingsPopupUI settings = _ground.OpenPopup<SettingsPopupUI>();
        PreferredLanguage.Choose(LanguageType.English);
        settings.Close();
        // Read starts with an empty list, so Single also proves that no Korean text is left once
        // the settings have closed.
        Assert.StartsWith("<sprite=fx/elite-warden> Ghoul · Warden: ", Assert.Single(Read(seconds: 2)));
    }

    /// <summary>New players once didn't know what the blue bar at their life was.</summary>
    [Fact]
    public void A_shield_is_explained_when_he_gets_it()
    {
        EventManager.Instance.OnPlayerSpawned?.Invoke(_hero);
        _ground.Run(0.2f);
        _hero.HealthSystem.SetCurrentHealth(50, 20);
        Assert.Equal(["보호막: 체력보다 먼저 깎입니다"], Read(seconds: 9));
    }

    /// <summary>Below the life it would be taken for a spare life.</summary>
    [Fact]
    public void Life_that_was_bought_is_explained_in_the_first_room_with_it()
    {
        // The hero's own numbers are named first.
        StartRoom();
        // Lets the notes of the first room come and go, so that the later Read finds only the one
        // about the bought life.
        _ground.Run(16);
        BattlePanelController panel = _ground.Find<BattlePanelController>();
        // Switched on by hand, as a purchase would show it. It is off until then, so the search
        // has to include what is inactive.
        panel.hpGroup.Object.FindBelow("HP", alsoInactive: true)!.IsOn = true;
        StartRoom();
        Assert.Equal(["<sprite=icons/heart> 최대 체력 · 헤이즐에게 산 것, 이번 모험 동안"], Read(seconds: 10));
        StartRoom();
        Assert.Empty(Read(seconds: 4));

        static void StartRoom() => EventManager.Instance.OnRoomStart?.Invoke(new(default, RoomType.Combat, 0, 0, 1));
    }

    /// <summary>He was still fighting when the run ended in which he had it.</summary>
    [Fact]
    public void What_was_bought_for_one_run_is_not_explained_in_the_next()
    {
        SceneObject life = _ground.Find<BattlePanelController>().hpGroup.Object.FindBelow("HP", alsoInactive: true)!;
        life.IsOn = true;
        EventManager.Instance.OnRoomStart?.Invoke(new(default, RoomType.Combat, 0, 0, 1));
        // Taken away right after the room has started, while its note still waits behind others.
        // When its turn comes after they have passed, it must be dropped.
        life.IsOn = false;
        _ground.Run(16);
        Assert.Empty(Read(seconds: 4));
    }

    [Fact]
    public void Whoever_has_used_a_thing_needs_no_explanation()
    {
        ItemManager bag = ItemManager.Instance;
        Take("Key", "PickAxe");
        // Used before its note was up, so only the key is left to explain. The 19 seconds are
        // those in which both would have come.
        Assert.True(bag.UsePickaxe(1));
        Assert.Equal([Key], Read(seconds: 19));
    }

    /// <summary>The goal was to go to that altar.</summary>
    [Theory]
    [InlineData(960, 960)]
    [InlineData(540, 960)]
    public void Words_hide_no_altar_that_waits(int width, int height)
    {
        _ground.Game.Screens.Window = new CanvasFit(width, height).Window;
        Take("Key");
        Read(seconds: 3);
        Area usual = Note.AreaOnCanvas;
        Enemy altar = _ground.PutTarget(6, 6);
        // Puts the altar exactly behind the middle of the note, by turning that point of the
        // canvas back into a place in the world. The note, already up, has to move away within a
        // tenth of a second.
        altar.Object.Position = _ground.Game.Drawing.Camera!.ToWorld(usual.Middle); // Not null: it is open.
        _hero.exitDirectionGuide.ShowBlessing(altar.Object);
        _ground.Run(0.1f);
        Assert.True(Note.IsActive);
        Assert.False(Note.AreaOnCanvas.Touches(usual), $"{Note.AreaOnCanvas} still lies at {usual}.");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Words_about_a_fight_come_where_no_foe_stands_if_there_is_such_a_place(bool isAboveToo)
    {
        _ground.Game.Screens.Window = new CanvasFit(540, 960).Window;
        // The first note is there only to learn the usual place while no foe is near. It must have
        // gone before the foes are placed and the second one comes.
        Game.Own<FirstNotes>().TellInFight("trap.bomb");
        Read(seconds: 3);
        Area usual = Note.AreaOnCanvas;
        Read(seconds: 9);
        PutAt(usual.Middle, 6);
        if (isAboveToo)
            PutAt(new(usual.Middle.X, 1500), 5);
        Game.Own<FirstNotes>().TellInFight("trap.slime");
        Read(seconds: 1);
        Assert.True(Note.IsActive);
        // With one foe at the usual place the note goes elsewhere. With another at the height of
        // 1500 that way is barred too, and it stays where it usually lies.
        Assert.Equal(isAboveToo, Note.AreaOnCanvas.Touches(usual));

        void PutAt(Vector2 place, int column)
        {
            Enemy foe = _ground.PutTarget(column, 6);
            GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
            foe.Object.Position = _ground.Game.Drawing.Camera!.ToWorld(place); // Not null: it is open.
        }
    }

    [Fact]
    public void Words_come_again_only_if_another_screen_came_before_they_were_read()
    {
        Take("Key");
        Assert.Equal([Key], Read(seconds: 3));
        // Whatever else is told only once waits for it.
        Assert.False(FirstNotes.IsNothingRead);
        // Three seconds were too few to count as read, so the note returns after the transition.
        // With six more it has been read, and the second transition brings nothing back.
        GameManager.Instance.onTransition = true;
        Assert.Empty(Read(seconds: 2));
        GameManager.Instance.onTransition = false;
        Assert.Equal([Key], Read(seconds: 6));
        GameManager.Instance.onTransition = true;
        Assert.Empty(Read(seconds: 2));
        GameManager.Instance.onTransition = false;
        Assert.Empty(Read(seconds: 4));
    }

    [Fact]
    public void Words_lie_beside_the_thumb_and_stay_there()
    {
        _ground.Game.Screens.Window = new CanvasFit(540, 960).Window;
        _ground.Touch(1, new(540, 1000));
        _ground.Run(0.2f);
        Take("Key");
        _ground.Run(3);
        Box note = _words.Object.Parent!.Need<Box>(),
            pad = _ground.Find<PadOnDemand>().keys;
        // Taken while the thumb's pad is up. A key then hides the pad, and the note must not slide
        // back into the space set free, as the eye would lose it.
        Area free = note.AreaOnCanvas;
        Assert.True(note.IsActive && pad.IsActive);
        Assert.False(free.Touches(pad.AreaOnCanvas));
        // Written in full because Key alone means the text of the note in this class.
        _ground.Press(Engine.Key.W);
        _ground.Run(0.2f);
        Assert.Equal((false, free), (pad.IsActive, note.AreaOnCanvas));
    }

    Box Note => _words.Object.Parent!.Need<Box>(); // Its text lies in it.

    void Take(params IReadOnlyList<string> found)
    {
        // Picks up without an item lying in the room, so the foes and the place of the hero play
        // no part in it.
        foreach (string item in found)
            _ground.Content.Get<Item>(item).OnPickup(_hero, 1, 1, "");
    }

    /// <summary>What stands over those in the room.</summary>
    IEnumerable<string> Names() =>
        _ground.FindAll<InGameMessageView>().Where(static said => said.IsActive).Select(static said => said.Value);

    /// <summary>
    /// Looks four times a second and adds a text only if it differs from the last one added. Key, a
    /// gap, Key again gives one entry, so a return is seen only by a new call. Key, PickAxe, Key
    /// would give three. Tests also call it just to let time pass.
    /// </summary>
    List<string> Read(int seconds)
    {
        var read = new List<string>();
        for (int i = 0; i < seconds * 4; i++)
        {
            _ground.Run(0.25f);
            if (_words.IsActive && read.LastOrDefault() != _words.Value)
                read.Add(_words.Value);
        }
        return read;
    }
}
