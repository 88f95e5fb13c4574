/*
 * Plays rooms with blessing altars from the draw of an offer to the blessing on the hero's board.
 * A typical test sets up the save, places an altar, calls Enter, which draws and records the
 * offer, and runs two seconds until the altar can be used. Then it presses W to touch the altar
 * and calls Lay to finish. Results are read from the room's record, the hero's blessings and the
 * altar's flags. As chance picks the blessing, tests compare with the recorded offer or narrow the
 * pool first. Camp tests set the stage and floor before the altar is placed.
 */
using Engine;
using Xunit;

public sealed class BlessingAltarTests
{
    [Fact]
    public void An_altar_sleeps_until_the_last_foe_has_fallen()
    {
        using var room = new RunRoom(type: RoomType.CombatNoSecret);
        Enemy foe = room.Driver.Put<Enemy>("skeleton", 8, 8);
        // The foe is counted before the hero enters, so the room starts as not yet cleared and the
        // altar has something to wait for.
        room.Room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        BlessingAltarController altar = Put(room);
        room.Enter();
        room.Driver.Run(2);
        // The guide already points at the sleeping altar, so being a target and being usable are
        // two separate states.
        Assert.Equal((true, false), (altar.HasDirectionGuideTarget, altar.IsInteractable));
        room.Driver.Press(Key.W);
        Assert.Equal(
            ("적부터 물리치세요!", "UI_Error"),
            (room.Driver.Find<InGameMessageView>().Value, room.Driver.NewestSound)
        );
        foe.HealthSystem.ForceKill();
        // The altar wakes between 1.4 and 1.6 seconds after the kill. The two checks fix that
        // delay from both sides.
        room.Driver.Run(1.4f);
        Assert.False(altar.IsInteractable);
        room.Driver.Run(0.2f);
        Assert.True(altar.IsInteractable);
    }

    [Fact]
    public void An_altar_gives_the_offered_blessing_to_the_hero_who_lays_it()
    {
        using var room = new RunRoom(type: RoomType.CombatNoSecret);
        room.Driver.Open<FixedCanvasManager>().panels.campPanelRoot.Object.IsOn = false;
        Put(room);
        room.Enter();
        room.Driver.Run(2);
        // The offer is fetched before the blessing is laid and its resolved flag is read from the
        // same object afterwards, so the record must be changed in place and not replaced.
        AltarBlessOfferSave offer = Assert.Single(room.Record.altarBlessOffers);
        room.Driver.Press(Key.W);
        room.Lay(4);
        BlessInstance won = Assert.Single(room.Hero.currentPlayerBlesses.MyArtifacts.Values);
        Assert.Equal(
            (offer.blessing?.instanceId, offer.blessing?.itemId, true),
            (won.InstanceID, won.BaseData.itemID, offer.resolved)
        );
        // One more blessing can be met from now on. What the first one does is told before that.
        BlessingUnlockBannerUI news = PopupCanvasManager.Instance.banners.blessingUnlockBanner;
        room.Driver.StepUntil(() => news.IsActive, 10);
        Assert.Contains("이제 캠프의 석상이", news.unlockInfoText.Value, StringComparison.Ordinal);
        // Cards that come just then hide it.
        PopupUI cards = Popups.Open<SettingsPopupUI>();
        // The banner gives way within a second and returns within three once the cards are closed,
        // so an interruption postpones the news and doesn't swallow it.
        room.Driver.StepUntil(() => !news.IsActive, 1);
        cards.Close();
        room.Driver.StepUntil(() => news.IsActive, 3);
    }

    [Fact]
    public void An_altar_that_has_given_its_blessing_says_so()
    {
        using var room = new RunRoom(type: RoomType.CombatNoSecret);
        BlessingAltarController altar = Put(room);
        room.Enter();
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        room.Lay(4);
        room.Driver.Run(2);
        Assert.Equal(
            (false, true, false),
            (altar.HasDirectionGuideTarget, altar.HasConsumedBlessing, altar.IsInteractable)
        );
        // A spent altar can still be touched. It answers with a sound and a message tied to this
        // altar, and the hero gets nothing more.
        room.Driver.Press(Key.W);
        Assert.Equal("World_Wall_Hit", room.Driver.NewestSound);
        Assert.True(room.Driver.Find<InGameMessageView>().Says(Game.Of<Texts>().Get("UI_Altar_Spent"), altar.Object));
    }

