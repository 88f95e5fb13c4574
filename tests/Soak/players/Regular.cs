/*
 * Keeps one player's account going over many days, with a clock, files and a server that outlive
 * each GameDriver. Start builds a driver on these three, signs in and brings the hero to the camp;
 * Restart saves, disposes of the driver and calls Start again, and ComeTomorrow moves the clock
 * before that. Gifts are mostly taken by Ask, which calls a server function by its name and turns
 * a refusal into null, so that one missing gift doesn't end the day. Callers must not keep the
 * driver or anything found in it across a restart.
 */
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A player who comes every day and takes all gifts. <see cref="RegularSpending"/> uses them to make him stronger.
/// </summary>
sealed class Regular : IDisposable
{
    const float LongestWaitSeconds = 120;

    /// <summary>
    /// Belongs to the caller. Each start draws the game's seed from it, so the number of restarts
    /// changes what the caller draws later.
    /// </summary>
    readonly Random _chance;
    readonly PlayerType _hero;
    readonly WallClock _clock = new();
    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server;
    readonly Findings _wrong;
    readonly Func<string>? _watched;
    readonly MetThings? _met;
    /// <summary>
    /// Isn't reset by a restart, since the server remembers the account and a key used twice would
    /// look like a repeated request.
    /// </summary>
    int _keys;

    /// <param name="watched">What is played, if a <see cref="Watch"/> shall look on.</param>
    /// <param name="met">Counts what he meets.</param>
    public Regular(
        Random chance,
        PlayerType hero,
        Findings? wrong = null,
        Func<string>? watched = null,
        MetThings? met = null
    )
    {
        (_wrong, _watched, _met) = (wrong ?? new(), watched, met);
        _chance = chance;
        _hero = hero;
        _server = new OwnServer(_clock, ServerContent.Read());
        // Start uses the clock, files, server, hero and watchers, so all of them must be set by
        // now. It also signs in, which the requests below need.
        Start();
        Ask<GachaCharacterRollResponse>(
            "gachaGrantHeroPickUpTutorialReward",
            new GachaTutorialCharacterRewardRequest { idempotencyKey = Key() }
        );
        Ask<MailGrantSelfResponse>(
            "mailGrantSelf",
            new MailGrantSelfRequest { reasonCode = "tutorial_clear_bundle", idempotencyKey = Key() }
        );
        // Possible only after the sign-in, when the account's id is known. It comes before the
        // constructor ends, so a caller can use Give, GiveFragments and ClearTo at once.
        Task marked = _server.MarkDeveloper(AuthRuntimeContext.Uid);
        Until(marked, "the developer");
    }

    public GameDriver Driver { get; private set; }
    /// <summary>
    /// Looked up at each use, because a restart replaces the driver and the objects in it.
    /// </summary>
    public GameManager Game => Driver.Find<GameManager>();
    public SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    /// <summary>
    /// The save counts stages from 0: after ClearTo(5) it holds 4, and this gives 5.
    /// </summary>
    public int Cleared => Save.Server.highestNormalStageCleared + 1;
    public float Power => Game.ActivePlayer?.AttributeSystem.GetCombatPower() ?? 0;
    public int Wrong => _wrong.Count;

    public void Dispose()
    {
        // The errors are read while the driver still exists, and the server goes last because the
        // driver talks to it.
        _wrong.TakeErrors(Driver, "the player");
        Driver.Dispose();
        _server.Dispose();
    }

    /// <summary>Starts the game again at ten in the morning of the next day, or of a later one.</summary>
    public void ComeTomorrow(int days = 1)
    {
        // Moves Begin by the distance to the goal instead of setting it, since the clock also runs
        // on with the game. At 15:00 UTC, one day ahead means 19 hours more. With 0 days after ten
        // o'clock, time would run backwards.
        _clock.Begin += _clock.GetUtcNow().Date.AddDays(days).AddHours(10) - _clock.GetUtcNow().UtcDateTime;
        Restart();
    }

    public void Restart()
    {
        Wait(3);
        // Saving must be finished before the driver goes, since the next one starts from the same
        // files.
        Driver.FinishSaving();
        _wrong.TakeErrors(Driver, "the player");
        Driver.Dispose();
        Start();
    }

    public void TakeGifts()
    {
        TakeGiftsOfDay();
        // A refused request and an empty mailbox both end here, so no claim is sent without
        // letters.
        if (Ask<MailListResponse>("mailListMailbox", null)?.entries is { Count: > 0 } letters)
            Ask<MailClaimAllResponse>(
                "gameMailClaimAll",
                new MailClaimAllRequest { mailIds = [.. letters.Select(one => one.mailId)], idempotencyKey = Key() }
            );
        // Each pass is claimed by a request of its own with its own key, so a refusal of one
        // doesn't stop the others.
        foreach (PassItemFb pass in Ask<PassListResponse>("gamePassGetList", new PassListRequest())?.seasons ?? [])
            Ask<PassClaimAllResponse>(
                "gamePassClaimAll",
                new PassClaimAllRequest { passId = pass.passId, idempotencyKey = Key() }
            );
        Ask<AchievementStateResponse>(
            "gameAchievementClaimAll",
            new AchievementClaimAllRequest { idempotencyKey = Key() }
        );
        TakeGiftsForStars();
    }

