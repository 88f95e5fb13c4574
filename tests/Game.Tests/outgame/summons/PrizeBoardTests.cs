/*
 * Plays the prize board through a driven game and a server of its own: stones are bought, the
 * board is opened, and the checks compare what the board shows with the stones, drawn prizes and
 * quest progress behind it. Most tests begin with Open, which sets up the quest, buys stones
 * through Buy, reads the boards and waits for their progress. ShowDoor does the reading for the
 * tests of the camp. The field _game starts with ordinary content, and a test that needs other
 * content, files or clock disposes it and puts another game in its place before going on.
 */
using Engine;
using OutGame.Auth;
using Xunit;
using static GachaManager;

/// <summary>The board of prizes, drawn from as a player does it, with the real server.</summary>
public sealed class PrizeBoardTests : IDisposable
{
    /// <summary>
    /// The name by which the server knows a draw. It limits a disturbance to draws and picks them
    /// out of the recorded calls.
    /// </summary>
    const string Function = "gameGachaDrawDimensionSummon";

    /// <summary>
    /// The player has star gems for 25 stones. In the usual content the hero never comes, in the lucky one at once.
    /// </summary>
    static readonly Lazy<Content> _usual = new(static () => Make(heroAtOnce: false)),
        _lucky = new(static () => Make(heroAtOnce: true));

    /// <summary>
    /// xUnit makes a new instance for each test, so each one begins with a new game. Only the
    /// content behind it is shared.
    /// </summary>
    SummonGame _game = new("ground", content: _usual.Value);

    /// <summary>The server of a test that needs one for several games, or with a clock of its own.</summary>
    OwnServer? _server;

    GameDriver Driver => _game.Driver;
    ShopManager Shop => Driver.Find<ShopManager>();
    DimensionSummonPopupUI Board => Popups.Get<DimensionSummonPopupUI>();
    int Stones => _game.Have(ItemIDType.PickupCatalystStone);

    /// <summary>How many prizes are gone from the board.</summary>
    int Gone => Shop.GetDrawnCount(Board.CurrentBanner?.Id);

    /// <summary>How far the quest to draw from a board has come.</summary>
    int Quest => Driver.Find<DailyQuestManager>().GetQuestProgress("daily_summon");

    /// <summary>What leads to the board from the camp.</summary>
    static CampGuest Door =>
        Game.Own<CampGuestList>()
            .Present(DailyResetPolicy.NowUtcMs)
            .First(static guest => guest.Subject == CampGuest.Kind.Summon);

    public void Dispose()
    {
        // The game goes first because it may still be using the server.
        _game.Dispose();
        _server?.Dispose();
    }

    [Fact]
    public void A_draw_shows_its_light_at_once_and_takes_one_prize_away()
    {
        // Five stones pay for the first draw at a price of one, and all nine slots are lit while
        // nothing is drawn.
        Open(5);
        Assert.Equal(
            ("Draw  <sprite=icons/catalyst-stone> 1", 9, true),
            (Board.summonText.Value, Board.light.slots.Count(static slot => slot.Object.IsOn), Board.buttons.IsActive)
        );
        // The answer takes half a second, so the look after 0.3 seconds comes before it.
        Driver.Server.DelaySeconds = 0.5;
        double pressed = Driver.Game.Clock.RealTime;
        Driver.Click(Board.summonButton);
        Driver.Run(0.3f);
        // Nothing can be pressed, and the answer isn't there yet.
        Assert.Equal(
            (false, 1, 5),
            (
                Board.buttons.IsActive,
                Board.light.slots.Count(static slot => slot.highlight is { IsActive: true, alpha: 1 }),
                Stones
            )
        );
        // Escape must not close the board while a draw is under way.
        Driver.Press(Key.Escape);
        Assert.True(Board.IsOpen);
        RewardPopup won = Popups.Get<RewardPopup>();
        Driver.StepUntil(() => won.IsOpen, maxSeconds: 6);
        // The prize comes about three seconds after the press, with the half second of waiting for
        // the server included in that time.
        Assert.InRange(Driver.Game.Clock.RealTime - pressed, 2.9, 3.2);
        Driver.Run(0.5f);
        Driver.Press(Key.Escape);
        Driver.Run(0.5f);
        // One draw at a price of one leaves 5 - 1 = 4 stones, one prize gone and one step of the
        // quest. The buttons work again and no highlight is left over.
        Assert.Equal(
            (4, 1, 1, true, false),
            (Stones, Gone, Quest, Board.buttons.IsActive, Board.light.slots.Any(static slot => slot.highlight.IsActive))
        );
        Assert.Single(Board.light.slots, static slot => slot.drawnCover.IsActive && !slot.thing.IsActive);
        Assert.Equal("Draw  <sprite=icons/catalyst-stone> 1", Board.summonText.Value);
    }