    /// <summary>A new player lays his first blessing before he has read what it does.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_first_blessing_is_told_again_while_play_goes_on(bool isFirst)
    {
        using var room = new RunRoom();
        Put(room);
        room.Enter();
        // This runs after Enter, so the list is read later than that. The id added belongs to the
        // key and not to the offered blessing: knowing any item at all is enough to count as no
        // longer new.
        if (!isFirst)
            room.Save.Server.discoveredBlessingItemIds.Add((int)ItemIDType.Key);
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        room.Lay(4);
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        room.Driver.Run(2);
        // The second value says that play is not paused, even while the words are on the screen.
        Assert.Equal((isFirst, false), (words.IsVisible, GameManager.Instance.InGamePlayPauseCheck()));
        // Nothing is pressed here, so the words must go away by themselves within these four
        // seconds.
        room.Driver.Run(4);
        Assert.False(words.IsVisible);
    }

    [Fact]
    public void The_camera_comes_nearer_and_goes_back_at_once_when_the_altar_is_gone()
    {
        using var room = new RunRoom();
        BlessingAltarController altar = Put(room);
        room.Enter();
        Camera lens = CameraController.Instance.Object.Need<Camera>();
        // The usual height is read before any time has passed in the room, while the altar has not
        // yet drawn the camera in.
        float usual = lens.heightInCells;
        room.Driver.Run(2);
        Assert.True(lens.heightInCells < usual);
        altar.Object.IsOn = false;
        // No step runs between switching the altar off and this check, so the height must be
        // restored in the same call and exactly, not eased back.
        Assert.Equal(usual, lens.heightInCells);
    }

    /// <summary>A hero who comes running touches the altar before its blessing has risen.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_early_touch_counts_for_those_who_wait(bool goesAway)
    {
        using var room = new RunRoom();
        BlessingAltarController altar = Put(room);
        room.Enter();
        // At 0.3 seconds the blessing has not risen yet, so this touch comes too early and can
        // only be remembered.
        room.Driver.Run(0.3f);
        room.Driver.Press(Key.W);
        room.Driver.Run(0.5f);
        // At about 0.8 seconds the touch has brought nothing yet, and the hero isn't told to touch
        // again, because his first touch is still waiting to be honoured.
        Assert.Equal((false, false), (altar.IsInteractable, altar.HasConsumedBlessing));
        Assert.False(AsksAgain());
        // Stepping down, away from the altar, gives the early touch up. The altar then keeps its
        // blessing and asks for another touch.
        if (goesAway)
            room.Driver.Press(Key.S);
        room.Driver.Run(2.5f);
        Assert.Equal((!goesAway, !goesAway), (altar.HasConsumedBlessing, room.Board.IsOpen));
        Assert.Equal(goesAway, AsksAgain());

        // The message view may not exist yet. Comparing the nullable result with true makes a
        // missing view count as not asking.
        bool AsksAgain() =>
            room.Driver.Game.Scenes.Find<InGameMessageView>()?.Says("한 번 더 만지세요!", altar.Object) == true;
    }

    /// <summary>The hero goes there, waits until the blessing has risen, and takes it.</summary>
    [Fact]
    public void One_click_on_an_altar_brings_its_blessing()
    {
        using var room = new RunRoom();
        room.Driver.Open<FixedCanvasManager>();
        // The altar stands well away from the hero's start, so the click has to make him walk
        // there as well as touch it.
        BlessingAltarController altar = room.Place<BlessingAltarController>("altar", 7, 4);
        room.Enter();
        room.Driver.Run(0.3f);
        room.Driver.Tap(room.Driver.Game.Drawing.Camera.ToCanvas(altar.Object.Position), finger: InputEvent.Mouse);
        // No further input follows the click. Walking, waiting for the blessing and opening the
        // board must all fit into six seconds.
        room.Driver.StepUntil(() => room.Board.IsOpen, 6);
        Assert.True(altar.HasConsumedBlessing);
    }

