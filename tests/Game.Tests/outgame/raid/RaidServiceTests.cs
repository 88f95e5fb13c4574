/*
 * Checks how the border service shares, keeps and drops the answers of its server, and what the
 * camp and the popups make of them. Each test runs the game by a driver and puts Border in the
 * place of the real client. A question to it stays open in Asked until Answer completes it by its
 * index, so a test decides the order and the time of the answers. A test therefore asks first and
 * answers afterwards, and time passes only while the driver runs.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>What the game knows of a season at the border, with a server that answers when the test wants it.</summary>
public sealed class RaidServiceTests : IDisposable
{
    /// <summary>The coin of the first season, as the server names it.</summary>
    const string Coin = "2039";

    /// <summary>How many coins the daily bonus brings.</summary>
    const int Bonus = 30;
    readonly GameDriver _driver = GameDriver.Start();
    readonly Border _server = new();

    /// <summary>
    /// The fake server is put in after signing in, so from here on the questions about the season
    /// end up in its list.
    /// </summary>
    public RaidServiceTests()
    {
        _driver.SignIn("somebody");
        BackendClients.SetBorderBlockade(_server);
    }

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Two callers ask without force while nothing is cached, so one question goes out for both.
    /// The token of the first caller ends only his own waiting, not the shared question.
    /// </summary>
    [Fact]
    public void All_who_ask_share_one_question_and_who_gives_up_ends_it_for_nobody()
    {
        using var impatient = new CancellationTokenSource();
        Task<BorderBlockadeGetActiveEventsResponse?> first = Raid.GetActiveEventsAsync(false, impatient.Token),
            second = Ask(false);
        impatient.Cancel();
        _driver.Run(0.1f);
        // Whoever gives up gets null instead of an exception, and his task ends although the
        // server hasn't answered yet.
        Assert.Equal((1, true, null), (_server.Asked.Count, first.IsCompleted, Of(first)));
        Answer(0, balance: 7);
        Assert.Equal(7, Of(second)?.seasons[0].rewardBalance);
        // A later caller gets the very same object from the cache, so the server still has a
        // single question.
        Assert.Same(Of(second), Of(Ask(false)));
        Assert.Single(_server.Asked);
    }

    /// <summary>
    /// A forced question doesn't join the one that is under way, so two are open at once. The newer
    /// one is answered first with 2, and the older answer of 1 must replace it for neither caller.
    /// </summary>
    [Fact]
    public void An_older_answer_that_comes_later_is_dropped()
    {
        Task<BorderBlockadeGetActiveEventsResponse?> old = Ask(false),
            forced = Ask(true);
        Answer(1, balance: 2);
        Answer(0, balance: 1);
        Assert.Equal((2, 2), (Of(old)?.seasons[0].rewardBalance, Of(forced)?.seasons[0].rewardBalance));
    }

    [Fact]
    public void Who_waits_while_the_overview_is_forgotten_gets_a_newer_answer()
    {
        Task<BorderBlockadeGetActiveEventsResponse?> late = Ask(true);
        // Forgetting the overview also makes the question under way worthless, since its answer
        // may describe the time before.
        Raid.InvalidateOverview();
        Answer(0, balance: 3);
        // The first answer is neither cached nor handed on. The service has asked again by itself
        // instead, which is why a second question can be answered below.
        Assert.Equal((false, null), (late.IsCompleted, Raid.PeekCachedOverview(allowStale: true)));
        Answer(1, balance: 4);
        Assert.Equal(4, Of(late)?.seasons[0].rewardBalance);
    }

    /// <summary>
    /// What counts is when the question was asked, not which balance is higher. The 100 was asked
    /// for before 120 was confirmed and loses. The 90 was asked for afterwards and wins, though it
    /// is lower.
    /// </summary>
    [Fact]
    public void A_balance_that_was_confirmed_meanwhile_is_newer_than_the_answer()
    {
        Ask(false);
        Raid.ApplyConfirmedRewardBalance(Coin, 120);
        Answer(0, balance: 100);
        Assert.Equal(120, Coins);
        Ask(true);
        Answer(1, balance: 90);
        Assert.Equal(90, Coins);
    }

    /// <summary>
    /// An answer is fresh for 60 seconds or until its season ends, whichever comes first. A season
    /// that is already over, as with -5, sets no shorter time, or each look at it would ask the
    /// server again.
    /// </summary>
    [Theory]
    // Here 0 stands for a season without an end.
    [InlineData(0, 60)]
    [InlineData(10, 10)]
    [InlineData(90, 60)]
    [InlineData(-5, 60)]
    public void An_answer_serves_for_a_minute_and_no_longer_than_its_season(int seasonSeconds, int servesSeconds)
    {
        Ask(true);
        Answer(0, endsAfter: seasonSeconds);
        // Answer has already run for 0.1 seconds, so this looks at 59.1 seconds for a minute, and
        // the next look is at 60.2.
        _driver.Run(servesSeconds - 1);
        Assert.True(Raid.HasUsableCachedOverview(allowStale: false));
        _driver.Run(1.1f);
        Assert.Equal(
            (false, true),
            (Raid.HasUsableCachedOverview(allowStale: false), Raid.HasUsableCachedOverview(allowStale: true))
        );
    }

    /// <summary>
    /// The result is the highest of 2, what the server told and one more than was cleared, but at
    /// most 5. So 3 cleared opens 4, 6 cleared would open 7 and is cut to 5, and so is a told 9.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 2)]
    [InlineData(0, 1, 2)]
    [InlineData(0, 3, 4)]
    [InlineData(0, 6, 5)]
    [InlineData(9, 0, 5)]
    public void Easy_and_normal_are_always_open(int told, int cleared, int open)
    {
        Ask(false);
        Answer(0, open: told, cleared: cleared);
        Assert.Equal(open, Season.nextEnterableDifficulty);
    }

    [Fact]
    public void A_bonus_counts_once_the_server_agrees_unless_a_newer_balance_is_known()
    {
        Ask(false);
        Answer(0, balance: 50);
        // The refusal is ready before the claim is made, so the claim ends at once. It must change
        // neither the balance nor the offer.
        _server.Bonus.SetResult(new() { error = "no" });
        _driver.Ask(static _ => Raid.ClaimDailyBonusAsync("event", Token));
        Assert.Equal((50, true), (Season.rewardBalance, Season.dailyBonusClaimable));
        // A completed source can't take a second result, so the next claim needs a new one.
        _server.Bonus = new();
        Task<BorderBlockadeClaimDailyBonusResponse?> claim = Raid.ClaimDailyBonusAsync("event", Token);
        // While the claim is open, nothing is counted in advance.
        Assert.Equal((50, true), (Coins, Season.dailyBonusClaimable));
        // The key is made of the season and the day without hyphens, so a repeated claim on the
        // same day carries the same key and the server can recognize it.
        Assert.Equal(
            $"bb:daily:event:{DailyResetPolicy.DayKey().Replace("-", "", StringComparison.Ordinal)}",
            _server.BonusKey
        );
        // This balance arrives while the claim is under way. The answer to the claim then says 80,
        // which is older and may not replace the 500, but the bonus still counts as taken.
        Raid.ApplyConfirmedRewardBalance(Coin, 500);
        _server.Bonus.SetResult(
            new()
            {
                ok = true,
                rewardItemId = Coin,
                rewardBalance = 50 + Bonus,
            }
        );
        _driver.StepUntil(() => claim.IsCompleted, 1);
        Assert.Equal((500, false), (Coins, Season.dailyBonusClaimable));
    }

    /// <summary>
    /// The dot follows the bonus in the latest answer. The second question is forced, since the
    /// first answer is still fresh and would be served from the cache.
    /// </summary>
    [Fact]
    public void Its_door_stands_in_the_camp_with_a_dot_while_there_is_a_bonus()
    {
        _driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Ask(false);
        Answer(0);
        CampGuest door = Assert.Single(Game.Own<CampGuestList>().Present(0));
        Assert.Equal((CampGuest.Kind.Raid, true), (door.Subject, door.HasNews));
        Ask(true);
        Answer(1, hasBonus: false);
        Assert.False(Assert.Single(Game.Own<CampGuestList>().Present(0)).HasNews);
    }

    [Fact]
    public void Its_door_in_the_camp_changes_its_language_with_the_game()
    {
        _driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Ask(false);
        Answer(0);
        string before = Assert.Single(Game.Own<CampGuestList>().Present(0)).Title;
        Game.Of<Texts>().Language = "de";
        string now = Assert.Single(Game.Own<CampGuestList>().Present(0)).Title;
        // The second half makes sure that the two languages differ, for otherwise a title that was
        // kept from before would pass too.
        Assert.Equal((Game.Of<Texts>().Get("camp.raid"), false), (now, now == before));
    }

    [Fact]
    public void The_gift_of_a_bonus_opens_once_the_server_agrees()
    {
        Ask(false);
        Answer(0, balance: 50);
        BorderBlockadePopupController.OpenCalamityRewardPopup();
        BorderBlockadeRewardPopupUI popup = Popups.Get<BorderBlockadeRewardPopupUI>();
        _driver.Run(0.5f);
        _driver.Click(popup.dailyBonus.claim);
        _driver.Run(0.3f);
        // The server hasn't answered yet, so the button waits, the old balance stays and no gift
        // is shown.
        Assert.Equal(
            ("50", true, false),
            (popup.balanceText.Value, popup.dailyBonus.claim.IsWaiting, Popups.Get<RewardPopup>().IsOpen)
        );
        _server.Bonus.SetResult(
            new()
            {
                ok = true,
                eventId = "event",
                rewardItemId = Coin,
                rewardBalance = 50 + Bonus,
                grantedAmount = Bonus,
            }
        );
        _driver.Run(0.3f);
        Assert.Equal(
            ($"{50 + Bonus}", false, true),
            (popup.balanceText.Value, popup.dailyBonus.claim.IsActive, Popups.Get<RewardPopup>().IsOpen)
        );
    }

    /// <summary>
    /// The refusal makes the game ask for the season anew, and only that second answer turns the
    /// button into the sign that the bonus was taken. Without the new question, Answer would find
    /// nothing at index 1.
    /// </summary>
    [Fact]
    public void A_bonus_that_was_taken_on_another_device_is_not_offered_again()
    {
        Ask(false);
        Answer(0);
        BorderBlockadePopupController.OpenCalamityRewardPopup();
        BorderBlockadeRewardPopupUI popup = Popups.Get<BorderBlockadeRewardPopupUI>();
        _driver.Run(0.5f);
        _driver.Click(popup.dailyBonus.claim);
        Assert.Single(_server.Asked);
        _server.Bonus.SetResult(new() { error = "ERR_LIMIT_REACHED" });
        _driver.Run(0.3f);
        Answer(1, hasBonus: false);
        Assert.Equal((false, true), (popup.dailyBonus.claim.IsActive, popup.dailyBonus.taken.Object.IsActive));
    }

    /// <summary>Prizes with a frame or an item that the game doesn't know are left out.</summary>
    [Fact]
    public void Later_seasons_ask_the_server_for_their_prizes()
    {
        // The config keeps the id of the first season, so that the usual answer finds it. Its
        // presentation is that of a later season and asks for the prizes of the server.
        BorderBlockadeSeasonPresentation look = new() { useConfiguredFrameRewards = true, seasonNumber = 2 };
        Raid.SetRegistry(new() { seasons = [new() { configId = "border_blockade_season_1", presentation = look }] });
        _server.Prizes = new()
        {
            ok = true,
            configured = true,
            eventId = "event",
            tiers =
            [
                new()
                {
                    // Tiers are matched without regard to case, so this one becomes Gold and is
                    // the only one to be shown. Karma falls out for its frame and Silver for its
                    // second item, each as a whole, although the coin in them is known.
                    tier = "gold",
                    frameIds = ["raid_season_1_gold"],
                    items = [new() { id = Coin, count = 7 }],
                },
                new()
                {
                    tier = "Karma",
                    frameIds = ["unknown"],
                    items = [new() { id = Coin, count = 7 }],
                },
                new()
                {
                    tier = "Silver",
                    items = [new() { id = Coin, count = 7 }, new() { id = "nothing", count = 1 }],
                },
            ],
        };
        Ask(false);
        Answer(0);
        BorderBlockadePopupController.OpenCalamityRewardPopup();
        BorderBlockadeRewardPopupUI popup = Popups.Get<BorderBlockadeRewardPopupUI>();
        _driver.Run(0.5f);
        Assert.Equal(
            "Gold x7 frames/blockade-1",
            string.Join(
                " ",
                popup
                    .seasonRewardRows.Where(static row => row.Object.IsOn)
                    .Select(static row => $"{row.tier} {row.amountText.Value} {row.look.frameImage.picture?.Name}")
            )
        );
    }

    [Fact]
    public void No_two_prizes_share_the_picture_of_a_frame()
    {
        List<string> frames =
        [
            .. _driver
                .Content.All<BorderBlockadeSeasonConfig>()
                .SelectMany(static season => season.presentation.rankingRewards)
                .SelectMany(static tier => tier.rewards)
                .Select(static reward => reward.profileFrameId)
                .Where(static frame => frame.Length > 0),
        ];
        // An empty list would have no doubles either and prove nothing.
        Assert.NotEmpty(frames);
        // DistinctBy keeps the first frame of each picture in its place, so both lists are equal
        // only if no picture comes twice. A frame that is listed for two prizes fails as well.
        Assert.Equal(
            frames,
            frames.DistinctBy(static frame =>
                ProfileFrameRegistry.TryGetServerOwnedSprite(frame, out Picture? picture) ? picture.Name : ""
            )
        );
    }

    /// <summary>
    /// The number of the season in the answer chooses the config, and with it both the picture and
    /// the number in the texts.
    /// </summary>
    [Fact]
    public void A_tap_on_a_frame_tells_of_which_season_it_is()
    {
        Ask(false);
        Answer(0, season: 2);
        BorderBlockadePopupController.OpenCalamityRewardPopup();
        _driver.Run(0.5f);
        RaidTierRow best = Popups
            .Get<BorderBlockadeRewardPopupUI>()
            .seasonRewardRows.Single(static row => row.tier == BorderBlockadeRewardTier.Karma);
        Assert.Equal("frames/blockade-snow", best.look.frameImage.picture?.Name);
        _driver.Click(best.frame);
        _driver.Run(0.3f);
        ItemSubPopupUI about = Popups.Get<ItemSubPopupUI>();
        Texts texts = Game.Of<Texts>();
        Assert.Equal(
            (texts.Format("UI_Frame_BoundaryBlockade_Karma_Name", 2), texts.Format("UI_Frame_Raid_Karma_Condition", 2)),
            (about.itemNameText.Value, about.descriptionText.Value)
        );
        Assert.Equal((true, texts.Get("profile_title")), (about.useText.Object.IsOn, about.useText.Value));
    }

    /// <summary>
    /// Nobody asks here after the first time. At 9.1 seconds the season still runs, and at 11.1 it
    /// is over, so the door is gone and the service has sent the second question itself.
    /// </summary>
    [Fact]
    public void When_a_season_ends_the_next_one_finds_its_door_in_the_camp()
    {
        _driver.Open<CampDoors>().Show(9);
        Ask(false);
        Answer(0, endsAfter: 10);
        _driver.Run(9);
        Assert.Equal((true, 1), (HasDoor(), _server.Asked.Count));
        _driver.Run(2);
        Assert.Equal((false, 2), (HasDoor(), _server.Asked.Count));
        Answer(1, endsAfter: 100);
        Assert.True(HasDoor());

        // The list gets the present time, since this season has an end. The tests with an endless
        // season can pass 0.
        static bool HasDoor() =>
            Game.Own<CampGuestList>()
                .Present(DailyResetPolicy.NowUtcMs)
                .Exists(static guest => guest.Subject == CampGuest.Kind.Raid);
    }

    /// <summary>What he changes there shows the season anew each time.</summary>
    [Fact]
    public void When_a_season_ends_its_window_closes_whatever_he_does_there()
    {
        Ask(false);
        Answer(0, endsAfter: 4);
        Popups.Open<BorderBlockadePopup>();
        BorderBlockadePopup window = Popups.Get<BorderBlockadePopup>();
        // These are six seconds for a season of four. Each refresh sets the window up again and
        // may not put off its closing.
        for (int i = 0; i < 60; i++)
        {
            _driver.Run(0.1f);
            if (window.IsOpen)
                window.controller.Refresh();
        }
        Assert.False(window.IsOpen);
    }

    /// <summary>Each hero of the party brings half a minute.</summary>
    [Theory]
    [InlineData(3, 12.3456f, 90_000, 77_654, 12_346)]
    [InlineData(1, 0.0004f, 30_000, 30_000, 0)]
    [InlineData(2, 99, 60_000, 0, 60_000)]
    public void A_victory_is_worth_more_the_more_time_is_left(
        int heroes,
        float secondsLeft,
        int limitMs,
        int takenMs,
        int leftMs
    )
    {
        const long Health = 1_000_000;
        Raid.PendingRun = new()
        {
            config = _driver.Content.All<BorderBlockadeSeasonConfig>().First(),
            party = [.. Enumerable.Range(0, heroes).Select(static hero => (PlayerType)hero)],
            practice = true,
        };
        Assert.True(Raid.TryCapturePendingRunScore(Health, secondsLeft, out BorderBlockadeService.ScoreResult? score));
        // Three heroes have 90,000 ms. Of these, 12.3456 seconds are left, rounded to 12,346 ms,
        // so 77,654 were taken. The bonus is 1,000,000 * 12,346 / 90,000 = 137,177 without its
        // fraction, and the score 1,137,177. More time than the limit is cut to it, so 99 seconds
        // of 60 at most double the score.
        Assert.Equal(
            (limitMs, takenMs, Health * leftMs / limitMs, Health + Health * leftMs / limitMs),
            (score.timeLimitMilliseconds, score.clearTimeMilliseconds, score.timeBonus, score.finalScore)
        );
        // The first score of a fight stays, whatever else is reported of it.
        Assert.False(Raid.TryCapturePendingRunScore(Health, 1, out _));
        // Even a report of failure succeeds and hands out the score of the victory, since a run
        // keeps one result.
        Assert.True(Raid.TryCapturePendingRunFailureScore(out BorderBlockadeService.ScoreResult? same));
        Assert.Same(score, same);
    }

    /// <summary>
    /// The party is checked before the season, so an empty one is refused for itself although its
    /// season doesn't exist either. Four heroes are too many. The server would throw at a begun
    /// run, so these codes come from the game itself.
    /// </summary>
    [Fact]
    public void Nothing_is_asked_for_a_party_that_cannot_go()
    {
        Ask(false);
        Answer(0);
        Assert.Equal(
            ["ERR_PARTY_REQUIRED", "ERR_PARTY_REQUIRED", "ERR_EVENT_NOT_ACTIVE", "ERR_DIFFICULTY_CONFIG_MISSING"],
            [
                Begin([], "none"),
                Begin([PlayerType.Warrior, PlayerType.Mage, PlayerType.Archer, PlayerType.Kaen], "event"),
                Begin([PlayerType.Warrior], "other"),
                Begin([PlayerType.Warrior], "event", BorderBlockadeDifficulty.Nightmare),
            ]
        );
        Assert.Null(Raid.PendingRun);

        string Begin(
            PlayerType[] party,
            string season,
            BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy
        ) => Of(Raid.PrepareRunAsync(season, difficulty, party, practice: false, Token)).error;
    }

    /// <summary>
    /// Read from the items of the player, not from the season, to see that a balance also arrives
    /// there.
    /// </summary>
    static int Coins => ItemManager.Instance.GetItemCount(ItemIDType.BorderBlockadeSeason1Coin);

    static CancellationToken Token => TestContext.Current.CancellationToken;

    static Task<BorderBlockadeGetActiveEventsResponse?> Ask(bool forceRefresh) =>
        Raid.GetActiveEventsAsync(forceRefresh, Token);

    /// <summary>
    /// Lets the driver wait for a task that was started before, so the token it offers has no use
    /// here.
    /// </summary>
    T Of<T>(Task<T> answer) => _driver.Ask(_ => answer);

    /// <summary>
    /// Takes an old answer too, so that a look at the season neither depends on the time nor asks
    /// the server. It needs one answer before it, or there is nothing to peek at.
    /// </summary>
    static BorderBlockadeSeasonStatus Season => Raid.PeekCachedOverview(allowStale: true).seasons[0];

    /// <summary>
    /// Answers the question with this index, counted from 0 in the order of asking. Each can be
    /// answered once, and one that wasn't asked throws, so a call also proves that the question was
    /// sent. The end is given in seconds from now: 0 means no end, and a negative number one that
    /// has passed.
    /// </summary>
    void Answer(
        int question,
        int balance = 0,
        int endsAfter = 0,
        int open = 0,
        int cleared = 0,
        int season = 1,
        bool hasBonus = true
    )
    {
        // One reading serves as the time of the server and as the base of the end, so the season
        // lasts exactly as long as the test says.
        long now = DailyResetPolicy.NowUtcMs;
        _server
            .Asked[question]
            .SetResult(
                new()
                {
                    ok = true,
                    serverNowUtcMs = now,
                    seasonNumber = season,
                    seasons =
                    [
                        new()
                        {
                            eventId = "event",
                            clientConfigId = $"border_blockade_season_{season}",
                            rewardItemId = Coin,
                            rewardBalance = balance,
                            dailyBonusAmount = Bonus,
                            dailyBonusClaimable = hasBonus,
                            endsAtUtcMs = endsAfter == 0 ? 0 : now + endsAfter * 1000,
                            nextEnterableDifficulty = open,
                            highestDifficultyCleared = cleared,
                        },
                    ],
                }
            );
        // The waiting code goes on only while the game runs, so the answer has arrived everywhere
        // when this returns.
        _driver.Run(0.1f);
    }

    /// <summary>
    /// A server whose answers are given by the test. Calls that no test here should reach throw, so
    /// they can't pass unseen.
    /// </summary>
    sealed class Border : IBorderBlockadeBackendClient, IBorderBlockadeFrameRewardBackendClient
    {
        /// <summary>
        /// Grows with each question that reaches the server, so its count shows what was served
        /// from the cache or shared.
        /// </summary>
        public List<TaskCompletionSource<BorderBlockadeGetActiveEventsResponse?>> Asked { get; } = [];
        /// <summary>
        /// Each claim gets the task of this one source until a test puts a new one here.
        /// </summary>
        public TaskCompletionSource<BorderBlockadeClaimDailyBonusResponse> Bonus { get; set; } = new();
        public string BonusKey { get; private set; } = "";
        public BorderBlockadeFrameRewardConfigResponse? Prizes { get; set; }

        public Task<BorderBlockadeFrameRewardConfigResponse?> GetFrameRewardConfigAsync(
            BorderBlockadeFrameRewardConfigRequest request,
            CancellationToken ct
        ) => Task.FromResult(Prizes);

        public Task<BorderBlockadeGetActiveEventsResponse?> GetActiveEventsAsync(
            BorderBlockadeGetActiveEventsRequest? request,
            CancellationToken ct
        )
        {
            // The new question is left open, and its index is what Answer expects.
            Asked.Add(new());
            return Asked[^1].Task;
        }

        public Task<BorderBlockadeClaimDailyBonusResponse> ClaimDailyBonusAsync(
            BorderBlockadeClaimDailyBonusRequest request,
            CancellationToken ct
        )
        {
            BonusKey = request.idempotencyKey;
            return Bonus.Task;
        }

        public Task<BorderBlockadeClaimParticipationBonusResponse> ClaimParticipationBonusAsync(
            BorderBlockadeClaimParticipationBonusRequest request,
            CancellationToken ct
        ) => throw new NotSupportedException();

        public Task<BorderBlockadeBeginRunResponse> BeginRunAsync(
            BorderBlockadeBeginRunRequest request,
            CancellationToken ct
        ) => throw new NotSupportedException();

        public Task<BorderBlockadeSubmitRunResponse> SubmitRunAsync(
            BorderBlockadeSubmitRunRequest request,
            CancellationToken ct
        ) => throw new NotSupportedException();
    }
}
