using Engine;
using OutGame.Backend;
using Xunit;

public sealed class RaidServiceTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly Border _server = new();

    public RaidServiceTests()
    {
        _driver.SignIn("somebody");
        BackendClients.SetBorderBlockade(_server);
    }

    static BorderBlockadeService Raid => BorderBlockadeService.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void All_who_ask_share_one_question_and_who_gives_up_ends_it_for_nobody()
    {
        using var impatient = new CancellationTokenSource();
        Task<BorderBlockadeGetActiveEventsResponse?> first = Raid.GetActiveEventsAsync(false, impatient.Token),
            second = Ask(false);
        impatient.Cancel();
        _driver.Run(0.1f);
        Assert.Equal((1, true, null), (_server.Asked.Count, first.IsCompleted, Of(first)));
        Answer(0, balance: 7);
        Assert.Equal(7, Of(second)?.seasons[0].rewardBalance);
        Assert.Same(Of(second), Of(Ask(false)));
        Assert.Single(_server.Asked);
    }

    [Fact]
    public void What_something_newer_has_overtaken_is_dropped()
    {
        Task<BorderBlockadeGetActiveEventsResponse?> old = Ask(false),
            forced = Ask(true);
        Answer(1, balance: 2);
        Answer(0, balance: 1);
        Assert.Equal((2, 2), (Of(old)?.seasons[0].rewardBalance, Of(forced)?.seasons[0].rewardBalance));
        Task<BorderBlockadeGetActiveEventsResponse?> late = Ask(true);
        Raid.InvalidateOverview();
        Answer(2, balance: 3);
        Assert.Equal((null, null), (Of(late), Raid.PeekCachedOverview(allowStale: true)));
        // A number that was confirmed meanwhile is newer than the answer.
        Ask(false);
        Raid.ApplyConfirmedRewardBalance("2039", 120);
        Answer(3, balance: 100);
        Assert.Equal(120, Season.rewardBalance);
        Ask(true);
        Answer(4, balance: 90);
        Assert.Equal(90, Season.rewardBalance);
    }

    [Fact]
    public void It_serves_for_a_minute_and_no_longer_than_its_season()
    {
        foreach ((int endsAfter, int serves) in ((int, int)[])[(0, 60), (10, 10), (90, 60), (-5, 60)])
        {
            Ask(true);
            Answer(_server.Asked.Count - 1, endsAfter: endsAfter);
            _driver.Run(serves - 1);
            Assert.True(Raid.HasUsableCachedOverview(allowStale: false));
            _driver.Run(1.1f);
            Assert.Equal(
                (false, true),
                (Raid.HasUsableCachedOverview(allowStale: false), Raid.HasUsableCachedOverview(allowStale: true))
            );
        }
    }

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
    public void A_bonus_counts_at_once_and_goes_when_the_server_says_no()
    {
        Ask(false);
        Answer(0, balance: 50);
        Task<BorderBlockadeClaimDailyBonusResponse?> claim = Raid.ClaimDailyBonusAsync("event", Token);
        Assert.Equal((80, false), (Season.rewardBalance, Season.dailyBonusClaimable));
        _server.Bonus.SetResult(new() { error = "no" });
        _driver.StepUntil(() => claim.IsCompleted, 1);
        Assert.Equal((50, true), (Season.rewardBalance, Season.dailyBonusClaimable));
        // A newer number stays.
        _server.Bonus = new();
        claim = Raid.ClaimDailyBonusAsync("event", Token);
        Raid.ApplyConfirmedRewardBalance("2039", 500);
        _server.Bonus.SetException(new BackendCallException("x", 0, "line"));
        _driver.StepUntil(() => claim.IsCompleted, 1);
        Assert.True(claim.IsFaulted);
        Assert.Equal((500, true), (Season.rewardBalance, Season.dailyBonusClaimable));
        Assert.Equal(
            $"bb:daily:event:{DailyResetPolicy.DayKey().Replace("-", "", StringComparison.Ordinal)}",
            _server.BonusKey
        );
    }

    [Fact]
    public void Its_door_stands_in_the_camp_with_a_dot_while_there_is_a_bonus()
    {
        Ask(false);
        Answer(0);
        _driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        CampGuest door = Assert.Single(Game.Own<CampGuestList>().Present(0));
        Assert.Equal((CampGuest.Kind.Raid, true), (door.Subject, door.HasNews));
        Game.Of<Texts>().Language = "de";
        CampGuest translated = Assert.Single(Game.Own<CampGuestList>().Present(0));
        Assert.Equal((Game.Of<Texts>().Get("camp.raid"), false), (translated.Title, translated.Title == door.Title));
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
        Assert.Equal(
            ("80", false, false),
            (popup.balanceText.Value, popup.dailyBonus.claim.IsActive, Popups.Get<RewardPopup>().IsOpen)
        );
        _server.Bonus.SetResult(
            new()
            {
                ok = true,
                eventId = "event",
                rewardItemId = "2039",
                rewardBalance = 80,
                grantedAmount = 30,
            }
        );
        _driver.Run(0.3f);
        Assert.Equal(("80", true), (popup.balanceText.Value, Popups.Get<RewardPopup>().IsOpen));
    }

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

    /// <summary>Prizes that make no sense are left out.</summary>
    [Fact]
    public void Later_seasons_ask_the_server_for_their_prizes()
    {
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
                    tier = "gold",
                    frameIds = ["raid_season_1_gold"],
                    items = [new() { id = "2039", count = 7 }],
                },
                new()
                {
                    tier = "Karma",
                    frameIds = ["unknown"],
                    items = [new() { id = "2039", count = 7 }],
                },
                new()
                {
                    tier = "Silver",
                    items = [new() { id = "2039", count = 7 }, new() { id = "nothing", count = 1 }],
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
    public void Each_season_has_its_number_from_the_server_and_frames_of_its_own()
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
        Assert.Equal(
            frames,
            frames.DistinctBy(static frame =>
                ProfileFrameRegistry.TryGetServerOwnedSprite(frame, out Picture? picture) ? picture.Name : ""
            )
        );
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
        Assert.Equal(
            (
                Game.Of<Texts>().Format("UI_Frame_BoundaryBlockade_Karma_Name", 2),
                Game.Of<Texts>().Format("UI_Frame_Raid_Karma_Condition", 2),
                Game.Of<Texts>().Get("profile_title")
            ),
            (
                about.itemNameText.Value,
                about.descriptionText.Value,
                about.useText.Object.IsOn ? about.useText.Value : ""
            )
        );
    }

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

        static bool HasDoor() =>
            Game.Own<CampGuestList>()
                .Present(DailyResetPolicy.NowUtcMs)
                .Exists(static guest => guest.Subject == CampGuest.Kind.Raid);
    }

    [Theory]
    [InlineData(3, 12.3456f, 90_000, 77_654, 12_346)]
    [InlineData(1, 0.0004f, 30_000, 30_000, 0)]
    [InlineData(2, 99, 60_000, 0, 60_000)]
    public void A_victory_is_worth_more_the_more_time_is_left(int heroes, float left, int limit, int taken, int leftMs)
    {
        const long Health = 1_000_000;
        Raid.PendingRun = new()
        {
            config = _driver.Content.All<BorderBlockadeSeasonConfig>().First(),
            party = [.. Enumerable.Range(0, heroes).Select(static hero => (PlayerType)hero)],
            practice = true,
        };
        Assert.True(Raid.TryCapturePendingRunScore(Health, left, out BorderBlockadeService.ScoreResult? score));
        Assert.Equal(
            (limit, taken, Health * leftMs / limit, Health + Health * leftMs / limit),
            (score.timeLimitMilliseconds, score.clearTimeMilliseconds, score.timeBonus, score.finalScore)
        );
        // Each fight has one score.
        Assert.False(Raid.TryCapturePendingRunScore(Health, 1, out _));
        Assert.True(Raid.TryCapturePendingRunFailureScore(out BorderBlockadeService.ScoreResult? same));
        Assert.Same(score, same);
    }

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

    [Theory]
    [InlineData("border_blockade_season_2", "", 3, false, "season_2:d3:p0")]
    [InlineData("border_blockade_", "x", 1, false, "border_blockade_:d1:p0")]
    [InlineData("", "a-b 가", 2, false, "a_b__:d2:p0")]
    [InlineData("", "", 1, true, "unknown:d1:p1")]
    public void Each_way_in_has_its_name(
        string config,
        string season,
        int difficulty,
        bool practice,
        string expected
    ) =>
        Assert.Equal(
            expected,
            BorderBlockadeEntryTelemetry.BuildEntryId(config, season, (BorderBlockadeDifficulty)difficulty, practice)
        );

    [Fact]
    public void What_went_wrong_on_the_way_is_told_apart()
    {
        Assert.Equal(
            "not_ready cancelled unknown insufficient server_rejected",
            string.Join(
                " ",
                (
                    (string?[])
                        ["ERR_PARTY_REQUIRED", "ACCOUNT_CONTEXT_CHANGED", null, "NOT_ENOUGH_DIMENSION_KEY", "else"]
                ).Select(static error => BorderBlockadeEntryTelemetry.ClassifyPrepareFailure(true, error).Reason)
            )
        );
        Assert.Equal(
            "server_error insufficient cancelled network_timeout network_error unknown",
            string.Join(
                " ",
                (
                    (Exception?[])
                        [
                            new BackendApiException("f", 503, "X", "", "", "NOT_ENOUGH_DIMENSION_KEY"),
                            new BackendApiException("f", 400, "X", "", "", "NOT_ENOUGH_DIMENSION_KEY"),
                            new OperationCanceledException(),
                            new TimeoutException(),
                            new BackendCallException("f", 0, "line"),
                            null,
                        ]
                ).Select(static problem => BorderBlockadeEntryTelemetry.ClassifyException(problem).Reason)
            )
        );
    }

    static CancellationToken Token => TestContext.Current.CancellationToken;

    static Task<BorderBlockadeGetActiveEventsResponse?> Ask(bool forceRefresh) =>
        Raid.GetActiveEventsAsync(forceRefresh, Token);

    T Of<T>(Task<T> answer) => _driver.Ask(_ => answer);

    static BorderBlockadeSeasonStatus Season => Raid.PeekCachedOverview(allowStale: true).seasons[0];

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
                            rewardItemId = "2039",
                            rewardBalance = balance,
                            dailyBonusAmount = 30,
                            dailyBonusClaimable = hasBonus,
                            endsAtUtcMs = endsAfter == 0 ? 0 : now + endsAfter * 1000,
                            nextEnterableDifficulty = open,
                            highestDifficultyCleared = cleared,
                        },
                    ],
                }
            );
        _driver.Run(0.1f);
    }

    /// <summary>Answers when the test wants it.</summary>
    sealed class Border : IBorderBlockadeBackendClient, IBorderBlockadeFrameRewardBackendClient
    {
        public List<TaskCompletionSource<BorderBlockadeGetActiveEventsResponse?>> Asked { get; } = [];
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