    /// <summary>A newer plan of the room may have moved its altar.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(6)]
    public void Whoever_closes_the_game_before_he_has_laid_it_finds_it_again_and_later_no_other(int laterPlace)
    {
        // Three sessions share this disk: the first closes with the board open, the second finds
        // the offer again and lays it, and the third finds the altar spent.
        IFiles disk;
        string offered;
        using (var room = new RunRoom())
        {
            disk = room.Disk;
            room.Record.altarSpawned = true;
            Put(room);
            room.Enter();
            room.Driver.Run(2);
            offered = Offered(room);
            room.Driver.Press(Key.W);
            room.Driver.StepUntil(() => room.Board.IsOpen, 3);
        }
        using (var room = new RunRoom(disk))
        {
            Put(room);
            room.Enter();
            room.Driver.Run(2);
            // The compared text holds the item, the instance and the tags, so a new draw of the
            // same blessing would not pass.
            Assert.Equal(offered, Offered(room));
            room.Driver.Press(Key.W);
            room.Lay(-1);
            // The save is finished before the room is disposed, since the next session can learn
            // only from the disk that the blessing was laid.
            room.Driver.FinishSaving();
        }
        using (var room = new RunRoom(disk))
        {
            // With laterPlace 6 the altar stands on another cell than the one under which its
            // offer was made. It must still count as spent and not draw again.
            BlessingAltarController altar = Put(room, laterPlace);
            room.Enter();
            room.Driver.Run(2);
            Assert.Equal((true, false), (altar.HasConsumedBlessing, altar.HasDirectionGuideTarget));
        }
    }

    /// <summary>Whatever takes the board away, the blessing isn't lost.</summary>
    [Fact]
    public void A_blessing_that_nobody_could_lay_stays_on_its_altar()
    {
        using var room = new RunRoom();
        BlessingAltarController altar = Put(room);
        room.Enter();
        room.Driver.Run(2);
        string offered = Offered(room);
        room.Driver.Press(Key.W);
        room.Driver.Run(1);
        // This takes the board away while the blessing is still in the hand, without the hero's
        // decision.
        UIManager.Instance.ForceCloseAll();
        room.Driver.StepUntil(() => altar.IsInteractable, 4);
        // The offer must be the same instance as before, and the game may not stay stopped by a
        // board that no longer exists.
        Assert.Equal((offered, false), (Offered(room), GameManager.Instance.onGameStop));
    }

    [Fact]
    public void The_same_run_offers_the_same_and_two_altars_never_do()
    {
        HashSet<string> offers = [];
        // Each of the six run names is played twice in separate rooms. Equal pairs show that the
        // draw depends on the run and not on the moment.
        for (int run = 0; run < 6; run++)
        {
            string[] both = [OfferOf($"run {run}"), OfferOf($"run {run}")];
            Assert.Equal(both[0], both[1]);
            offers.Add(both[0]);
        }
        // Different runs may draw the same blessing by chance, so up to two repeats among the six
        // are accepted. Fewer than four different offers would mean that the run hardly matters.
        Assert.InRange(offers.Count, 4, 6);

        using var room = new RunRoom();
        Put(room);
        Put(room, 6);
        room.Enter();
        // Both offers are made in the same Enter, so the second altar must already take account of
        // what the first one has drawn.
        Assert.Equal(2, room.Record.altarBlessOffers.Select(offer => offer.blessing?.itemId).Distinct().Count());

        static string OfferOf(string run)
        {
            using var room = new RunRoom(run: run);
            Put(room);
            room.Enter();
            return Offered(room);
        }
    }

    [Fact]
    public void What_was_left_behind_comes_again_only_when_nothing_else_does()
    {
        using var room = new RunRoom();
        BlessingAltarController altar = Put(room);
        room.Enter();
        int left = room.Record.altarBlessOffers[0].blessing.itemId;
        // Leaving is announced without walking out. The altar's untaken blessing then counts as
        // left behind and is excluded for the run.
        room.Driver.Find<GameManager>().BroadcastRoomExit(room.Room.roomData);
        BlessingOffers offers = room.Driver.Find<BlessManager>().Offers;
        Assert.True(offers.IsBlessingExcludedForRun(left));
        int last = altar.DetermineBlessing(out _, out _).itemID;
        Assert.NotEqual(left, last);
        // Everything but one blessing is now excluded, the one left behind among them. Twenty
        // draws must therefore give that one each time.
        foreach (Bless other in room.Driver.Content.All<Bless>())
            if (other.itemID != last)
                offers.MarkBlessingAsRunExcluded(other.itemID);
        for (int i = 0; i < 20; i++)
            Assert.Equal(last, altar.DetermineBlessing(out _, out _)?.itemID);
        offers.MarkBlessingAsRunExcluded(last);
        // With the whole pool excluded the altar still finds something: excluded blessings serve
        // as the last resort, so the altar doesn't stay empty.
        Assert.NotNull(altar.DetermineBlessing(out _, out _));
    }

