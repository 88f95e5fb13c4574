/*
 * Draws through GachaManager against the test server and checks that stones, pieces and fragments
 * fit what was paid. A draw is sent with a key that GachaPendingOpStore keeps beside a text of the
 * wish. If the answer is lost, the same wish finds its key again, and the server tells the old
 * result without taking stones twice. Tests name the troubled functions in Driver.Server.Troubled
 * and then lose, delay or cut their answers. SummonGame holds the game, and its Draw returns the
 * pieces with spaces between them, or "nothing". Driver.Run gives the game time to catch up before
 * balances are read.
 */
using System.Reflection;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;
using static GachaManager;

/// <summary>All draws, with the real server and a line that fails.</summary>
public sealed class GachaManagerTests : IDisposable
{
    /// <summary>The draw of ten pieces, as it is kept beside its key. Any other draw gets a key of its own.</summary>
    const string TenPieces = "10:All:0:False:False";

    /// <summary>
    /// Not readonly, because one test replaces it with a game that has other content. Driver and
    /// Dispose go through this field, so they follow the change.
    /// </summary>
    SummonGame _game = new();

    GameDriver Driver => _game.Driver;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Ten_pieces_are_paid_once_and_lie_in_the_bag()
    {
        // Both events write into one list, so it also shows their order: first the gauge of the
        // sure piece, then that of the piece to choose.
        List<(int, int)> told = [];
        _game.Summons.OnEquipmentGachaPityChanged += (count, target) => told.Add((count, target));
        _game.Summons.OnEquipmentGachaPickupEventChanged += (count, target) => told.Add((count, target));
        string pieces = _game.Draw(10);
        Assert.Equal(
            (10, SummonGame.FirstStones - 10, 10, true),
            (pieces.Split(' ').Length, _game.Stones, _game.Pieces, _game.Save.HasPendingEquipmentInventoryPin())
        );
        // The targets are taken from the content that the game runs with, not written down here.
        SummonOdds odds = Driver.Content.Get<SummonOdds>(SummonOdds.ResourceName);
        Assert.Equal([(10, odds.sureAfter), (10, odds.choiceAfter)], told);
        Assert.Equal(
            (10, 10, 10),
            (
                _game.Save.Server.equipmentGachaPityCount,
                _game.Save.Server.equipmentPickupEventCount,
                _game.Save.Server.equipmentPaidRollLifetimeCount
            )
        );
    }