    [Fact]
    public void The_hero_brings_the_next_board_behind_a_flash()
    {
        // Content is fixed when a game starts, so the ordinary game is replaced by one in which
        // each chance is 1.
        _game.Dispose();
        _game = new("ground", content: _lucky.Value);
        Open(3);
        // With two prizes already gone, the change to the next board can be seen as a fall of the
        // count from 2 to 0.
        Shop.ApplyDimensionSummonProgress(Board.CurrentBanner.Id, [0, 1]);
        Driver.Click(Board.summonButton);
        RewardPopup won = Popups.Get<RewardPopup>();
        Driver.StepUntil(() => won.IsOpen, maxSeconds: 6);
        Driver.Run(2);
        // While the reward is open, the old board stays as it was, with its buttons off. The next
        // board waits until the reward is closed.
        Assert.Equal((2, false), (Gone, Board.buttons.IsActive));
        Driver.Press(Key.Escape);
        Driver.StepUntil(() => Board.flash.cover.IsActive, maxSeconds: 3);
        // All nine slots are covered although the count is still 2, so the covers belong to the
        // show and not to the count.
        Assert.Equal((2, 9), (Gone, Board.light.slots.Count(static slot => slot.drawnCover.IsActive)));
        // The count falls to 0 while the flash is nearly opaque, which hides the exchange of the
        // boards from the player.
        Driver.StepUntil(() => Gone == 0, maxSeconds: 1);
        Assert.True(Board.flash.cover.tint is { R: > 0.99f, G: > 0.95f, A: > 0.95f });
        Driver.Run(0.6f);
        // The two kinds of fragments are added up, so the check for 50 holds whichever of the two
        // heroes the board has.
        Assert.Equal(
            (false, 0, true, 50),
            (
                Board.flash.cover.IsActive,
                Board.light.slots.Count(static slot => slot.drawnCover.IsActive),
                Board.buttons.IsActive,
                _game.Have(ItemIDType.FragmentKaen) + _game.Have(ItemIDType.FragmentKaron)
            )
        );
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_lost_answer_is_told_by_the_next_press_and_paid_once(bool isRestarted)
    {
        // The files, the clock and the server are made outside the games, so that a restarted game
        // finds what the first one saved and the server still knows the first draw.
        var files = new ForgetfulFiles();
        var clock = new WallClock(new(2026, 8, 5, 3, 0, 0, TimeSpan.Zero));
        _server = new(clock, _usual.Value);
        Start();
        Open(5);
        // Only draws are disturbed, and only one answer is lost. Purchases and the second press
        // get through.
        Driver.Server.Troubled = [Function];
        Driver.Server.LostAnswers = 1;
        Driver.Click(Board.summonButton);
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 60);
        // Without an answer the game can't count the draw, so the board and the quest stay at 0.
        Assert.Equal(
            ("The server isn't answering. Press again: you'll only pay once.", 0, 0),
            (Driver.Message, Gone, Quest)
        );
        if (isRestarted)
        {
            // Saving has to be finished before Start disposes the game, or the restarted one might
            // not find the note of the open draw.
            Driver.FinishSaving();
            Start();
            // No stones are bought this time, so the player goes on with those of the first game.
            Open(0);
        }
        Driver.Run(3);
        Driver.Click(Board.summonButton);
        RewardPopup won = Popups.Get<RewardPopup>();
        Driver.StepUntil(() => won.IsOpen, maxSeconds: 10);
        Driver.Run(1);
        // Two presses cost one stone together: 5 - 1 = 4, with one prize gone and one step of the
        // quest.
        Assert.Equal((4, 1, 1), (Stones, Gone, Quest));
        // Once the prize is there the note of the open draw has to be gone, or a later press would
        // be taken for the old one.
        Assert.False(HasPendingDimensionSummonRecovery(Board.CurrentBanner.Id));

        // Also serves for the first game, where it replaces the one that the field made. The new
        // game takes over the same files, server and clock.
        void Start()
        {
            _game.Dispose();
            // The clock goes on from its beginning plus the time of the new game, and must not fall back.
            clock.Begin += TimeSpan.FromMinutes(10);
            _game = new("ground", files, server: _server, clock: clock);
        }
    }