    [Fact]
    public void The_camp_offers_what_was_just_unlocked_and_one_blessing_for_each_run()
    {
        using var room = new RunRoom(type: RoomType.Lobby);
        room.Save.Progress.currentStage = StageType.Camp;
        room.Save.Progress.currentFloorInStage = 1;
        room.Save.ActiveRun.runInProgress = false;
        Bless unlocked = room.Driver.Content.Get<Bless>("beehive");
        room.Save.Progress.pendingCampPriorityBlessItemIds.Add(unlocked.itemID);
        BlessingAltarController altar = Put(room);
        room.Enter();
        room.Driver.Run(2);
        // An altar in the camp draws as well, but its offer isn't written to the record of the
        // room.
        Assert.Empty(room.Record.altarBlessOffers);
        // The altar stood there before the blessing was unlocked, so it must be told.
        altar.RefreshCampBossBlessingOffer();
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        room.Lay(0);
        Assert.Equal(unlocked, Assert.Single(room.Hero.currentPlayerBlesses.MyArtifacts.Values).BaseData);
        // Laying the blessing does two things to the save: it takes the id off the waiting list
        // and marks the camp's gift as used for this cycle.
        Assert.Equal(
            (0, true),
            (
                room.Save.Progress.pendingCampPriorityBlessItemIds.Count,
                room.Save.Progress.campTempleBlessingConsumedThisCycle
            )
        );
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        Assert.Equal("모험마다 하나만 줍니다!", room.Driver.Find<InGameMessageView>().Value);
        // Entering again must not revive the altar. Its state comes from the save and not from
        // this visit.
        room.Enter();
        Assert.False(altar.HasDirectionGuideTarget);
    }

    [Fact]
    public void What_was_paid_for_and_laid_in_a_run_waits_in_the_camp_no_more()
    {
        using var room = new RunRoom();
        Put(room);
        room.Enter();
        room.Driver.Run(2);
        int offered = room.Record.altarBlessOffers[0].blessing.itemId,
            other = room.Driver.Content.All<Bless>().First(one => one.itemID != offered).itemID;
        CampPriorities waiting = room.Save.CampPriorities;
        // Both are added after the altar has drawn, so its offer owes nothing to them. Laying one
        // removes that one from the list and leaves the other.
        waiting.AddPaid(offered);
        waiting.AddPaid(other);
        room.Driver.Press(Key.W);
        room.Lay(0);
        Assert.Equal([other], waiting.Paid);
        Assert.DoesNotContain(offered, waiting.Waiting);
    }

    /// <summary>He chooses his hero beside the altar, which has drawn for the last one.</summary>
    [Theory]
    [InlineData(false, PlayerType.Archer)]
    [InlineData(true, PlayerType.Archer, PlayerType.Warrior)]
    public void What_was_paid_for_waits_in_the_camp_for_a_hero_whom_it_serves(bool isGiven, params PlayerType[] heroes)
    {
        using var room = new RunRoom(type: RoomType.Lobby);
        (room.Save.Progress.currentStage, room.Save.Progress.currentFloorInStage) = (StageType.Camp, 1);
        Bless javelin = room.Driver.Content.Get<Bless>("javelin");
        room.Save.Server.unlockedBlessingItemIds.Add(javelin.itemID);
        room.Save.CampPriorities.AddPaid(javelin.itemID);
        Put(room);
        room.Enter();
        GameManager play = room.Driver.Find<GameManager>();
        // The altar has already drawn when the hero changes, so each change has to make it look
        // again at what waits. After Archer alone the javelin isn't given; after Archer and then
        // Warrior it is.
        Assert.All(heroes, hero => Assert.True(play.TryChangePlayer(hero, -1)));
        room.Driver.Run(2);
        room.Driver.Press(Key.W);
        room.Lay(0);
        // The blessing is looked up on the active player, because the change of hero has taken
        // place since the room was built.
        BlessInstance given = Assert.Single(play.ActivePlayer.currentPlayerBlesses.MyArtifacts.Values);
        Assert.Equal(isGiven, given.BaseData == javelin);
    }

