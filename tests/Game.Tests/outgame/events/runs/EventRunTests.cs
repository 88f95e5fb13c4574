/*
 * Plays runs of the lantern event and checks that what a hero picks up reaches the server's
 * balance once, whatever goes wrong in between. GenericEventRuntime counts the pickups on the
 * device, keeps them in a ledger file for the signed-in user, and settles them with the server
 * when the run ends or in a later FlushPendingAsync. Many tests go through LanternNight: begin a
 * run, pick up, end it and compare with Told. Others write a ledger beforehand, cut or slow the
 * line, or put StubbornServer in the server's place before the run begins.
 */
using System.Security.Cryptography;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class EventRunTests
{
    [Theory]
    [InlineData("clear", GameModeType.Classic, true)]
    [InlineData("death", GameModeType.Classic, true)]
    [InlineData("give_up", GameModeType.Classic, false)]
    [InlineData("clear", GameModeType.Normal, false)]
    public void A_run_brings_home_each_lantern_once(string result, GameModeType mode, bool hasTakenPart)
    {
        using var night = new LanternNight(begins: false);
        night.BeginRun(mode: mode);
        Assert.True(GenericEventRuntime.HasActiveMonsterDrop(night.Table));
        // Drops are told apart by their number. 0 to 6 are new, then the same seven are known, and
        // of 5 to 9 just 7, 8 and 9 are new, which makes ten.
        Assert.Equal((7, 0, 3), (night.PickUp(0, 7), night.PickUp(0, 7), night.PickUp(5, 5)));
        night.End(result);
        Assert.Equal((false, 0), (GenericEventRuntime.HasActiveMonsterDrop(night.Table), night.PickUp(20, 1)));
        // The ten lanterns count in all four cases, also when the run was given up or played in
        // the Normal mode. Having taken part is judged apart from them.
        Assert.Equal((10L, 10, hasTakenPart), (night.Told.balance, night.Told.dailyDropCount, night.Told.participated));
        Assert.Equal(10, ItemManager.Instance.GetItemCount((ItemIDType)night.Lantern.itemID));
    }

    /// <summary>
    /// The line is cut at one moment or another, the game is closed, and somebody comes back days later.
    /// </summary>
    [Theory]
    [InlineData(Trouble.CutBeforeRun, 0)]
    [InlineData(Trouble.CutBeforeEnd, 5)]
    [InlineData(Trouble.AnswersLost, 5)]
    [InlineData(Trouble.NeverSettled, 5)]
    public void Lanterns_that_were_picked_up_on_a_bad_line_are_counted_later(Trouble trouble, int brought)
    {
        // Files, clock and server outlive the first game, so the second one finds the same disk
        // and the same balance.
        var files = new ForgetfulFiles();
        var clock = new WallClock(LanternNight.Begin.AddHours(1));
        using var server = new OwnServer(clock);
        using (var night = new LanternNight(begins: false, files, server, clock))
        {
            // Asks for the events while the line is still up, also in the case that cuts it before
            // the run.
            Assert.NotNull(night.Told);
            night.Driver.Server.IsCut = trouble == Trouble.CutBeforeRun;
            night.BeginRun(counts: brought > 0);
            Assert.Equal(brought, night.PickUp(0, 5));
            if (trouble == Trouble.CutBeforeEnd)
                night.Driver.Server.IsCut = true;
            if (trouble == Trouble.AnswersLost)
                night.Driver.Server.LostAnswers = 3;
            if (trouble != Trouble.NeverSettled)
                night.End("death");
            night.Driver.Run(1);
            // Errors from the bad line are expected here, so they are cleared before the driver is
            // disposed.
            night.Driver.Log.Errors.Clear();
        }
        clock.Begin = clock.Begin.AddDays(3);
        using var later = new LanternNight(begins: false, files, server, clock);
        // The interrupted run can't go on, whether or not a save was written by then.
        EmptyRun.ForgetIdentity(later.Save.ActiveRun);
        // The second flush must change nothing. Where answers were lost, the server may have
        // counted the five already, and a balance of 10 would mean that they were counted again.
        for (int i = 0; i < 2; i++)
            later.Driver.Ask(static ct => GenericEventRuntime.FlushPendingAsync(ct));
        Assert.Equal(brought, later.Told.balance);
    }

    /// <summary>By then the camp has told the server of all runs that had ended.</summary>
    [Fact]
    public void Lanterns_of_an_old_run_are_the_players_as_soon_as_he_gives_it_up()
    {
        const int Found = 3;
        var files = new ForgetfulFiles();
        var clock = new WallClock(LanternNight.Begin.AddHours(1));
        using var server = new OwnServer(clock);
        using (GameDriver driver = Start())
        {
            driver.WaitForCamp();
            driver.BeginRun();
            Item lantern = driver.Content.Get<Item>(LanternNight.Currency);
            int found = 0;
            // The number goes up when a pickup has counted, so lantern 0 is tried again in step
            // after step until the events of the run have begun. Then 0, 1 and 2 count, and the
            // loop ends at three.
            driver.StepUntil(
                () => found == Found,
                20,
                () =>
                {
                    driver.Step();
                    if (GenericEventRuntime.TryRecordPickup(lantern, 1, 0, $"{found}"))
                        found++;
                }
            );
            driver.FinishSaving();
            // The second game starts from the hour at which the first one stopped.
            clock.Begin = clock.GetUtcNow();
        }
        using GameDriver later = Start();
        // The popup that offers the old run has to be open and unlocked before GiveUpOldRun can
        // answer it.
        later.StepUntil(static () => Popups.Get<ContinuePopup>() is { IsOpen: true, canvasGroup.isLocked: false }, 30);
        later.Run(5);
        later.GiveUpOldRun();
        later.StepUntil(
            static () => ItemManager.Instance.GetItemCount(ItemIDType.HalloweenEventCurrency) == Found,
            maxSeconds: 20
        );

        // Starts the scene of the game itself and not the ground that LanternNight uses, because
        // the test needs the camp and its popup. Both games share files, clock and server.
        GameDriver Start()
        {
            GameDriver driver = GameDriver.Start(
                "1.Game",
                files: files,
                server: new LastingServer(server),
                wallClock: clock
            );
            clock.Game = driver.Game;
            driver.SignIn();
            return driver;
        }
    }

    [Fact]
    public void Lanterns_on_the_floor_keep_others_from_falling_and_not_from_being_picked_up()
    {
        using var night = new LanternNight();
        int most = night.Told.dailyDropCap;
        // What may still fall is the cap of the day, less what was counted and less what lies on
        // the floor. With nothing of either, 99 is cut to the cap and 5 stays 5.
        Assert.Equal(most, GenericEventRuntime.ClampMonsterDropCount(night.Lantern, 99));
        Assert.Equal(5, GenericEventRuntime.ClampMonsterDropCount(night.Lantern, 5));
        Assert.Equal(3, GenericEventRuntime.ResolveRandomMonsterDropCount(night.Lantern, 3));
        SceneObject[] lying = [.. Enumerable.Range(0, 4).Select(static _ => new SceneObject("lantern"))];
        foreach (SceneObject one in lying)
            GenericEventRuntime.TrackMonsterDrop(night.Lantern, one);
        Assert.Equal(most - 4, GenericEventRuntime.ClampMonsterDropCount(night.Lantern, 99));
        // Two are switched off and one is destroyed, so a single lantern still takes up a place,
        // and the room for new ones grows from the cap less 4 to the cap less 1.
        lying[0].IsOn = false;
        lying[1].IsOn = false;
        lying[2].Destroy();
        Assert.Equal(most - 1, GenericEventRuntime.ClampMonsterDropCount(night.Lantern, 99));
        // The lantern on the floor takes nothing from what can be picked up: the full cap counts,
        // and the ten beyond it are refused.
        Assert.Equal(most, night.PickUp(0, most + 10));
    }

    /// <summary>The game was killed in the run, so that the save doesn't know of the first ones.</summary>
    [Fact]
    public void Lanterns_that_a_hero_finds_again_count_once_and_are_all_on_his_result()
    {
        using var night = new LanternNight();
        Assert.Equal(3, night.PickUp(0, 3));
        // Puts the save back to before the three pickups, while the runtime still knows of them.
        night.Save.ActiveRun.finds.Clear();
        night.Save.ActiveRun.countedDrops.Clear();
        // 0 to 2 were counted before, so 3 is the one that counts now. The other three are refused
        // but must still go back among the finds, or the result would show 1 instead of 4.
        Assert.Equal(1, night.PickUp(0, 4));
        RewardPopup.RewardItemData found = Assert.Single(RunTally.Capture().Finds);
        Assert.Equal((ItemIDType.HalloweenEventCurrency, 4), (found.itemType, found.amount));
    }

    [Fact]
    public void Each_day_brings_no_more_lanterns_than_the_event_allows()
    {
        using var night = new LanternNight();
        int most = night.Told.dailyDropCap;
        Assert.Equal(most, night.PickUp(0, most + 10));
        Assert.Equal(0, GenericEventRuntime.ClampMonsterDropCount(night.Lantern, 99));
        Assert.False(GenericEventRuntime.TryGetMonsterDropWeights(night.Lantern, out float weight, out _));
        Assert.Equal(0f, weight);
        night.End("clear");
        // Tomorrow there are as many more, also in a run that began today.
        night.BeginRun("another", counts: false);
        // The cap belongs to the day and not to the run, so a run with another name doesn't open
        // it again.
        Assert.Equal(0, night.PickUp(0, 1));
        night.Clock.Begin = night.Clock.Begin.AddDays(1);
        night.Driver.StepUntil(() => GenericEventRuntime.HasActiveMonsterDrop(night.Table), maxSeconds: 20);
        Assert.Equal(most, night.PickUp(0, most + 10));
    }

    [Fact]
    public void Only_foes_drop_them_and_only_while_the_event_runs()
    {
        using var night = new LanternNight();
        Assert.True(GenericEventRuntime.AllowLootEntry(night.Lantern, isMonsterDrop: true));
        Assert.False(GenericEventRuntime.AllowLootEntry(night.Lantern, isMonsterDrop: false));
        // The gold coin isn't the coin of the event, so it may come from other things than foes.
        Assert.True(
            GenericEventRuntime.AllowLootEntry(night.Driver.Content.Get<Item>("GoldCoin"), isMonsterDrop: false)
        );
        GenericEventStatus told = night.Told;
        Assert.True(GenericEventRuntime.TryGetMonsterDropWeights(night.Lantern, out float weight, out float empty));
        Assert.Equal((float)told.monsterDropWeight, weight);
        Assert.Equal((float)told.monsterEmptyWeight, empty);
        List<GenericEventRuntime.MonsterDropProgress> shown = [];
        night.PickUp(0, 3);
        GenericEventRuntime.GetMonsterDropProgress(shown);
        Assert.Equal((3, told.dailyDropCap), shown.Select(static one => (one.count, one.cap)).Single());
        night.Clock.Begin = LanternNight.Begin.AddDays(14);
        // The list still holds the entry from the call above, so the method has to empty it even
        // when it has nothing to put in.
        GenericEventRuntime.GetMonsterDropProgress(shown);
        Assert.Empty(shown);
        Assert.False(GenericEventRuntime.HasActiveMonsterDrop(night.Table));
        Assert.Equal(0, night.PickUp(10, 1));
    }

    [Fact]
    public void A_foe_leaves_lanterns_that_fly_to_the_hero()
    {
        using var night = new LanternNight();
        night.Driver.Put<Player>("warrior", 0, 4);
        GameManager.Instance.CurrentRoom ??= new SceneObject("Room").Add<RoomController>();
        GameManager.Instance.CurrentRoom.IsOn = true;
        for (int number = 0; number < 30; number++)
        {
            Enemy ghoul = night.Driver.Put<Enemy>("ghoul", 4, 4);
            ghoul.enemyData = ghoul.entry;
            // The foes get keys of their own, so that a lantern from one isn't taken for a lantern
            // from another that was already counted.
            ghoul.SetLootObjectKey($"enemy {number}");
            ghoul.HealthSystem.ForceKill();
            night.Driver.StepUntil(() => !ghoul.Object.IsActive, maxSeconds: 3);
        }
        night.Driver.Run(3);
        List<GenericEventRuntime.MonsterDropProgress> shown = [];
        GenericEventRuntime.GetMonsterDropProgress(shown);
        // Whether a foe leaves a lantern is drawn by weight, so the test can't expect one number.
        // It asks for at least one, and for no more than 15 from 30 foes.
        Assert.InRange(shown.Single().count, 1, 15);
        Assert.DoesNotContain(Lying(), item => item.thisItemData == night.Lantern);

        List<ItemEntity> Lying() => night.Driver.FindAll<ItemEntity>();
    }

    /// <summary>
    /// A short run on a slow line: the next one begins before the server has answered about the first.
    /// </summary>
    [Fact]
    public void A_run_that_was_won_before_its_events_had_begun_counts_as_won()
    {
        using var night = new LanternNight(begins: false);
        // Answers take 5 seconds and BeginRun plays for half a second, so the run is settled while
        // the request that begins its events is still open.
        night.Driver.Server.DelaySeconds = 5;
        night.BeginRun("short", counts: false);
        // End would wait for the settlement, but the next run has to begin before that is done, so
        // the task is kept and awaited later.
        Task settled = GenericEventRuntime.SettleCurrentRunAsync("clear");
        night.BeginRun("next", counts: false);
        night.Driver.StepUntil(() => settled.IsCompleted, maxSeconds: 60);
        night.Driver.Server.DelaySeconds = 0;
        Assert.Equal((true, true), (settled.IsCompletedSuccessfully, night.Told.participated));
    }

    /// <summary>The camp asks for events again as soon as somebody else is signed in there.</summary>
    [Fact]
    public void Who_signs_in_after_another_player_leaves_his_lanterns_to_him()
    {
        using var night = new LanternNight();
        night.PickUp(0, 5);
        night.Driver.Server.IsCut = true;
        // With the line cut the settlement can't arrive, so the five lanterns stay on the device
        // as the first player's debt to the server.
        night.End("give_up");
        night.Driver.Server.IsCut = false;
        AuthResult? own = AuthRuntimeContext.Instance.CurrentAuth;
        night.Driver.SignIn("somebody else");
        // The line is back, but somebody else is signed in, so this flush must leave the five
        // alone. The balance of 0 shows that after the first player's session is restored, and his
        // own flush then brings them.
        night.Driver.Ask(static ct => GenericEventRuntime.FlushPendingAsync(ct));
        AuthRuntimeContext.Instance.SetSession(own);
        Assert.Equal(0, night.Told.balance);
        night.Driver.Ask(static ct => GenericEventRuntime.FlushPendingAsync(ct));
        Assert.Equal(5, night.Told.balance);
    }

    /// <summary>What the device found of its runs, and how many lanterns of an earlier one it still brings.</summary>
    [Theory]
    [InlineData(Ledger.Whole, 4)]
    [InlineData(Ledger.Damaged, 0)]
    [InlineData(Ledger.OfAnotherAccount, 0)]
    public void A_damaged_ledger_stops_nobody(Ledger kind, int brought)
    {
        using var night = new LanternNight(begins: false);
        string uid = AuthRuntimeContext.Uid,
            eventId = night.Told.eventId;
        // In this class, Ledger alone is the enum of cases; what is written here is the type of
        // the runtime. Its run has begun and isn't settled, so its four lanterns are still owed: 4
        // + 3 = 7 for a whole ledger, 3 for the others.
        string ledger = new WireJson().Write(
            new GenericEventRuntime.Ledger
            {
                runs =
                [
                    new()
                    {
                        eventId = eventId,
                        runId = "earlier",
                        modeId = "Normal",
                        ownerUserId = kind == Ledger.OfAnotherAccount ? "nobody" : uid,
                        dropCount = 4,
                        begun = true,
                        status = night.Told,
                    },
                ],
            }
        );
        // Without its last nine characters the JSON isn't closed and can't be parsed. The file has
        // to be there before the run begins.
        Game.Of<IFiles>().Write(LedgerOf(uid), Encoding.UTF8.GetBytes(kind == Ledger.Damaged ? ledger[..^9] : ledger));
        night.BeginRun();
        Assert.Equal(3, night.PickUp(0, 3));
        night.End("clear");
        Assert.Equal(brought + 3, night.Told.balance);
        // A ledger that can't be used is kept under a name with "broken" in it. That goes for one
        // that holds the run of another owner as well as for a damaged one.
        Assert.Equal(
            kind != Ledger.Whole,
            ((ForgetfulFiles)Game.Of<IFiles>())
                .Names()
                .Any(static file => file.Contains("broken", StringComparison.Ordinal))
        );
    }

    /// <summary>A step of a fight has no time to write down all that was settled before.</summary>
    [Fact]
    public void A_lantern_costs_the_fight_no_more_after_many_runs()
    {
        using var night = new LanternNight(begins: false);
        GenericEventStatus told = night.Told;
        // Thirty-two settled runs with a full status make a ledger that costs a lot to write out
        // whole, so a pickup that did so on this thread would show in the bytes measured below.
        string uid = AuthRuntimeContext.Uid,
            ledger = new WireJson().Write(
                new GenericEventRuntime.Ledger
                {
                    runs =
                    [
                        .. Enumerable
                            .Range(0, 32)
                            .Select(number => new GenericEventRunSession
                            {
                                eventId = told.eventId,
                                runId = $"earlier {number}",
                                ownerUserId = uid,
                                settled = true,
                                status = told,
                            }),
                    ],
                }
            );
        Game.Of<IFiles>().Write(LedgerOf(uid), Encoding.UTF8.GetBytes(ledger));
        night.BeginRun();
        // Takes the least of eight pickups, since a single one may pay for something that happens
        // once, such as a list that grows. Work on other threads isn't in the number.
        long least = Enumerable
            .Range(0, 8)
            .Min(number =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                Assert.Equal(1, night.PickUp(number, 1));
                return GC.GetAllocatedBytesForCurrentThread() - before;
            });
        Assert.InRange(least, 0, 4000);
    }

    [Fact]
    public void A_ledger_that_cannot_be_read_is_tried_in_each_room_and_not_for_each_foe()
    {
        var files = new ForgetfulFiles();
        using var night = new LanternNight(begins: false, files);
        // The name of the file depends on the user, so this comes after the sign-in that
        // LanternNight makes, and before the run that needs the ledger.
        files.Unreadable = LedgerOf(AuthRuntimeContext.Uid);
        night.BeginRun(counts: false);
        GenericEventRuntime.BeginCurrentRun();
        for (int foe = 0; foe < 5; foe++)
        {
            Assert.False(GenericEventRuntime.HasActiveMonsterDrop(night.Table));
            Assert.Equal(0, night.PickUp(foe, 1));
        }
        // BeginRun tries once and the call after it once more, which makes two warnings. The five
        // foes ask ten questions between them and must add none.
        Assert.Equal(
            2,
            night.Driver.Log.Warnings.Count(static text => text.Contains("begin deferred", StringComparison.Ordinal))
        );
        files.Unreadable = null;
        GenericEventRuntime.BeginCurrentRun();
        night.Driver.StepUntil(() => GenericEventRuntime.HasActiveMonsterDrop(night.Table), maxSeconds: 20);
        Assert.Equal(3, night.PickUp(0, 3));
    }

    /// <summary>He enters the castle in a tunnel, and comes out of it on the third floor.</summary>
    [Fact]
    public void Who_begins_without_a_line_finds_lanterns_in_the_first_room_after_it_is_back()
    {
        using var night = new LanternNight(begins: false);
        Assert.NotNull(night.Told);
        night.Driver.Server.IsCut = true;
        night.BeginRun(counts: false);
        // A turn plays 30 seconds without lanterns and then begins the events again, as a new room
        // would. After floors 1 and 2 the line is still cut. On floor 3 it comes back just before
        // BeginCurrentRun, so that call is the first that can reach the server.
        for (int floor = 1; floor < 4; floor++)
        {
            night.Driver.Run(30);
            Assert.False(GenericEventRuntime.HasActiveMonsterDrop(night.Table));
            night.Driver.Server.IsCut = floor < 3;
            night.Save.Progress.currentFloorInStage = floor;
            GenericEventRuntime.BeginCurrentRun();
        }
        night.Driver.StepUntil(() => GenericEventRuntime.HasActiveMonsterDrop(night.Table), maxSeconds: 20);
        Assert.Equal(3, night.PickUp(0, 3));
        night.End("clear");
        Assert.Equal(3, night.Told.balance);
    }

    /// <summary>What the server has refused for good isn't asked again in each room.</summary>
    [Fact]
    public void One_refused_event_doesnt_take_the_run_away_from_the_others()
    {
        using var night = new LanternNight(begins: false);
        // The status comes from the real server, so it has to be read before SetGenericEvent
        // replaces that.
        GenericEventStatus lanterns = night.Told,
            moon =
                new()
                {
                    eventId = "moon",
                    resourceId = "moon_collect",
                    currencyItemId = "2049",
                    active = true,
                    monsterDropEnabled = true,
                    dailyDropCap = 5,
                };
        // The moon is first in the list, so its refusal comes in the way of the lanterns if one
        // failure ends the whole beginning.
        var server = new StubbornServer { Events = [moon, lanterns], RefusesMoon = true };
        BackendClients.SetGenericEvent(server);
        night.BeginRun();
        GenericEventRuntime.BeginCurrentRun();
        night.Driver.Run(0.2f);
        // The two requests are one for the moon and one for the lanterns. The second
        // BeginCurrentRun adds none, neither for the refused event nor for the one that has begun.
        Assert.Equal((true, 2), (GenericEventRuntime.HasActiveMonsterDrop(night.Table), server.Begun));
    }

    [Fact]
    public void A_run_that_was_continued_begins_its_events_with_the_room()
    {
        using var night = new LanternNight(begins: false);
        Runs.Begin(night.Save, mode: GameModeType.Classic);
        night.Save.ActiveRun.runId = "continued";
        // The test doesn't call BeginCurrentRun itself; the start of the room has to lead there,
        // or a continued run would stay without events.
        GameManager.Instance.BroadcastRoomStart(new(default, RoomType.Empty, roomSize: 1, index: 0, floorNum: 0));
        List<GenericEventRuntime.MonsterDropProgress> begun = [];
        night.Driver.StepUntil(
            () =>
            {
                GenericEventRuntime.GetMonsterDropProgress(begun);
                return begun.Count == 1;
            },
            maxSeconds: 20
        );
    }

    [Fact]
    public void Two_events_with_the_same_coin_drop_nothing()
    {
        using var night = new LanternNight(begins: false);
        GenericEventStatus lanterns = night.Told,
            copy = Game.Own<WireJson>().Copy(lanterns);
        // The copy differs in its id alone, so a lantern could belong to either event and must
        // count for neither.
        copy.eventId = "copy";
        var server = new StubbornServer { Events = [lanterns, copy] };
        BackendClients.SetGenericEvent(server);
        night.BeginRun(counts: false);
        night.Driver.StepUntil(() => server.Begun == 2, maxSeconds: 20);
        // Begun counts requests and not answers, so the game plays on a little for the last answer
        // to arrive before the check.
        night.Driver.Run(0.1f);

        Assert.False(GenericEventRuntime.HasActiveMonsterDrop(night.Table));
        Assert.Equal(0, night.PickUp(0, 1));
    }

    /// <summary>
    /// Has to give the same name that the runtime uses: the SHA-256 of the user's id as upper-case
    /// hex. With another name the tests would write, or block, a file that the runtime doesn't
    /// read.
    /// </summary>
    static string LedgerOf(string uid) =>
        $"generic-event-runs-{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(uid)))}.json";

    /// <summary>What fails, and when, while somebody plays on a train.</summary>
    public enum Trouble
    {
        CutBeforeRun,
        CutBeforeEnd,
        AnswersLost,

        /// <summary>The game is closed in the run.</summary>
        NeverSettled,
    }

    public enum Ledger
    {
        Whole,
        Damaged,
        OfAnotherAccount,
    }

    /// <summary>
    /// Takes the server's place where a test decides which events exist and whether one is refused.
    /// It can't settle or claim, so a test that uses it must not end its run.
    /// </summary>
    sealed class StubbornServer : IGenericEventBackendClient
    {
        public List<GenericEventStatus> Events { get; init; } = [];
        public bool RefusesMoon { get; init; }
        public int Begun { get; private set; }

        public async Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh)
        {
            await Task.Yield();
            return new() { ok = true, events = Events };
        }

        public async Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct)
        {
            // Gives control back first, so that the caller has to cope with an answer that isn't
            // there at once.
            await Task.Yield();
            // Counted before the refusal, so that a refused request is in the number too.
            Begun++;
            // The runtime has to take this 400 as final, unlike a cut line, after which it tries
            // again.
            return RefusesMoon && request.eventId == "moon"
                ? throw new BackendApiException("", 400, "FAILED_PRECONDITION", "over", "", "")
                : new() { ok = true, status = Events.Find(one => one.eventId == request.eventId) };
        }

        public void InvalidateActiveEventsCache() { }

        public Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct) =>
            throw new NotSupportedException();

        public Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct) =>
            throw new NotSupportedException();
    }
}