    /// <summary>The server learns of found crystals later than the player sees them.</summary>
    [Fact]
    public void Crystals_that_were_just_found_pay_for_a_draw()
    {
        _game.Dispose();
        // The content is read anew because it's changed below. Changing the shared one would alter
        // the other tests.
        Content content = Make(heroAtOnce: false);
        // The player starts without crystal stones, so the one found below is the only one that
        // can pay.
        content.Get<Economy>(Economy.ResourceName).newAccount.Remove("CrystalStone");
        foreach (PrizeBoard board in content.All<PrizeBoard>())
        {
            board.paidWith = ItemIDType.CrystalStone;
            // As a prize, one would look like the one that wasn't spent.
            foreach (Prize prize in board.prizes.Where(static prize => prize.item == ItemIDType.CrystalStone))
                prize.item = ItemIDType.Chocolate;
        }
        _game = new("ground", content: content);
        Open(0);
        Driver.Server.DelaySeconds = 0.5;
        // Both changes are made on the device first, and the draw is pressed at once. With half a
        // second of delay the server can't have answered them by then.
        Assert.True(_game.Purse.TrySpendSatietyLocalFirstForRun(10, (int)PlayerType.Warrior, "run", false, 1, 1));
        Assert.True(_game.Purse.TryModifyCurrencyLocalFirst("CrystalStone", 1, "found", null));
        Driver.Click(Board.summonButton);
        // The found stone is spent, 0 + 1 - 1 = 0, and one prize is gone.
        Driver.StepUntil(() => (Gone, _game.Stones) == (1, 0), maxSeconds: 10);
    }

    /// <summary>The prize is the player's all the same.</summary>
    [Fact]
    public void Whoever_leaves_during_a_draw_finds_its_prize_gone_from_the_board()
    {
        Open(5);
        // The id is kept because the count is asked for after the board has been closed.
        string board = Board.CurrentBanner.Id;
        // The answer takes a second and the board closes after half of it, so the draw ends with
        // no board to show it.
        Driver.Server.DelaySeconds = 1;
        Driver.Click(Board.summonButton);
        Driver.Run(0.5f);
        Board.Close();
        Driver.Run(3);
        // The prize counts as drawn, but no reward opens over whatever the player went on to.
        Assert.Equal((1, false, false), (Shop.GetDrawnCount(board), Board.IsOpen, Popups.Get<RewardPopup>().IsOpen));
        Assert.Equal((4, 1), (Stones, Quest));
    }

    [Fact]
    public void Who_surely_has_too_few_stones_is_offered_the_rest()
    {
        // With four prizes gone the next draw costs three stones, and the player has one.
        Open(1);
        Shop.ApplyDimensionSummonProgress(Board.CurrentBanner.Id, [0, 1, 2, 3]);
        Assert.Equal("Draw  <sprite=icons/catalyst-stone> <style=too-few>3</style>", Board.summonText.Value);
        // Counted beforehand, so that the check below proves that this press sent no draw to the
        // server.
        int asked = Driver.Server.Calls.Count(static call => call.Function == Function);
        // The number of stones is read from the server first. The refusal without asking is for a
        // number that is known for certain.
        Driver.Ask(static _ => PickupCatalystConfidence.RefreshFromAuthoritativeReadAsync());
        Driver.Click(Board.summonButton);
        Driver.Run(0.6f);
        // The exchange is opened for just what is missing: 3 - 1 = 2.
        Assert.Equal(
            ("You don't have enough catalyst stones.", true, 2, asked),
            (
                Driver.Message,
                Popups.Get<ExchangeConfirmPopupUI>().IsOpen,
                Popups.Get<ExchangeConfirmPopupUI>().Quantity,
                Driver.Server.Calls.Count(static call => call.Function == Function)
            )
        );
    }

    [Fact]
    public void Its_door_in_the_camp_wears_a_dot_as_long_as_a_draw_can_be_paid()
    {
        ShowDoor();
        // A board not yet looked at is new, but without a stone there's no dot.
        Assert.Equal((true, false), (Door.IsNew, Door.HasNews));
        Buy(1);
        // One stone pays for the first draw, which costs one.
        Assert.Equal((true, true), (Door.IsNew, Door.HasNews));
        // Opening the door ends the newness only. The dot depends on the stones and stays.
        Door.Open();
        Assert.Equal((false, true), (Door.IsNew, Door.HasNews));
        // After two draws the next one costs two stones.
        Shop.ApplyDimensionSummonProgress(Shop.GetActiveDimensionBanner().Id, [0, 1]);
        Assert.False(Door.HasNews);
    }