    /// <summary>This one asks for an empty purse, with which no run begins.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(3, true)]
    public void What_waits_in_the_camp_waits_for_a_player_who_can_use_it(int runsBefore, bool isOffered)
    {
        using var room = new RunRoom(type: RoomType.Lobby);
        (room.Save.Progress.currentStage, room.Save.Progress.currentFloorInStage) = (StageType.Camp, 1);
        (room.Save.ActiveRun.runInProgress, room.Save.Local.normalRunCount) = (false, runsBefore);
        BlessingAltarController altar = Put(room);
        Bless passion = room.Driver.Content.Get<Bless>("passion");
        room.Save.Server.unlockedBlessingItemIds.Add(passion.itemID);
        room.Save.CampPriorities.AddOpened(passion.itemID);
        Assert.Equal(isOffered, altar.DetermineBlessing(out _, out _) == passion);
    }

    /// <summary>Blessings 1 to 3 are in the tiers of these numbers, and 4 was left by a boss.</summary>
    [Theory]
    [InlineData(new[] { 1, 2, 4 }, new[] { 4 })]
    [InlineData(new[] { 1, 2 }, new[] { 2 })]
    [InlineData(new int[0], new[] { 2, 3 })]
    public void In_the_camp_what_waits_comes_first_and_then_the_high_tiers(int[] waiting, int[] offered)
    {
        // With 1, 2 and 4 waiting, the one from the boss wins. With 1 and 2 waiting, the higher
        // tier wins, so 2 comes. With nothing waiting, 2 and 3 share the draws and 1 stays out as
        // the low tier.
        const int OfBoss = 4;
        using var room = new RunRoom(type: RoomType.Lobby);
        (room.Save.Progress.currentStage, room.Save.Progress.currentFloorInStage) = (StageType.Camp, 1);
        room.Save.Progress.pendingCampPriorityBlessItemIds.AddRange(waiting);
        room.Save.Server.unlockedBlessingItemIds.AddRange([1, 2, 3, OfBoss]);
        // Where nothing waits, chance must not bring the blessing of the boss, rare as it is.
        int weightOfBoss = waiting.Length == 0 ? 0 : 100;
        // The pool is replaced before the altar is placed, so that no draw can come from the usual
        // one.
        LetAltarsHold([
            (MakeBlessing(1, BlessUnlockTier.Tier1), 100),
            (MakeBlessing(2, BlessUnlockTier.Tier2), 100),
            (MakeBlessing(3, BlessUnlockTier.Tier3), 100),
            (MakeBlessing(OfBoss, BlessUnlockTier.Tier3, BlessUnlockSource.BossKill), weightOfBoss),
        ]);
        BlessingAltarController altar = Put(room);
        // Forty draws are enough to see both 2 and 3 where both are possible, as their weights are
        // equal. An empty draw turns into 0 and so fails the comparison.
        Assert.Equal(
            offered,
            Enumerable
                .Range(0, 40)
                .Select(time => altar.DetermineBlessing(out _, out _)?.itemID ?? 0)
                .Distinct()
                .Order()
        );
    }