    [Fact]
    public void A_gauge_that_fails_keeps_no_piece_back()
    {
        // The gauge is told of the draw while the pieces are on their way to the player. Its error
        // must stop neither the answer nor the bag.
        _game.Summons.OnEquipmentGachaPityChanged += static (_, _) =>
            throw new InvalidOperationException("a broken gauge");
        Assert.Equal((10, 10), (_game.Draw(10).Split(' ').Length, _game.Pieces));
        Driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_draw_whose_answer_was_lost_is_told_again_and_paid_once()
    {
        Driver.Server.Troubled = ["gachaRoll"];
        // The server carries out the draw, and only its answer gets lost. That is why ten stones
        // are gone below while the bag is still empty.
        Driver.Server.LostAnswers = 1;
        Assert.Equal("nothing", _game.Draw(10));
        Driver.Run(0.3f);
        Assert.Equal(
            ("The server isn't answering. Press again: you'll only pay once.", SummonGame.FirstStones - 10, 0),
            (Driver.Message, _game.Stones, _game.Pieces)
        );
        // The same wish is sent with the key that was kept. The server repeats the ten pieces, and
        // the stones stay as they were.
        string drawn = _game.Draw(10);
        Driver.Run(0.5f);
        Assert.Equal((SummonGame.FirstStones - 10, 10, 10), (_game.Stones, _game.Pieces, drawn.Split(' ').Length));
        // The next ten are another draw.
        Assert.NotEqual(drawn, _game.Draw(10));
        Assert.Equal((SummonGame.FirstStones - 2 * 10, 2 * 10), (_game.Stones, _game.Pieces));
    }

    [Fact]
    public void Pieces_whose_answer_was_lost_are_the_players_although_the_next_draw_was_another()
    {
        Driver.Server.Troubled = ["gachaRoll"];
        Driver.Server.LostAnswers = 1;
        _game.Draw(10);
        // One piece is another wish and gets a new key, so it can't bring back the ten by being
        // repeated. They have to come in besides: eleven stones paid, eleven pieces in the bag.
        _game.Draw(1);
        Driver.Run(0.5f);
        Assert.Equal((SummonGame.FirstStones - 10 - 1, 10 + 1), (_game.Stones, _game.Pieces));
    }

    /// <summary>He has paid, and doesn't know that another press would tell him what for.</summary>
    [Fact]
    public void Pieces_whose_answer_was_lost_come_into_the_bag_also_if_nobody_presses_again()
    {
        Driver.Server.Troubled = ["gachaRoll"];
        Driver.Server.LostAnswers = 1;
        _game.Draw(10);
        // For twenty seconds an early attempt to fetch the pieces must fail as well. Afterwards
        // the game has ninety seconds to try again without any press.
        Driver.Server.IsCut = true;
        Driver.Run(20);
        Driver.Server.IsCut = false;
        Driver.Run(90);
        Assert.Equal((SummonGame.FirstStones - 10, 10), (_game.Stones, _game.Pieces));
        // The ten are in the bag, but the player hasn't been shown them. The next press for ten
        // shows these, so neither stones nor pieces change.
        Assert.Equal(10, _game.Draw(10).Split(' ').Length);
        Assert.Equal((SummonGame.FirstStones - 10, 10), (_game.Stones, _game.Pieces));
    }

    /// <summary>The stones are gone, so the next draw is refused, and its answer lists nothing.</summary>
    [Fact]
    public void What_was_drawn_with_the_last_stones_is_seen_although_its_answer_was_lost()
    {
        // Leaves exactly twenty stones: ten for the fragments and ten for the pieces, and both
        // answers get lost.
        for (int spent = 0; spent < SummonGame.FirstStones - 2 * 10; spent += 10)
            _game.Draw(10);
        int pieces = _game.Pieces;
        Driver.Server.Troubled = ["gachaRoll", "gameGachaRollCharacter"];
        Driver.Server.LostAnswers = 1;
        Assert.Null(Driver.Ask(_ => _game.Summons.RequestFragmentGacha(10)));
        // The first loss has been used up by the fragments, so the count is set again for the
        // pieces.
        Driver.Server.LostAnswers = 1;
        Assert.Equal("nothing", _game.Draw(10));
        Assert.Equal("nothing", _game.Draw(1));
        Driver.Run(0.5f);
        // No stone is left, yet both draws have arrived. Which hero got fragments is left to
        // chance, so any will do.
        Assert.Equal(
            (0, pieces + 10, true),
            (
                _game.Stones,
                _game.Pieces,
                Enumerable
                    .Range(0, (int)PlayerType.Total)
                    .Any(hero => _game.Save.GetFragmentCount((PlayerType)hero) > 0)
            )
        );
    }

    [Fact]
    public void A_late_answer_leaves_a_newer_wish_its_key()
    {
        Driver.Server.Troubled = ["gachaRoll"];
        Driver.Server.DelaySeconds = 1;
        Task<List<EquipmentItem>?> late = _game.Summons.RequestAllGacha(1);
        Driver.Run(0.5f);
        // The first answer is due after one second and the second one only after five. So the
        // first comes while the newer draw is still waiting.
        Driver.Server.DelaySeconds = 5;
        // There is one place for the key of a roll, and this wish has taken it over. When the
        // older answer arrives, it may only clear a key of its own.
        Task<List<EquipmentItem>?> newer = _game.Summons.RequestAllGacha(10);
        Driver.StepUntil(() => late.IsCompleted, maxSeconds: 3);
        Driver.Run(0.2f);
        // The newer draw still has its key: should its answer be lost, it is told again and not paid again.
        Assert.Equal((false, true), (newer.IsCompleted, GachaPendingOpStore.HasPendingKey("roll", TenPieces)));
        Driver.StepUntil(() => newer.IsCompleted, maxSeconds: 8);
        Driver.Run(0.2f);
        // Its own answer does clear the key. Otherwise the next ten would be taken for a
        // repetition.
        Assert.Equal(
            (SummonGame.FirstStones - 1 - 10, false),
            (_game.Stones, GachaPendingOpStore.HasPendingKey("roll", TenPieces))
        );
    }

    /// <summary>
    /// The key and the wish are kept as one text with a bar between them. The old key comes back
    /// only for the very same wish. Another wish, a missing key or a text without a bar leads to a
    /// new one.
    /// </summary>
    [Theory]
    [InlineData("k|10:All:0:False:False", "10:All:0:False:False", "k")]
    [InlineData("k|10:All:0:False:False", "1:All:0:False:False", "new")]
    [InlineData("|10:All", "10:All", "new")]
    [InlineData("k|", "", "new")]
    [InlineData("no bar", "no bar", "new")]
    public void The_same_wish_gets_the_old_key(string kept, string wish, string key)
    {
        string place = $"gacha_pending:{AuthRuntimeContext.Uid}:roll";
        Game.Of<KeyValueStore>().SetText(place, kept);
        Assert.Equal(key, GachaPendingOpStore.GetOrCreateKey("roll", wish, static () => "new"));
        // Whichever key was given, it is stored with the present wish before anything is sent, so
        // it can be found after a lost answer.
        Assert.Equal($"{key}|{wish}", Game.Of<KeyValueStore>().GetText(place));
        GachaPendingOpStore.Clear("roll");
        Assert.False(Game.Of<KeyValueStore>().Has(place));
    }

    [Fact]
    public void Too_few_stones_draw_nothing_and_show_what_there_is()
    {
        for (int spent = 0; spent < SummonGame.FirstStones; spent += 10)
            _game.Draw(10);
        // The device believes that there are 50 left.
        Driver.Find<SaveLoadDataManager>().ApplyWalletServerCache(null, 50, null, null, null, save: false);
        // With 50 stones on show the device sees no reason to refuse, so it is the server that
        // says no.
        Assert.Equal("nothing", _game.Draw(10));
        Driver.Run(0.3f);
        // The refusal corrects the 50 to 0. As nothing was paid, there is nothing to repeat, and
        // the key is dropped.
        Assert.Equal(
            ("You don't have enough for that.", 0, false),
            (Driver.Message, _game.Stones, GachaPendingOpStore.HasPendingKey("roll", TenPieces))
        );
    }

    [Fact]
    public void A_free_box_counts_for_nothing_and_rests_afterwards()
    {
        // The box of the lesson costs no stones and doesn't move the gauge of the sure piece.
        Assert.NotNull(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: true, viaAd: false)));
        Assert.Equal(
            (1, SummonGame.FirstStones, 0),
            (_game.Pieces, _game.Stones, _game.Save.Server.equipmentGachaPityCount)
        );
        // It rests now, and only an advertisement opens it.
        Assert.Null(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false)));
        // Opening a box makes the known count outdated, so the test waits for a new answer. A new
        // account has three a day: the box of the lesson used one, and the refused attempt none.
        Driver.StepUntil(() => Driver.Find<ShopManager>().FreeGachaStatusFetched, maxSeconds: 5);
        Assert.Equal(2, Driver.Find<ShopManager>().FreeGachaOpensRemainingToday);
        Assert.NotNull(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: true)));
    }

    [Theory]
    [InlineData(ItemIDType.StarSeed)]
    [InlineData(ItemIDType.Chocolate)]
    [InlineData(ItemIDType.GoldenKey)]
    [InlineData(ItemIDType.UnknownEquipmentEpic)]
    public void A_gift_from_the_free_box_is_the_players_at_once_wherever_it_lies(ItemIDType thing)
    {
        // The game that the field began with is ended before another one is started with changed
        // content.
        _game.Dispose();
        Content content = SummonGame.Rich();
        content.Get<SummonOdds>(SummonOdds.ResourceName).freeBox.gifts =
        [
            new()
            {
                // A chance of 100 in 100, and the only gift in the list, so the second box can't
                // bring anything else.
                of100 = 100,
                gift = new() { item = thing, count = 3 },
            },
        ];
        _game = new(content: content);
        // The first box always holds a piece of equipment.
        Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false));
        // The things lie in different places, and some may be there from the start, so only the
        // growth is compared.
        int before = _game.Have(thing);
        Assert.Equal(
            (thing, 3),
            Driver
                .Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: true))
                ?.Select(static reward => (reward.itemType, reward.amount))
                .Single()
        );
        Driver.Run(1);
        Assert.Equal(before + 3, _game.Have(thing));
    }

    /// <summary>The free box is what a player may try after a draw that seems to have failed.</summary>
    [Fact]
    public void A_free_box_in_between_makes_no_lost_draw_cost_twice()
    {
        Driver.Server.Troubled = ["gachaRoll"];
        Driver.Server.LostAnswers = 1;
        Assert.Equal("nothing", _game.Draw(10));
        // The free box is asked for through the same function as the draw. It must not push out
        // the key of the lost ten, or the next press would pay for ten more.
        Assert.NotNull(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false)));
        _game.Draw(10);
        Driver.Run(0.5f);
        Assert.Equal((SummonGame.FirstStones - 10, 10 + 1), (_game.Stones, _game.Pieces));
    }

    [Fact]
    public void What_the_free_box_brings_late_is_shown_when_it_comes()
    {
        // Puts the slow server before the real one, for draws only.
        BackendClients.SetGacha(SlowBox.Before(BackendClients.Gacha));
        double pressed = Driver.Game.Clock.RealTime;
        Assert.Null(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false)));
        // The press gives up after 40 to 60 seconds by the clock of the game and returns nothing.
        // The box is opened all the same, so its reward has to show itself in a popup without
        // another press.
        Assert.InRange(Driver.Game.Clock.RealTime - pressed, 40, 60);
        Driver.StepUntil(() => Driver.Game.Scenes.Find<RewardPopup>() is { IsOpen: true }, maxSeconds: 10);
        Assert.Equal(1, _game.Pieces);
    }

    [Fact]
    public void A_summon_counts_once_for_the_quests_of_today()
    {
        DailyQuestManager quests = Driver.Find<DailyQuestManager>();
        // The quests of the day are normally not known beforehand, so the two that matter here are
        // set.
        quests.InitializeWithServerState(
            new() { currentDate = quests.CurrentDailyId, selectedQuests = ["daily_equipment_more", "daily_summon"] }
        );
        Driver.Server.Troubled = ["gachaRoll"];
        Driver.Server.LostAnswers = 1;
        Assert.Equal("nothing", _game.Draw(3));
        // A draw without an answer counts for nothing yet. When it is told again it counts 3, not
        // 6.
        Assert.Equal(0, quests.GetQuestProgress("daily_equipment_more"));
        _game.Draw(3);
        // Fragments count for neither quest: "daily_summon" asks for draws from a board of prizes.
        Driver.Ask(_ => _game.Summons.RequestFragmentGacha(1));
        Driver.Run(0.1f);
        Assert.Equal(
            (3, 0),
            (quests.GetQuestProgress("daily_equipment_more"), quests.GetQuestProgress("daily_summon"))
        );
    }

    [Fact]
    public void An_advertisement_for_a_box_that_woke_up_opens_it_free()
    {
        // The box of a new account isn't resting, so no advertisement is needed. Even so the
        // player must not go away with empty hands.
        Assert.NotNull(Driver.Ask(_ => _game.Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: true)));
        // The first call tells of the advertisement and is refused, the second one asks for a free box.
        Assert.Equal(2, Driver.Server.Calls.Count(static call => call.Function == "gachaRoll"));
    }

    [Fact]
    public void The_same_boxes_are_opened_once_however_often_they_are_pressed()
    {
        _game.Find(ItemIDType.EquipmentTicketRare, 5);
        _game.Find(ItemIDType.UnknownEquipmentEpic, 3);
        Task<List<RewardPopup.RewardItemData>?> first = _game.Summons.OpenEquipmentTicketAsync(
                ItemIDType.EquipmentTicketRare,
                2
            ),
            second = _game.Summons.OpenEquipmentTicketAsync(ItemIDType.EquipmentTicketRare, 2);
        // A second press while the first is under way gets the same task, so only two tickets are
        // used.
        Assert.Same(first, second);
        Assert.Equal(2, Driver.Ask(_ => first)?.Count);
        // Once the first has ended, the same wish is a new opening. It uses two more tickets, and
        // the Run below gives it time to finish.
        Assert.NotSame(first, _game.Summons.OpenEquipmentTicketAsync(ItemIDType.EquipmentTicketRare, 2));
        Assert.Equal(
            3,
            Driver.Ask(_ => _game.Summons.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentEpic, 3))?.Count
        );
        Driver.Run(1);
        // Of five tickets two times two are used, which leaves one. Four pieces come from them and
        // three from the unknown equipment, seven in all.
        Assert.Equal(
            (5 - 2 * 2, 0, 2 * 2 + 3),
            (_game.Have(ItemIDType.EquipmentTicketRare), _game.Have(ItemIDType.UnknownEquipmentEpic), _game.Pieces)
        );
        // After a refusal the game shows how many boxes there really are.
        Assert.Null(Driver.Ask(_ => _game.Summons.OpenEquipmentTicketAsync(ItemIDType.EquipmentTicketRare, 2)));
        // Opening none at all gives nothing as well.
        Assert.Null(Driver.Ask(_ => _game.Summons.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentEpic, 0)));
        Assert.Equal(1, _game.Have(ItemIDType.EquipmentTicketRare));
    }

    [Fact]
    public void The_lesson_of_summons_gives_its_fragments_and_costs_its_stone_once()
    {
        // The second round asks for the same lesson again. It shows the same reward, but fragments
        // and stones stay at the numbers of the first.
        for (int i = 0; i < 2; i++)
        {
            GachaResult luen = Assert.Single(
                Driver.Ask(_ => _game.Summons.RequestHeroPickUpTutorialFragmentRewardAsync()) ?? []
            );
            Assert.Equal(
                ((int)ItemIDType.FragmentLuen, 10, ItemRarity.Rare),
                (luen.Item.itemID, luen.Amount, luen.Rarity)
            );
            Driver.Run(0.5f);
            // The fragments of FragmentLuen are counted under PlayerType.Archer.
            Assert.Equal(
                (10, SummonGame.FirstStones - 1),
                (_game.Save.GetFragmentCount(PlayerType.Archer), _game.Stones)
            );
        }
    }

    [Fact]
    public void All_fragments_that_a_draw_shows_are_the_players()
    {
        List<GachaResult> drawn = Driver.Ask(_ => _game.Summons.RequestFragmentGacha(10)) ?? [];
        Driver.Run(0.5f);
        Assert.Equal((10, SummonGame.FirstStones - 10), (drawn.Count, _game.Stones));
        // Each of the ten rows has an amount of its own, so amounts are added up and not rows
        // counted.
        Assert.Equal(
            drawn.Sum(static row => row.Amount),
            Enumerable.Range(0, (int)PlayerType.Total).Sum(hero => _game.Save.GetFragmentCount((PlayerType)hero))
        );
    }

    [Fact]
    public void A_piece_of_the_week_is_refused_before_enough_draws_and_another_piece_always()
    {
        // Asked twice, because the first refusal must not change the second answer.
        for (int i = 0; i < 2; i++)
            Assert.Equal((false, "ERR_PICKUP_EVENT_NOT_READY"), Choose(PieceOfWeek));
        // There are too few draws for this piece as well, but the answer names the pool. So the
        // piece is looked at before the count.
        Assert.Equal((false, "ERR_ITEM_NOT_IN_ACTIVE_POOL"), Choose(10001));
    }

    [Fact]
    public void A_choice_that_was_never_answered_keeps_its_key()
    {
        Driver.Server.IsCut = true;
        Assert.Equal((false, "ERR_NO_RESPONSE"), Choose(PieceOfWeek));
        // The server may have heard of the choice or not. With the key kept beside the piece, the
        // same choice can be repeated as the same one.
        Assert.True(GachaPendingOpStore.HasPendingKey("claimPickupEvent", $"{PieceOfWeek}"));
    }

    /// <summary>
    /// The choice changes with time, so the piece is looked up for the present moment of the game.
    /// </summary>
    int PieceOfWeek => Driver.Content.Get<SummonOdds>(SummonOdds.ResourceName).choice.At(DailyResetPolicy.NowUtcMs)[0];

    (bool, string?) Choose(int piece)
    {
        ClaimEquipmentPickupEventResultDto answer = Driver.Ask(_ =>
            _game.Summons.ClaimEquipmentPickupEventAsync(piece)
        );
        return (answer.Success, answer.Error);
    }

    /// <summary>A server that takes 45 seconds for each draw.</summary>
    public class SlowBox : DispatchProxy
    {
        /// <summary>
        /// Create makes the proxy without arguments, so Before sets this right afterwards, ahead of
        /// any call.
        /// </summary>
        IGachaBackendClient _real = null;

        public static IGachaBackendClient Before(IGachaBackendClient real)
        {
            // The object made here is both the interface that the game calls and a SlowBox, which
            // is why the cast below works.
            IGachaBackendClient slow = Create<IGachaBackendClient, SlowBox>();
            ((SlowBox)slow)._real = real;
            return slow;
        }

        /// <summary>
        /// Each call of the interface comes through here. Only RollAsync is slowed down, and the
        /// others go straight to the real client.
        /// </summary>
        protected override object? Invoke(MethodInfo? asked, object?[]? with) =>
            asked.Name == nameof(IGachaBackendClient.RollAsync)
                ? Roll((GachaRollRequest)with[0])
                : asked.Invoke(_real, with);

        async Task<GachaRollResponse> Roll(GachaRollRequest request)
        {
            // The delay follows the clock of the game, so the driver steps through it and the test
            // needn't wait 45 real seconds.
            await Task.Delay(TimeSpan.FromSeconds(45), Engine.Game.Current.Clock);
            // The caller's token isn't handed on. A press that has given up therefore doesn't stop
            // the draw, and the late reward still comes.
            return await _real.RollAsync(request, CancellationToken.None);
        }
    }
}