    [Fact]
    public void Its_door_in_the_camp_is_named_in_the_players_language_and_after_no_wrong_hero()
    {
        ShowDoor();
        string title = Door.Title;
        Game.Of<Texts>().Language = "ko";
        Assert.NotEqual(title, Door.Title);
        // The server may already have a hero whom this version doesn't know.
        PrizeBoardGuests.Show([
            new()
            {
                Id = "new",
                Enabled = true,
                CharacterType = "Newcomer",
            },
        ]);
        // An unknown hero leaves the door with its general title, with no name in it.
        Assert.Equal(Game.Of<Texts>().Get("camp.summon"), Door.Title);
    }

    [Fact]
    public void After_the_last_day_of_a_board_the_shop_shows_the_next()
    {
        _game.Dispose();
        var clock = new WallClock(new(2026, 8, 5, 3, 0, 0, TimeSpan.Zero));
        _server = new(clock, _usual.Value);
        _game = new("ground", server: _server, clock: clock);
        // The boards are read once before the clock moves, so that there is an old board to be
        // replaced.
        Driver.Ask(_ => Shop.RefreshDimensionSummonConfigAsync(forceRefresh: false));
        string? first = Shop.GetActiveDimensionBanner()?.Id;
        clock.Begin += TimeSpan.FromDays(15);
        Popups.Open<ShopUI>();
        // It isn't enough that the old board has gone: another one has to be active, and it must
        // not have ended.
        Driver.StepUntil(
            () => Shop.GetActiveDimensionBanner() is { } next && next.Id != first && !next.IsExpired(),
            maxSeconds: 10
        );
    }

    [Fact]
    public void Whoever_is_in_the_shop_when_the_line_comes_back_finds_the_boards_there()
    {
        Driver.Server.IsCut = true;
        Popups.Open<ShopUI>();
        // The reading fails with the line cut, which leaves the boards unfetched.
        Driver.Ask(_ => Shop.Boards.Read(force: false));
        Assert.False(Shop.Boards.IsFetched);
        Driver.Server.IsCut = false;
        // Nothing here asks again, so the open shop has to try by itself.
        Driver.StepUntil(() => Shop.Boards.IsFetched, maxSeconds: 60);
    }

    [Fact]
    public void A_board_that_has_ended_stays_locked_whatever_changes()
    {
        Open(0);
        Driver.Press(Key.Escape);
        Driver.Run(1);
        DimensionBannerData board = Shop.GetActiveDimensionBanner();
        // The same board is opened again with an end three seconds from now. The end is in seconds
        // while the clock gives milliseconds, hence the division by 1000.
        Driver
            .Find<PopupCanvasManager>()
            .OpenDimensionSummonPopup(
                new()
                {
                    Id = board.Id,
                    Enabled = true,
                    Pool = board.Pool,
                    EndUtc = DailyResetPolicy.NowUtcMs / 1000 + 3,
                }
            );
        Driver.Run(1);
        Assert.True(Board.summonButton.isPressable);
        Driver.StepUntil(() => !Board.summonButton.isPressable, maxSeconds: 3);
        // New progress makes the board refresh itself, and that must not unlock the button of an
        // ended board.
        Shop.ApplyDimensionSummonProgress(board.Id, [0]);
        Assert.False(Board.summonButton.isPressable);
    }

    [Fact]
    public void A_board_without_an_end_and_with_a_hero_whom_nobody_knows_shows_neither()
    {
        Open(0);
        // Single also checks that exactly one slot holds a figure.
        FigureImage middle = Board
            .light.slots.Select(static slot => slot.mainCharacterImage)
            .OfType<FigureImage>()
            .Single();
        Assert.True(middle.IsActive);
        Assert.EndsWith("left", Board.timerText.Value);
        Driver.Press(Key.Escape);
        Driver.Run(1);
        // No end is given, and the hero's name matches nobody. The title falls back to the name as
        // it came, and the figure is hidden.
        Driver
            .Find<PopupCanvasManager>()
            .OpenDimensionSummonPopup(
                new()
                {
                    Id = "next",
                    CharacterType = "Somebody",
                    Pool = Shop.GetActiveDimensionBanner().Pool,
                }
            );
        Driver.Run(0.6f);
        Assert.Equal(
            ("Somebody", false, "Always available"),
            (Board.titleText.Value, middle.IsActive, Board.timerText.Value)
        );
    }