    [Fact]
    public void Between_waves_the_hero_takes_one_blessing_of_several_and_all_altars_offer_anew()
    {
        using var room = new RunRoom(type: RoomType.TrialOfBlasphemer);
        BlessingAltarController[] altars = [Put(room), Put(room, 6)];
        room.Enter();
        room.Driver.Run(2);
        Assert.DoesNotContain(altars, altar => altar.HasDirectionGuideTarget);
        // Until this call the altars of the trial are no targets. It opens all of them at once.
        room.Driver.Manager<WaveModeManager>().OfferBlessings(room.Room);
        room.Driver.Run(2);
        Assert.All(altars, altar => Assert.True(altar.IsInteractable));
        // The ids are copied now, because the record will hold the next offers when they are
        // compared.
        string[] first = Ids();
        room.Driver.Press(Key.W);
        room.Driver.Run(0.1f);
        // The touch at the first altar closes the second one within a tenth of a second, before
        // anything is laid, so he can't take both.
        Assert.Equal((false, false), (altars[1].IsInteractable, altars[1].HasDirectionGuideTarget));
        room.Lay(0);
        room.Driver.Run(2);
        Assert.All(altars, altar => Assert.True(altar.IsInteractable));
        // Both altars have opened again, and neither repeats any of the first offers, including
        // the one he didn't take.
        Assert.Empty(first.Intersect(Ids()));

        string[] Ids() => [.. room.Record.altarBlessOffers.Select(offer => $"{offer.blessing?.itemId}")];
    }

    [Fact]
    public void What_one_altar_has_given_up_stays_with_the_next_one_that_offers_it()
    {
        using var room = new RunRoom();
        var first = new AltarOffer(Put(room));
        room.Enter();
        first.Draw();
        int left = first.Blessing.BaseData.itemID;
        first.GiveUp();
        BlessingOffers offers = room.Driver.Find<BlessManager>().Offers;
        // Another altar now claims the blessing that the first has given up. Clearing the first
        // afterwards must not release a claim that is no longer its own.
        offers.RegisterAltarPendingOffer(left);
        first.Clear();
        // Discarded blessings are allowed here as a fallback, so having been given up can't be
        // what blocks this one. The claim of the next altar has to.
        Assert.True(offers.IsBlessingBlockedForRandomOffer(left, allowDiscardedFallback: true));
    }

    [Fact]
    public void A_curse_hides_what_an_altar_offers_as_long_as_it_lasts()
    {
        using var room = new RunRoom();
        Alter altar = Put(room).Object.Get<Alter>();
        room.Enter();
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        room.Driver.Run(1);
        Assert.False(words.IsVisible);
        // The name of the room covers the words at first.
        room.Driver.Run(3);
        Picture? sign = altar.blessingIconRenderer.picture;
        Assert.Equal((true, true), (sign is not null, words.IsVisible));
        // The same blessing may have another sign in the next run.
        Assert.True(words.sign.tagImage.IsActive);
        // The hero may not carry this state yet, so it is added when missing.
        KarmaNegativeRuntimeState curses = room.Hero.Object.Get<KarmaNegativeRuntimeState>()
            ?? room.Hero.Object.Add<KarmaNegativeRuntimeState>();
        curses.Add(this, KarmaNegativeFlag.HideUnplacedBlessings);
        room.Driver.Run(1);
        // The curse comes after the sign and the words were already shown, so it must take them
        // away and not just keep new ones from appearing.
        Assert.Equal((null, false), (altar.blessingIconRenderer.picture, words.IsVisible));
    }

    /// <summary>If it turned again, he might think that he can change it.</summary>
    [Theory]
    [InlineData("altar", "lightning-sword", 2)]
    [InlineData("altar", "long-sword", 1)]
    [InlineData("line-altar", "lightning-sword", 1)]
    public void A_sign_turns_before_the_hero_once_if_chance_has_drawn_it(string altar, string blessing, int signs)
    {
        using var room = new RunRoom();
        var offered = new BlessInstance(room.Driver.Content.Get<Bless>(blessing), 1);
        // The tag is forced so that the final sign is known beforehand, whichever signs pass
        // before it.
        offered.ForceSetTag(BlessTag.Power);
        // The offer is written under the key of cell (4, 2) before the altar is placed there. The
        // altar then finds it and doesn't draw its own.
        room.Room.Records.SetCommittedAltarBlessOffer(
            RoomRngKeyUtility.BuildAltarObjectKey(room.Room.roomData, new(4, 2, 0)),
            BlessSaveDataUtility.FromInstance(offered),
            fromPendingUnlockPool: false,
            persistImmediately: true
        );
        room.Place<BlessingAltarController>(altar, 4, 2);
        room.Enter();
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        Assert.Equal(signs, Watch().Count);
        // He steps aside until the words are gone and then comes back. The second look must show
        // the final sign alone, with no turning.
        room.Driver.Press(Key.A);
        room.Driver.Run(1);
        Assert.False(words.IsVisible);
        room.Driver.Press(Key.D);
        Assert.Equal([BingoManager.Instance.colorMapping.tagImages[(int)BlessTag.Power]], Watch());

        // Looks every tenth of a second for six seconds and gathers the different pictures. It
        // counts kinds of sign, not turns, and skips moments when the words are hidden.
        HashSet<Picture> Watch()
        {
            HashSet<Picture> seen = [];
            for (int i = 0; i < 60; i++)
            {
                room.Driver.Run(0.1f);
                if (words.IsVisible)
                    seen.Add(words.sign.tagImage.picture);
            }
            return seen;
        }
    }