    void TakeGiftsOfDay()
    {
        // Asks only for seasons that the server calls claimable, and for the day that the server
        // names, so the bot needs no calendar of its own.
        foreach (DailyStatusEntryFb season in Ask<DailyOverviewResponse>("dailyGetOverview", null)?.seasons ?? [])
            if (season.canClaimToday)
                Ask<DailyClaimResponse>(
                    "dailyClaimReward",
                    new DailyClaimRequest
                    {
                        seasonId = season.seasonId,
                        day = season.currentDay,
                        idempotencyKey = Key(),
                    }
                );
        Ask<MembershipClaimDailyStarGemResponse>(
            "gameMembershipClaimDailyStarGem",
            new MembershipClaimDailyStarGemRequest { idempotencyKey = Key() }
        );
        // Asked for without looking whether a free roll is left; if the server refuses, Ask gives
        // null and the day goes on.
        Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest
            {
                isFree = true,
                count = 1,
                category = "All",
                idempotencyKey = Key(),
            }
        );
        Ask<EventShellClaimDailyBonusResponse>(
            "eventShellClaimDailyBonus",
            new EventShellClaimDailyBonusRequest { idempotencyKey = Key() }
        );
    }

    void TakeGiftsForStars()
    {
        CampaignCatalogData campaign = Driver.Find<StageManager>().CampaignCatalog;
        var stages = new StageChoice { Catalog = campaign };
        // The stars of stages far below his strength are collected first, so that they count for
        // the milestones claimed next.
        if (stages.Begin())
            Until(CampaignAllClear.Take(stages, static _ => { }), "the stars of stages that are no match for him");
        // Goes through the milestones in the catalog's order and stops at the first whose answer
        // is missing or not ok, so the later ones aren't asked for.
        foreach (CampaignStarRewardMilestoneDefinition milestone in campaign.starRewardMilestones)
            if (
                Ask<CampaignClaimStarRewardsResponse>(
                    "campaignClaimStarRewards",
                    new CampaignClaimStarRewardsRequest { rewardIds = [milestone.rewardId], idempotencyKey = Key() }
                )
                is not { ok: true }
            )
                break;
    }

    /// <summary>Gives him something that he hasn't won himself.</summary>
    public void Give(string currency, int count) =>
        Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = currency,
                delta = count,
                reason = "cheat",
                idempotencyKey = Key(),
            }
        );

    /// <summary>
    /// Fragments are a field of the persistent state and not a wallet currency, so they need
    /// another function than Give.
    /// </summary>
    public void GiveFragments(int count) =>
        Ask<WalletPersistentStateResponse>(
            "gameWalletMutatePersistentCurrency",
            new WalletMutatePersistentCurrencyRequest
            {
                field = "universalFragment",
                delta = count,
                reason = "cheat",
                idempotencyKey = Key(),
            }
        );

    /// <summary>Marks stages as cleared that he hasn't played.</summary>
    public void ClearTo(int stage) =>
        Ask<MergeHighestNormalStageClearedResponse>(
            "saveMergeHighestNormalStageCleared",
            new MergeHighestNormalStageClearedRequest
            {
                highestNormalStageCleared = stage - 1,
                devCheatSetAuthority = true,
            }
        );

    /// <summary>Prints in one line what he owns and how strong he is.</summary>
    public void Tell(int day, IReadOnlyList<string> runs)
    {
        // May be null when there is no hero. The line is printed all the same, with 0 for power
        // and attack.
        AttributeSystem? stats = Game.ActivePlayer?.AttributeSystem;
        Trials.Tell(
            new
            {
                day,
                cleared = Cleared,
                stars = CampaignProgressService.GetTotalNormalStars(),
                runs,
                power = MathF.Round(stats?.GetCombatPower() ?? 0),
                attack = MathF.Round(stats?.GetCalculateStat(StatType.Attack) ?? 0),
                health = Game.ActivePlayer?.MaxHp,
                astra = $"{Save.Server.astraAttackLevel}/{Save.Server.astraHpLevel}",
                slots = string.Join('/', SlotLevels().Select(slot => slot.Level)),
                worn = string.Join(
                    ' ',
                    Pieces()
                        .Where(piece => piece.equippedSlot.Length > 0)
                        .Select(piece => $"{(ItemRarity)piece.currentRarity}+{EquipmentKind.Of(piece.itemId).Tier}")
                ),
                heroes = string.Join(
                    ' ',
                    (
                        Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority", null)?.characterProgress ?? []
                    ).Select(hero => $"{(PlayerType)hero.type}")
                ),
                shards = Save.Server.stoneShard,
                mine = HiddenMineLocalState.FloorProgress,
                stones = string.Join(
                    ' ',
                    Driver.Find<StoneManager>().EquippedSlots.Select(static stone => $"{stone?.CurrentRarity}")
                ),
                purse = (Ask<WalletBalancesResponse>("walletGetBalances", null)?.entries ?? []).ToDictionary(
                    one => one.currency,
                    one => one.amount
                ),
                wrong = Wrong,
            }
        );
    }

    public void Wait(double seconds)
    {
        // The end is fixed once on the game's clock, so the last step may pass it slightly. Zero
        // seconds make no step at all.
        for (double end = Driver.Game.Clock.RealTime + seconds; Driver.Game.Clock.RealTime < end; )
            Driver.Step();
    }

    /// <summary>
    /// Waits only for the end of the task. One that failed counts as done, and its exception isn't
    /// thrown here.
    /// </summary>
    public void Until(Task done, string what) => Until(() => done.IsCompleted, what);

    public void Until(Func<bool> happened, string what) => Driver.StepUntil(happened, LongestWaitSeconds, what: what);

    public List<EquipmentEntryFb> Pieces() => Ask<EquipmentStateResponse>("equipmentGetState", null)?.items ?? [];

    /// <summary>
    /// The order is fixed, since Tell prints only the levels, as in 3/3/2/1. If the server refuses,
    /// a new object's levels are returned instead of null.
    /// </summary>
    public (string Name, int Level)[] SlotLevels()
    {
        EquipmentSlotLevelsFb levels = Ask<EquipmentStateResponse>("equipmentGetState", null)?.slotLevels ?? new();
        return
        [
            ("Earring", levels.Earring),
            ("Necklace", levels.Necklace),
            ("Ring", levels.Ring),
            ("Bracelet", levels.Bracelet),
        ];
    }

    /// <summary>
    /// Gives 0 both when he has no such currency and when the server refuses, so 0 alone doesn't
    /// prove an empty purse.
    /// </summary>
    public long Balance(string currency) =>
        Ask<WalletBalancesResponse>("walletGetBalances", null)?.entries?.Find(one => one.currency == currency)?.amount
        ?? 0;

    public string Key() => $"regular-{_keys++}";

    /// <summary>Null when the server refuses, as it does when something isn't available today.</summary>
    public T? Ask<T>(string function, object? request)
        where T : class, new()
    {
        try
        {
            return Driver.Ask(ct => new AnyCall().Ask<T>(function, request, ct));
        }
        catch (Exception refused) when (refused is BackendApiException or BackendCallException)
        {
            return null;
        }
    }

    void Start()
    {
        // Set before anything else, since Until, Wait and Game all go through this property.
        Driver = GameDriver.Start(
            "1.Game",
            seed: _chance.Next(),
            files: _files,
            server: new LastingServer(_server),
            wallClock: _clock
        );
        _clock.Follow(Driver.Game); // The server refuses what was won in no time.
        // Both watchers must be in place before the sign-in, or they would miss what happens
        // during it.
        if (_watched is { } where)
            Watch.Over(Driver, _wrong, where);
        _met?.Watch(Driver);
        Driver.SignIn();
        EquipmentManager.InstanceOrNone?.Initialize();
        StoneManager.InstanceOrNone?.Initialize();
        AstraManager.InstanceOrNone?.Initialize();
        // A manager that doesn't exist yet counts as not ready, so this goes on waiting for it
        // instead of failing.
        Until(() => EquipmentManager.InstanceOrNone is { InitialEquipmentSyncTask.IsCompleted: true }, "the equipment");
        Until(static () => Whereabouts.IsInCamp, "the start");
        Wait(2);
        UserCurrencyManager purse = Driver.Find<UserCurrencyManager>();
        // Both requests are already under way when the array is built; the loop only waits for one
        // after the other. Later reads of satiety and balances then don't start from old values.
        foreach (
            Task<bool> read in new[]
            {
                purse.RefreshSatietyFromCloudAsync(showLoading: false),
                purse.SyncBalancesAsync(silent: true),
            }
        )
            Until(read, "the purse");
        // Only needed when the save brought back another hero, or none.
        if (Game.ActivePlayer?.playerType != _hero)
            Game.TryChangePlayer(_hero, -1);
    }

    /// <summary>
    /// Makes the inherited Post callable with any function name, so that Regular needs no client
    /// class for each kind of request.
    /// </summary>
    sealed class AnyCall() : BackendClient(null)
    {
        public Task<T> Ask<T>(string function, object? request, CancellationToken ct)
            where T : class, new() => Post<T>(function, request, ct);
    }
}