    /// <summary>
    /// Follows one number through forgetting, recording and reading. Each step builds on the state
    /// that the one before it left, so their order matters.
    /// </summary>
    [Fact]
    public void The_number_of_stones_is_trusted_until_anything_may_have_changed_it()
    {
        Buy(5);
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        Assert.Equal((true, 5), Known());
        PickupCatalystConfidence.Invalidate();
        Assert.Equal((false, 0), Known());
        // After the number was forgotten, a single report isn't enough. Only a full reading brings
        // it back, and it gives 5, not the reported 4.
        PickupCatalystConfidence.RecordServerExact(4, account);
        Assert.Equal((false, 0), Known());
        Assert.Equal(
            (true, (true, 5)),
            (Driver.Ask(static _ => PickupCatalystConfidence.RefreshFromAuthoritativeReadAsync()), Known())
        );
        // The delay keeps the reading under way while the number is forgotten. Its result is then
        // out of date, so it reports false.
        Driver.Server.DelaySeconds = 0.2;
        Task<bool> read = PickupCatalystConfidence.RefreshFromAuthoritativeReadAsync();
        PickupCatalystConfidence.Invalidate();
        Assert.False(Driver.Ask(_ => read));
        // While a change is under way, even an exact number from the server isn't taken.
        PickupCatalystConfidence.BeginMutation();
        PickupCatalystConfidence.RecordServerExact(5, account);
        Assert.Equal((false, 0), Known());
        // One end more than there were beginnings must do no harm: the next exact number is taken
        // again.
        PickupCatalystConfidence.EndMutation();
        PickupCatalystConfidence.EndMutation();
        PickupCatalystConfidence.RecordServerExact(5, account);
        Assert.Equal((true, 5), Known());

        // A tuple is filled from left to right, so the call has set count before it's read.
        static (bool, int) Known() => (PickupCatalystConfidence.TryGetKnownCount(out int count), count);
    }

    /// <summary>
    /// Reads content of its own on each call, so the two variants don't influence each other. 2500
    /// star gems are the price of 25 stones.
    /// </summary>
    static Content Make(bool heroAtOnce)
    {
        Content content = SteadyContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["StarGem"] = 2500;
        foreach (PrizeBoard board in content.All<PrizeBoard>())
            board.chances = [.. board.chances.Select(_ => heroAtOnce ? 1.0 : 0)];
        return content;
    }

    /// <summary>
    /// Reads the boards and then the player's progress on them, since the door's title, newness and
    /// dot come from both.
    /// </summary>
    void ShowDoor()
    {
        Driver.Open<CampDoors>();
        Driver.Run(0.1f);
        Driver.Ask(async _ =>
        {
            await Shop.RefreshDimensionSummonConfigAsync(forceRefresh: true);
            await Shop.RefreshDimensionSummonProgressAsync();
        });
    }

    /// <summary>Opens the board for a player with so many stones and the quest to draw from it.</summary>
    void Open(int stones)
    {
        DailyQuestManager quests = Driver.Find<DailyQuestManager>();
        // The day has to be the current one and the quest among those selected, so that a draw can
        // count for it.
        quests.InitializeWithServerState(
            new() { currentDate = quests.CurrentDailyId, selectedQuests = ["daily_summon"] }
        );
        if (stones > 0)
            Buy(stones);
        // The boards have to be there before the active one can be handed to the popup.
        Driver.Ask(_ => Shop.RefreshDimensionSummonConfigAsync(forceRefresh: true));
        Driver.Find<PopupCanvasManager>().OpenDimensionSummonPopup(Shop.GetActiveDimensionBanner());
        // Tests change the progress themselves after this, so the first reading has to be over.
        Driver.StepUntil(() => Shop.DimensionSummonProgressFetched, maxSeconds: 5);
        Driver.Run(0.6f);
    }

    /// <summary>
    /// A failed purchase ends the test here, and not later in a check that seems to be about
    /// something else.
    /// </summary>
    void Buy(int stones) => Assert.True(Driver.Ask(_ => Shop.PurchaseShopItemAsync("PickupCatalystStone", stones)));
}