    [Theory]
    [InlineData(Key.A, 0)]
    [InlineData(Key.D, 1)]
    public void Between_two_altars_the_words_follow_the_hero(Key way, int altar)
    {
        using var room = new RunRoom();
        // The altars stand three cells to the left and three to the right of the hero, so one step
        // decides which is nearer. Offers are recorded in the order of placing: 0 is left, 1 is
        // right.
        room.Place<BlessingAltarController>("altar", 1, 1);
        room.Place<BlessingAltarController>("altar", 7, 1);
        room.Enter();
        room.Driver.Run(1);
        BlessingInfoVisController words = PopupCanvasManager.Instance.blessingInfoVisController;
        Assert.NotNull(words.Told);
        room.Driver.Press(way);
        room.Driver.Run(1);
        Assert.Equal(room.Record.altarBlessOffers[altar].blessing.itemId, words.Told?.itemID);
    }

    [Fact]
    public void A_fixed_altar_offers_its_own_blessing_whatever_the_hero_has()
    {
        using var room = new RunRoom();
        Bless own = room.Driver.Content.Get<Bless>("long-sword");
        // An ordinary draw would pass over an excluded blessing. That the altar offers it all the
        // same shows that it doesn't go through that draw.
        room.Driver.Find<BlessManager>().Offers.MarkBlessingAsRunExcluded(own.itemID);
        BlessingAltarController altar = room.Place<FixedBlessingAltarController>("first-altar", 4, 2);
        room.Enter();
        BlessSaveData offered = Assert.Single(room.Record.altarBlessOffers).blessing;
        Assert.Equal((own.itemID, 1), (offered.itemId, altar.proximityRange));
        Assert.Equal([BlessTag.Power], offered.activeTags);
    }

    /// <summary>
    /// Puts item, instance and tags of the first offer into one text, so that comparing two texts
    /// compares all three. An offer without a blessing gives an empty text, but at least one offer
    /// must exist.
    /// </summary>
    static string Offered(RunRoom room) =>
        room.Record.altarBlessOffers[0].blessing is { } offered
            ? $"{offered.itemId} {offered.instanceId} {string.Join(',', offered.activeTags)}"
            : "";

    /// <summary>
    /// Column 4 is right above the hero, so W touches the altar without a walk. A second altar goes
    /// to column 6.
    /// </summary>
    static BlessingAltarController Put(RunRoom room, int x = 4) => room.Place<BlessingAltarController>("altar", x, 2);

    /// <summary>
    /// Fills in just what a draw looks at. There is no name and no icon, so these blessings are fit
    /// for drawing but not for showing.
    /// </summary>
    static Bless MakeBlessing(int id, BlessUnlockTier tier, BlessUnlockSource source = BlessUnlockSource.Standard) =>
        new()
        {
            itemID = id,
            unlockTier = tier,
            unlockSource = source,
            buffEffect = new(),
            localizedName = null,
            itemIcon = null,
            itemCategory = ItemCategory.Blessing,
        };

    /// <summary>
    /// Replaces the whole loot data with a single table, so other tables can't be looked up
    /// afterwards. Call it before an altar draws.
    /// </summary>
    static void LetAltarsHold((Bless Blessing, int Weight)[] blessings) =>
        DataManager.Instance.LootDB = new([
            new()
            {
                id = LootTableID.Altar_Blessing_Pool,
                table = new()
                {
                    dropList =
                    [
                        .. blessings.Select(static one => new LootTableEntry
                        {
                            item = one.Blessing,
                            weight = one.Weight,
                        }),
                    ],
                },
            },
        ]);
}
